using static Rimvale.Shared.RVAnalytics;

namespace Rimvale.Match;

/// <summary>
/// The analytics of a match. It sends events when the match begins and ends, and in scripted matches also for each of the player's throws
/// and when the player leaves the game. Replays send nothing.
/// </summary>
public sealed class GamePlayAnalyticsManager : Component
{
    /// <summary>The player's average score is reported for a match of this length, in match seconds.</summary>
    const int UsualDuration = 90;

    static readonly TimeSpan BetweenInterruptions = TimeSpan.FromSeconds(2);

    readonly HashSet<string> _localUnlockedCards = [];
    readonly HashSet<string> _localUsedCards = [];
    readonly HashSet<string> _enemyUsedCards = [];

    GameManager _gameManager = null!;
    GameStartParameters _parameters = null!;
    MatchAnalytics? _analytics;
    float _averagePlayerScoreAtGameStart;
    string _localBallName = "";
    string _enemyBallName = "";
    TimeSpan? _lastInterruption;

    public int localPlayerShots { get; private set; }
    public int localPlayerShotsMade { get; private set; }

    /// <summary>
    /// The name of the court whose fee and prizes apply, or null. In a stand-alone match, the name of the built-in court.
    /// </summary>
    string? CourtName =>
        _gameManager.metaGameAdapter.GetCurrentChallengeInfo()?.NameForAnalytics
        ?? (_gameManager.metaGameAdapter.IsStandAlone ? $"{_parameters.GetDeterminedCourtSettings().court}" : null);

    public void Init(GameManager gameManager)
    {
        (_gameManager, _parameters) = (gameManager, gameManager.gameStartParameters);
        if (gameManager.IsReplay()) return;
        _analytics = gameManager.metaGameAdapter.GetAnalytics();
        if (_analytics is null) return;
        var adapter = gameManager.metaGameAdapter;
        _averagePlayerScoreAtGameStart = adapter.GetPlayerAverageScorePerSecond();
        // Look the names up now. During the match, this could delay a frame.
        _localBallName = adapter.GetBallItem(_parameters.GetLocalBallId())?.ballNameForAnalytics ?? "";
        _enemyBallName = adapter.GetBallItem(_parameters.GetEnemyBallId())?.ballNameForAnalytics ?? "";
        var events = gameManager.gameEventManager;
        Listen(events.OnBallThrown, BallThrown);
        Listen(events.OnBallResolved, ShotResolved);
        Listen(events.OnCardUnlocked, CardUnlocked);
        Listen(events.OnCardActivated, CardUsed);
        foreach (var card in gameManager.hudManager.rightCardHolder.Cards)
            if (!card.locked)
                CardUnlocked(card);
        TriggerPelloraPlayStartEvent();
    }

    /// <summary>Reports the start of a scripted match, if the player is still in the first steps of the game.</summary>
    public void TriggerFTUEStageStart()
    {
        if (_analytics is { IsInFirstSteps: true }) _analytics.TriggerFTUEStageStart(_gameManager.tutorialDriver!.tutorialType);
    }

    public void TriggerPelloraPlayEndEvent()
    {
        if (_analytics is null || CourtName is not { } court) return;
        var result = _gameManager.gsm.GetGameEndTypeForAnalytics();
        _analytics.TriggerPostFTUEGameEndEvent(result, _gameManager.GetShotStatistics());
        Tell(
            Event.PelloraPlayEnd,
            ("court", court),
            ("player_ball", _localBallName),
            ("opponent_ball", _enemyBallName),
            ("result", result),
            ("total_shots", localPlayerShots),
            ("shots_made", localPlayerShotsMade),
            ("cards", SelectedCards()));
        TellOfCards(Event.PlayEndCardData, card =>
        [
            ("result", result), ("is_used", _localUsedCards.Contains(card)), ("is_unlocked", _localUnlockedCards.Contains(card)),
        ]);
    }

    /// <summary>Reports the results of a match between two sides.</summary>
    public void TriggerGameEndedEvent(GameEndParameters figures)
    {
        if (_analytics is null) return;
        var bot = _gameManager.botPlayer;
        (string, object?)[] data =
        [
            ("averagePlayerScore", _averagePlayerScoreAtGameStart * UsualDuration),
            ("botProfileId", (bot is null ? null : _gameManager.metaGameAdapter.GetBotUser()?.botDetails?.botProfile) ?? "LiveUser"),
            ("botTargetScore", bot?.GetBotTargetScore() ?? -1),
            ("enemyScore", figures.enemyScore),
            ("playerScore", figures.playerScore),
            ("scoreDiff", figures.playerScore - figures.enemyScore),
            ("gameDuration", (int)figures.totalGameDuration),
            ("gameNumber", _analytics.GameNumber),
            ("gameResult", _gameManager.gsm.GetGameEndTypeForAnalytics()),
            ("tieRounds", _gameManager.gsm.currentTieRound),
        ];
        _analytics.LogEvent(Event.GameEndedEvent, AnalyticsType.ANALYTICS_ONLY, data);
        _analytics.LogEvent(
            Event.GameEndedEvent,
            AnalyticsType.ENGAGEMENT_ONLY,
            [
                .. data,
                ("cardAdjustedTargetScore", bot?.GetCardAdjustedBotTargetScore() ?? -1),
                ("court", _parameters.courtModel?.code ?? (_gameManager.metaGameAdapter.IsStandAlone ? CourtName : "Tutorial")),
                ("localCardUnlocks", string.Join(',', _localUnlockedCards)),
                ("localCardUses", string.Join(',', _localUsedCards)),
                ("enemyCardUses", string.Join(',', _enemyUsedCards)),
                ("localBallId", _parameters.localBallData?.bID ?? "Unknown"),
                ("enemyBall", _parameters.enemyBallData?.bID ?? "Unknown"),
            ]);
    }

