namespace Rimvale.Match;

/// <summary>
/// The HUD, laid out for the kind of match. It contains no rules: it updates the cards, and adds points to the displayed scores when their
/// animations have ended.
/// </summary>
public sealed class HUDManager : Component
{
    /// <summary>The HUD's sorting order, which is above the balls and most effects of cards.</summary>
    public const int SortingOrder = 5;

    const int LastSeconds = 10;

    readonly List<Card> _cardsBelowPlayer = [];
    readonly List<Card> _cardsBelowOpponent = [];
    GameManager? _gameManager;
    RGGameEventManager? _gameEventManager;
    bool _useTugOfWar;
    bool _disableTimerUpdates;
    int _lastSoundAtSecondsLeft = -1;
    Label _betAmountLabel = null!;
    Label _targetScoreLabel = null!;

    public required MatchSide Own { get; init; }

    /// <summary>The HUD that replaces this one in challenges and events that are played alone. Null in other matches.</summary>
    public SoloHud? SoloHud { get; private set; }

    // The player's side is on the right.
    public CardHolder leftCardHolder => Own.Other.Hand;
    public CardHolder rightCardHolder => Own.Hand;
    public ScoreDisplay? leftScoreDisplay { get; private set; }
    public ScoreDisplay? rightScoreDisplay { get; private set; }
    public ScoreBoardTimer? scoreBoardTimer { get; private set; }
    public TugOfWarBar? tugOfWarBar { get; private set; }
    public GamePlayNotificationManager notifications { get; private set; } = null!;
    public PlayerNameBoard leftPlayerNameBoard { get; private set; } = null!;
    public PlayerNameBoard rightPlayerNameBoard { get; private set; } = null!;

    /// <summary>The scoreboard: both scores and the clock.</summary>
    public SceneObject woodenBoard { get; private set; } = null!;

    /// <summary>The parent of the cards that are activating or active.</summary>
    public SceneObject centralHUD { get; private set; } = null!;

    /// <summary>The active cards of both sides, in the order in which they were activated.</summary>
    public List<Card> activeCards { get; } = [];

    /// <summary>Whether the markings of the court's zones are disabled.</summary>
    public bool disablePointAreaDisplays { get; set; }

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        var parameters = gameManager.gameStartParameters;
        _useTugOfWar = gameManager.rules.useTugOfWar;
        woodenBoard.IsOn = !_useTugOfWar;
        tugOfWarBar?.Object.IsOn = _useTugOfWar;
        if (_useTugOfWar) tugOfWarBar?.UsePlates(Own);
        ShowStake();
        ShowPlayers(parameters);
        if (parameters.gamePlayTutorial is { } script) Adapt(script);
        if (parameters.cardsDisabled) HideLocalCards();

        _gameEventManager = gameManager.gameEventManager;
        notifications.Init(gameManager);
        leftScoreDisplay?.Init(gameManager);
        rightScoreDisplay?.Init(gameManager);
        scoreBoardTimer?.Init(gameManager);
        Listen(_gameEventManager.OnLocalDisplayedScoreChanged, DisplayedScoreUpdated);
        Listen(_gameEventManager.OnEnemyDisplayedScoreChanged, DisplayedScoreUpdated);
        Listen(_gameEventManager.OnScoreDifferentialChanged, ScoreDifferentialChanged);
    }

    public void UpdateWithDelta(float gameSeconds, GameStateManager gsm)
    {
        if (!gsm.DidGameEnd())
        {
            rightCardHolder.UpdateWithDelta(gameSeconds);
            leftCardHolder.UpdateWithDelta(gameSeconds);
            foreach (var card in activeCards) card.UpdateWithDelta(gameSeconds);
        }
        EndMarkedCards();

        var part = gsm.gs.gameDuration > 0 ? gsm.GetTimeLeft() / gsm.gs.gameDuration : 1;
        if (_useTugOfWar) tugOfWarBar?.ShowPart(part);
        else scoreBoardTimer?.ShowPart(part);
    }

    public void UpdateTimeLeft(int timeLeft)
    {
        if (_disableTimerUpdates) return;
        if (_lastSoundAtSecondsLeft < 0) _lastSoundAtSecondsLeft = timeLeft;
        else if (timeLeft < _lastSoundAtSecondsLeft)
        {
            if (timeLeft is >= 0 and <= LastSeconds) SoundManager.Of(Host).playSound(SoundId.SOUND_ID_TIMETICK);
            _lastSoundAtSecondsLeft = timeLeft;
        }
        scoreBoardTimer?.SetTime(timeLeft);
        if (_useTugOfWar) tugOfWarBar?.UpdateTimeLeft(timeLeft);
    }

    /// <summary>Called when a card has taken time off the clock.</summary>
    public void ShowClockBitten() => ShownClock?.PlayKillTheClockAnimation();

    /// <summary>Shows the duration of the next round during its countdown.</summary>
    public void AnnounceRound(int time) => ShownClock?.AnnounceRound(time);

    ScoreBoardTimer? ShownClock => _useTugOfWar && tugOfWarBar is { } bar ? bar.timer : scoreBoardTimer;

    /// <summary>Shows the time on another clock, or on none.</summary>
    public void ChangeClock(ScoreBoardTimer? clock)
    {
        scoreBoardTimer = clock;
        clock?.Init(_gameManager!);
    }

    public void DisableTimerUpdates() => _disableTimerUpdates = true;

    /// <summary>Colours the scores while cards move points from one side to the other.</summary>
    public void UpdateScoreBackgrounds(bool localDrains, bool enemyDrains)
    {
        Stain(Own.Plate, localDrains, enemyDrains);
        Stain(Own.Other.Plate, enemyDrains, localDrains);

        static void Stain(ScorePlate plate, bool loses, bool gains) => plate.Stain(loses ? Palette.Berry : gains ? Palette.Leaf : null);
    }

    /// <summary>Returns the world position to which a side's points fly.</summary>
    public Vector2 ScoreTarget(MatchSide side) =>
        SoloHud is not null ? SoloHud.ScoreTarget
        : _useTugOfWar && tugOfWarBar is not null ? tugOfWarBar.CenterLinePosition : side.Plate.scoreLabel.Object.WorldPosition;

    /// <summary>Adds points to the displayed scores when their animation has ended. Must be called only once for each change.</summary>
    public void ApplyEndOfScoreAnimations(ScoreChange change)
    {
        SoloHud?.Count(change.Local);
        if (change.Local != 0) rightScoreDisplay?.ImmediateSetDeltaScore(change.Local);
        if (change.Enemy != 0) leftScoreDisplay?.ImmediateSetDeltaScore(change.Enemy);
        if (_useTugOfWar && change.Differential != 0) tugOfWarBar?.ApplyDeltaScoreDifferentialVisual(change.Differential);
    }

    // The zones of the court.

    /// <summary>Marks the zone that the local player throws from.</summary>
    public void DisplayPointArea(int zone)
    {
        if (!disablePointAreaDisplays) _gameManager?.courtPack.PointAreas.Mark(zone);
    }

    public void ShowPointAreas() => _gameManager?.courtPack.PointAreas.MarkAll(true);

    public void HidePointAreas() => _gameManager?.courtPack.PointAreas.MarkAll(false);

    // The cards. When they are played, they move from the hand to a row below a player's name.

    /// <summary>Moves a card from the hand to its row of active cards.</summary>
    public void CardBeganActivation(Card card)
    {
        card.Side.Hand.RemoveCard(card);
        card.Object.SetParent(centralHUD);
        var row = RowOf(card);
        row.Add(card);
        card.Object.Get<CardLook>().Work(PlaceInRow(card, row.Count - 1));
    }

    public void CardActivated(Card card) => activeCards.Add(card);

    public void CardDeactivated(Card card) => activeCards.Remove(card);

    /// <summary>Deactivates all cards that are marked as ended. Usually called once per frame.</summary>
    public void EndMarkedCards()
    {
        // Cards leave the list when they are deactivated.
        while (activeCards.Find(static card => card.markedToDeactivate) is { } card) card.Deactivate();
    }

    /// <summary>Removes a card from its row, and closes the gap.</summary>
    public void Leave(Card card)
    {
        var row = RowOf(card);
        row.Remove(card);
        for (var i = 0; i < row.Count; i++) row[i].Object.Get<CardLook>().MoveTo(PlaceInRow(row[i], i));
    }

    /// <summary>Returns the row of a card: attacks are below the attacked player's name, other cards below their owner's.</summary>
    List<Card> RowOf(Card card) => IsBelowOpponent(card) ? _cardsBelowOpponent : _cardsBelowPlayer;

    static bool IsBelowOpponent(Card card) => card.Side.IsOwn == card.IsAttackCard();

    /// <summary>
    /// Returns the position of a card in its row. Below the opponent's name the cards form a column, or they would cover the player's hoop
    /// and the figures on it.
    /// </summary>
    Vector2 PlaceInRow(Card card, int place) =>
        SoloHud is not null ? SoloHud.PlaceOfCard(place)
        : IsBelowOpponent(card) ? DesignSheet.At(82, 182 + 132 * place)
        : DesignSheet.At(1838 - (place == 1 ? 116 : 0), 182 + 132 * Math.Max(0, place - 1));

    // Parts that scripted matches show and hide.

    public void ShowTargetScoreText(string text)
    {
        _targetScoreLabel.Text = text;
        _targetScoreLabel.Object.Scale = Vector2.One;
        _targetScoreLabel.Object.IsOn = true;
    }

    public void HideTargetScoreText() => _targetScoreLabel.Object.IsOn = false;

    public void HideTargetScoreTextAnimated() =>
        _targetScoreLabel.Object.TweenScale(0, 0.6f).Ease(Easing.InBack).InRealTime().Then(HideTargetScoreText);

    public void ShowEnemyScoreAndAvatar()
    {
        leftScoreDisplay?.Object.IsOn = true;
        leftPlayerNameBoard.Object.IsOn = true;
    }

    protected override void OnCreated()
    {
        Object.Add(new SortingGroup { SortingOrder = SortingOrder });
        var upper = Object.Add("Upper");
        woodenBoard = upper.Add("ScoreBoard");
        leftScoreDisplay = woodenBoard.Add("Opponent").Add(new ScoreDisplay { Side = Own.Other });
        rightScoreDisplay = woodenBoard.Add("Own").Add(new ScoreDisplay { Side = Own });
        scoreBoardTimer = woodenBoard.Add("Clock").Add<ScoreBoardTimer>();
        tugOfWarBar = upper.Add("TugOfWar").Add<TugOfWarBar>();
        leftPlayerNameBoard = upper.Add("OpponentName").Add(new PlayerNameBoard { Side = Own.Other });
        rightPlayerNameBoard = upper.Add("OwnName").Add(new PlayerNameBoard { Side = Own });
        centralHUD = upper.Add("ActiveCards");
        notifications = upper.Add("Notices").Add<GamePlayNotificationManager>();
        var lower = Object.Add("Lower");
        AddHand(lower, Own.Other);
        AddHand(lower, Own);
        _betAmountLabel = ScoreBoard.AddLabel(upper, "Stake", 960, 240, TextStyles.Heading with { Size = 32 });
        _targetScoreLabel = ScoreBoard.AddLabel(upper, "TargetScore", 960, 254, TextStyles.Heading with { Size = 38 });
        _betAmountLabel.Object.IsOn = _targetScoreLabel.Object.IsOn = false;
        // Add the anchors last, when everything is in its place on the design sheet. They move it with the window's edges.
        upper.Add(new EdgeAnchor { Edge = 1 });
        lower.Add(new EdgeAnchor { Edge = -1 });
    }

    /// <summary>Shows the coins that the winner gets: both entry fees, and more in a tournament.</summary>
    void ShowStake()
    {
        var stake = _gameManager!.gameStartParameters.replayLog?.data.generalData.stake
            ?? (_gameManager.metaGameAdapter.GetCurrentChallengeInfo() is { rewards: [var prize, ..] } ? prize.Coins : 0);
        if (stake <= 0 || _gameManager.isSinglePlayerGame) return;
        var label = _betAmountLabel.Object;
        label.IsOn = true;
        // Below the tug-of-war rope, or below the clock if there is none.
        label.Position = DesignSheet.At(974, _useTugOfWar ? 242 : 196);
        _betAmountLabel.Text = Utilities.GetCoinsAndCashWithUSFormat(stake);
        var coin = DesignSheet.Add(label, "icons/coin", 960, 240).Object;
        coin.Scale = new(0.4f);
        coin.Position = new(-(_betAmountLabel.Measure().X / 2 + 26 * DesignSheet.UnitsPerPoint), 0);
    }

    void ShowPlayers(GameStartParameters parameters)
    {
        if (parameters.isRegularGame)
        {
            // Recorded matches don't contain how many trophies the players had.
            rightPlayerNameBoard.Show(parameters.localPlayerName, parameters.isReplay ? null : parameters.localTrophies,
                parameters.GetLocalPicture(Host.Art));
            leftPlayerNameBoard.Show(parameters.enemyPlayerName, parameters.isReplay ? null : parameters.enemyTrophies,
                parameters.GetEnemyPicture(Host.Art));
            rightPlayerNameBoard.Follow(_gameManager!);
            leftPlayerNameBoard.Follow(_gameManager!);
        }
        else if (parameters.singlePlayerRules is not null)
        {
            rightCardHolder.Object.IsOn = false;
            leftCardHolder.Object.IsOn = false;
            woodenBoard.IsOn = false;
            rightPlayerNameBoard.Hide();
            leftPlayerNameBoard.Hide();
            SoloHud = Object.Add("Solo").Add<SoloHud>(parameters.streak is null ? new SinglePlayerEventsHUD() : new LanternHud());
        }
    }

    void Adapt(RGGamePlayTutorial script)
    {
        if (script.hideHud) Object.IsOn = false;
        if (script.hideLocalCards) HideLocalCards();
        if (script.hideEnemyCards) leftCardHolder.Object.IsOn = false;
        if (script.hideLocalScore) rightScoreDisplay?.Object.IsOn = false;
        if (script.hideEnemyScoreAndAvatar)
        {
            leftScoreDisplay?.Object.IsOn = false;
            leftPlayerNameBoard.Hide();
        }
        if (script.disablePointAreaDisplays)
        {
            disablePointAreaDisplays = true;
            HidePointAreas();
        }
        if (!script.useInfinityMode) return;
        scoreBoardTimer?.SwitchToInfinityMode();
        tugOfWarBar?.SwitchToInfinityMode();
    }

    void HideLocalCards() => rightCardHolder.Object.IsOn = false;

    static void AddHand(SceneObject parent, MatchSide side)
    {
        var hand = parent.Add(side.IsOwn ? "OwnHand" : "OpponentHand");
        // The rack is in front of the cards' lower edges.
        var rack = side.IsOwn
            ? DesignSheet.Add(hand, "match/card-rack-own", 1688, 1044)
            : DesignSheet.Add(hand, "match/card-rack-opponent", 148, 1049);
        rack.Object.Depth = -1.5f;
        side.Hand = hand.Add(new CardHolder { Side = side });
    }

    void DisplayedScoreUpdated(int score)
    {
        if (leftScoreDisplay is null || rightScoreDisplay is null) return;
        var lead = rightScoreDisplay.GetDisplayedScore() - leftScoreDisplay.GetDisplayedScore();
        rightScoreDisplay.ShowLeadArrow(lead > 0);
        leftScoreDisplay.ShowLeadArrow(lead < 0);
    }

    void ScoreDifferentialChanged(int scoreDifferential, float matchSeconds)
    {
        if (_useTugOfWar) tugOfWarBar?.SetPointDifferential(matchSeconds, scoreDifferential);
    }
}