    protected override void OnPaused() => PlayerMightExitApp();

    protected override void OnQuitting() => PlayerMightExitApp();

    void TriggerPelloraPlayStartEvent()
    {
        if (CourtName is null) return;
        _analytics!.TriggerPostFTUEGameStartEvent();
        Tell(
            Event.PelloraPlayStart,
            ("opponent_id", _gameManager.metaGameAdapter.GetProfileId(localPlayer: false, forAnalytics: true)),
            ("is_bot", _gameManager.isBotGame),
            ("match_type", _parameters.GetPelloraMatchTypeForAnalytics()),
            ("matchmake_time", _parameters.extraData.matchMakeTime),
            ("cards", SelectedCards()));
        TellOfCards(Event.PlayStartCardData, static _ => []);
    }

    /// <summary>Sends an event for each card that the player brought, if the player is still in the first steps of the game.</summary>
    void TellOfCards(Event what, Func<string, (string, object?)[]> more)
    {
        if (!_analytics!.IsInFirstSteps) return;
        var isUnlockedByScore = _gameManager.rules.skillUnlockForCards;
        foreach (var card in _parameters.localPlayerCardDatas.DistinctBy(static card => card.cCID))
            Tell(
                what,
                [
                    ("card_name", card.cN),
                    ("card_level", card.cL),
                    ("skill_mode", isUnlockedByScore),
                    isUnlockedByScore
                        ? ("cooldown_score", CardDataUtils.GetScoreNeededToUnlock(card))
                        : ("cooldown_sec", card.cooldownDuration),
                    .. more(card.cCID ?? ""),
                ]);
    }

    void BallThrown(RGBall ball)
    {
        if (!ball.enemyBall) localPlayerShots++;
    }

    void ShotResolved(RGBall ball, BallThrowResult result)
    {
        if (ball.enemyBall || result.intermediaryResult) return;
        if (result.didScore) localPlayerShotsMade++;
        if (_gameManager.tutorialDriver is not { } script) return;
        var lesson = script.tutorialType switch
        {
            TutorialType.SLINGSHOT => Event.SlingShot,
            TutorialType.FIRST_OPPONENT => Event.FirstOpponent,
            TutorialType.POWER_CARD => Event.PowerCardUse,
            _ => Event.None,
        };
        _analytics!.LogEvent(lesson, ("zone", ball.baseScore), ("made", result.didScore));
    }

    void CardUnlocked(Card card)
    {
        if (!card.isEnemyCard) _localUnlockedCards.Add(card.GetCannonicalCardId());
    }

    void CardUsed(Card card) => (card.isEnemyCard ? _enemyUsedCards : _localUsedCards).Add(card.GetCannonicalCardId());

    /// <summary>Reports the progress in a lesson when the player minimises or closes the game, because they may not come back.</summary>
    void PlayerMightExitApp()
    {
        var now = Clock.MonotonicNow;
        if (_analytics is null || _gameManager.tutorialDriver is not { } script || now - _lastInterruption <= BetweenInterruptions) return;
        _lastInterruption = now;
        var shots = _gameManager.GetShotStatistics();
        _analytics.LogEvent(
            Event.FTUEInterrupt,
            ("step", MatchAnalytics.GetFTUEStepName(script.tutorialType)),
            ("shots_attempted", shots.NumShots),
            ("shots_made", shots.NumShotsMade),
            ("play_time", script.GetPlayTimeForAnalytics()));
    }

    string SelectedCards() => string.Join(',', _parameters.localPlayerCardDatas.Select(static card => card.cN));

    /// <summary>Sends an event, and adds the data that most events of a match contain.</summary>
    void Tell(Event what, params IEnumerable<(string Key, object? Value)> data) => _analytics!.LogEvent(
        what,
        [
            ("match_id", _parameters.extraData.matchId), ("user_id", _analytics.UserId), .. data, ("game_number", _analytics.GameNumber),
        ]);
}
