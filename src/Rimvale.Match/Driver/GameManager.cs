namespace Rimvale.Match;

/// <summary>
/// Builds a match and runs it: it takes the order, makes the court, both sides and the opponent, and calls everything that a frame
/// needs in one fixed order.
/// </summary>
public sealed partial class GameManager : Component
{
    const string DefaultAimGuide = "oc36-o330";

    bool _opponentDidLoadHandled;
    bool _hasScriptedBegin;
    bool _usesCountdown;
    int _opponentReadyForTieRound;

    /// <summary>The local player's side.</summary>
    public required MatchSide Own { get; init; }

    public MatchSide Opponent => Own.Other;

    public WorldSimulation worldSimulation => Own.Court;

    public WorldSimulation enemyWorldSimulation => Opponent.Court;

    // What the scene holds.
    public required PhysicsManager physicsManager { get; init; }
    public required GameStateManager gsm { get; init; }
    public required RGTouchInput touchInput { get; init; }
    public required CameraController cameraController { get; init; }

    /// <summary>The part of the court on which drags begin.</summary>
    public required SceneObject ballInput { get; init; }

    public required LineDotter lineDotter { get; init; }
    public required PowerBar powerBar { get; init; }
    public required AimGuide aimGuide { get; init; }
    public required Line arrowRenderer { get; init; }
    public required HUDManager hudManager { get; init; }
    public required AnimationManager animationManager { get; init; }
    public required EffectsManager effectsManager { get; init; }
    public required GamePlayAudioManager audioManager { get; init; }
    public required GamePlayResourceManager resourceManager { get; init; }
    public required GameStartTimer gameStartTimer { get; init; }
    public required DragTutorial dragTutorial { get; init; }
    public EntranceAnimation? entranceAnimation { get; init; }

    /// <summary>The door to the rest of the game.</summary>
    public required MetaGameAdapter metaGameAdapter { get; init; }

    // What the driver makes when it is created.
    public GameStartParameters gameStartParameters { get; private set; } = null!;
    public RGGameEventManager gameEventManager { get; } = new();
    public ShotTeller ShotTeller { get; } = new();
    public CourtPack courtPack { get; private set; } = null!;
    public AimConfig aimConfig { get; private set; } = null!;
    public AimGuideConfig aimGuideConfig { get; private set; } = null!;
    public GameManagerScoringHelper scoringHelper { get; private set; } = null!;
    public GameManagerBallHelper ballHelper { get; private set; } = null!;
    public MatchRules rules { get; private set; } = null!;
    public CardBook CardBook { get; private set; } = null!;
    public TrajectoryHelper trajectoryHelper { get; private set; } = null!;
    public GameManagerInputHelper inputHelper { get; private set; } = null!;
    public GameManagerMetaStateHelper metaStateHelper { get; private set; } = null!;
    public MatchVoices Voices { get; private set; } = null!;
    public GamePlayAnalyticsManager analyticsManager { get; private set; } = null!;

    /// <summary>Through this others do what was done elsewhere.</summary>
    public GameManagerEventProcessor eventProcessor { get; private set; } = null!;

    /// <summary>The opponent, if it is simulated.</summary>
    public BotPlayer? botPlayer => Opponent.Player as BotPlayer;

    /// <summary>Plays a recorded match, if this is one.</summary>
    public GameManagerReplayDriver? replayDriver => Opponent.Player as GameManagerReplayDriver;

    // What only some matches have.
    public GameManagerCardHelper? cardSetup { get; private set; }
    public GamePlayTutorialDriver? tutorialDriver { get; private set; }

    /// <summary>Runs a match that one plays alone.</summary>
    public SpecialEventGameDriver? SpecialEventDriver { get; private set; }

    /// <summary>How the match went so far. A replay has no log of its own.</summary>
    public MultiplayerMatchLog? matchLog { get; private set; }

    /// <summary>Whether somebody stands opposite who isn't another player: a bot, or whoever a lesson shows. In a replay it is as it was then.</summary>
    public bool isBotGame { get; private set; }

    /// <summary>Whether there is no opponent.</summary>
    public bool isSinglePlayerGame { get; private set; }

    public bool gameLoaded { get; private set; }

    public bool IsReplay() => gameStartParameters.isReplay;

    /// <summary>Whether the opponent is another player.</summary>
    public bool IsMultiplayerGame() => Opponent.Player is LivePlayer;

    SceneObject Root => Object.FindAbove<GameSceneHierarchy>()!.GetRoot();

    protected override void OnCreated()
    {
        metaGameAdapter.InitGameEndParameters();
        gameStartParameters = metaGameAdapter.GetGameStartParameters();
        rules = new(metaGameAdapter.GetMasterValues(), gameStartParameters);
        CardBook = new(Own);
        Listen(gameEventManager.OnTimeUp, _ => EndCards(static card => card.ForceDispose()));
        Listen(gameEventManager.OnCardActivated, OnCardActivated);
        Listen(gameEventManager.OnCardDeactivated, OnCardDeactivated);
        Listen(gameEventManager.OnBallResolved, ShotTeller.Hear);
        audioManager.Init(metaGameAdapter);
        dragTutorial.Init(this);

        isSinglePlayerGame = gameStartParameters.IsSinglePlayerGame();
        isBotGame = gameStartParameters.replayLog?.data.generalData.isBotGame
            ?? (!isSinglePlayerGame && metaGameAdapter.GetCurrentMatch() is null);

        Clock.Scale.Base = RimvaleConstants.timeScaleCorrection;
        Host.FrameRate = 60;
        Object.FindAbove<PhysicsWorld>()!.Gravity = new(0, -RimvaleGameConstants.gravity);

        var court = gameStartParameters.DetermineCourtType(isBotGame);
        courtPack = resourceManager.InstantiateCourtPack(court.court, court.assetBundleName)
            ?? throw new InvalidOperationException($"There is no court \"{court.court}\".");
        courtPack.Init(this);
        aimConfig = metaGameAdapter.GetAimConfig();
        aimGuideConfig = metaGameAdapter.GetAimGuideConfig(FindAimGuide());

        gsm.Init(this);
        gameStartTimer.Init(this);
        scoringHelper = Object.Add<GameManagerScoringHelper>();
        ballHelper = Object.Add<GameManagerBallHelper>();
        trajectoryHelper = Object.Add<TrajectoryHelper>();
        inputHelper = Object.Add(new GameManagerInputHelper { Side = Own });
        eventProcessor = new(this);
        metaStateHelper = Object.Add<GameManagerMetaStateHelper>();
        analyticsManager = Object.Add<GamePlayAnalyticsManager>();
        Voices = Object.Add<MatchVoices>();
        cardSetup = Object.Add<GameManagerCardHelper>();
        cardSetup.Init(this);
        scoringHelper.Init(this);
        ballHelper.Init(this);
        trajectoryHelper.Init(this);
        inputHelper.Init(this);
        metaStateHelper.Init(this);
        Voices.Init(this);
    }

    protected override void OnStarted()
    {
        Own.Court.Init(this);
        Opponent.Court.Init(this);
        var sounds = SoundManager.Of(Host);
        sounds.StopAllSounds();
        audioManager.Crowd = sounds.playMusic(SoundMusicId.SOUND_ID_MUSIC_loop_gameplay_crowd, 0.6f) as Murmur;
        effectsManager.Init(this);
        if (gameStartParameters.gamePlayTutorial is not null) StartScript();
        if (rules.useTugOfWar) hudManager.tugOfWarBar?.Init(tutorialDriver, this);
        DragTutorialInit();

        // A recorded match has its cards with it.
        if (!IsReplay()) gameStartParameters.localPlayerCardDatas = FindLocalCards();
        ChoosePlayers();
        if (!IsReplay()) gameStartParameters.enemyPlayerCardDatas = Opponent.Player.Cards;

        if (Own.Player.DecidesHere) BeginLog();
        ballHelper.InitBallProperties();
        hudManager.Init(this);
        if (hudManager.SoloHud is { } soloHud)
        {
            SpecialEventDriver = Object.Add<SpecialEventGameDriver>();
            SpecialEventDriver.Init(this, soloHud);
        }
        hudManager.leftScoreDisplay?.ImmediateSetScore(gsm.EnemyPlayerState.score);
        hudManager.rightScoreDisplay?.ImmediateSetScore(gsm.LocalPlayerState.score);
        hudManager.UpdateTimeLeft((int)gsm.GetTimeLeft());
        DealCards();
        if (metaGameAdapter.IsCheatEnabled()) Root.Add("Debugger").Add<GamePlayDebugger>().Init(courtPack.spawnAreas, ShotTeller);
        if (AimTeller.IsWanted && Host.Options.Window is not null && !IsMultiplayerGame()) Object.Add<AimTeller>().Init(this);
        if (IsReplay()) Root.Add("Replay").Add(new ReplayMenu(this));
        analyticsManager.Init(this);

        // Play may begin at once, so this comes when everything is there.
        _usesCountdown = (gameStartParameters.isRegularGame || IsReplay()) && tutorialDriver?.IsBeginTimerDisabled(gameStartTimer) != true;
        _hasScriptedBegin = tutorialDriver?.ShouldDelayBeginGame(BeginGame) == true;
        if (entranceAnimation is null || metaGameAdapter.IsStandAlone) EntranceDidFinish();
        else entranceAnimation.Play(EntranceDidFinish);
    }

    protected override void OnFrame()
    {
        if (gsm.Phase == MatchPhase.Countdown)
        {
            if (_usesCountdown && Opponent.Player.IsReady) HandleOpponentDidLoad();
            return;
        }

        var gameSeconds = Clock.Delta;
        CheckBeginDragTutorial();
        hudManager.UpdateWithDelta(gameSeconds, gsm);
        gsm.UpdateWithDelta(gameSeconds / RimvaleConstants.timeScaleCorrection);
        Own.Player.UpdateWithDelta(gameSeconds);
        hudManager.UpdateTimeLeft((int)gsm.GetTimeLeft());
        audioManager.Follow(gsm);
        courtPack.PointAreas.Follow(Own.State);
        Opponent.Player.UpdateWithDelta(gameSeconds);
        SpecialEventDriver?.UpdateWithDelta(gameSeconds);
    }

    protected override void OnDestroyed() => Clock.Scale.Base = 1;

    /// <summary>Tells everybody that the match is there. The opponent may not be yet.</summary>
    void GameLoaded()
    {
        gameLoaded = true;
        Opponent.Player.MatchDidLoad();
        metaGameAdapter.GameSceneDidLoad(gameStartParameters, isBotGame);
        if (tutorialDriver is null) return;
        analyticsManager.TriggerFTUEStageStart();
        tutorialDriver.BeginTutorial();
    }

    /// <summary>Starts play. A script may do it in place of the countdown.</summary>
    public void BeginGame()
    {
        if (gsm.didBeginGame)
        {
            Log.Warning("GameManager - BeginGame called more than once");
            return;
        }
        gsm.GameDidStart();
        ballHelper.StartBallGeneration();
        SpecialEventDriver?.Begin();
        cardSetup!.FinalPlayCardEntranceAnimation();
        Opponent.Player.PlayDidBegin();
        courtPack.GameDidBegin();
        metaGameAdapter.GameDidBegin(gameStartParameters.isRegularGame, isBotGame, IsReplay());
    }

    /// <summary>Ends the cards that a decided match still has.</summary>
    internal void CleanUpForGameEnd() => EndCards(static card =>
    {
        if (!card.markedToDeactivate) card.DisintegrateCard();
    });

    /// <summary>Called by the match state once nobody leads at a round's end. The tie round begins after another countdown.</summary>
    internal void PrepareForTieRound()
    {
        EndCards(static card => card.DisintegrateCard());
        animationManager.PlayTieBreakerStartAnimation(() =>
        {
            // Somebody has left meanwhile.
            if (gsm.DidGameEnd()) return;
            hudManager.AnnounceRound((int)RimvaleGameConstants.tieDuration);
            gameStartTimer.StartTimer(TieBreakerRoundLoadedLocally, gsm.GameManagerReadyToBeginTieRound);
            // The opponent may have been quicker.
            ReadyToBeginTieMessageReceived(_opponentReadyForTieRound);
        });
    }

    /// <summary>The opponent is ready for a tie round, or nobody has to be waited for.</summary>
    public void ReadyToBeginTieMessageReceived(int tieRound)
    {
        _opponentReadyForTieRound = Math.Max(_opponentReadyForTieRound, tieRound);
        if (tieRound > gsm.currentTieRound && tieRound == gsm.upcomingTieRound) gameStartTimer.AllowTimerToFade();
    }

    /// <summary>Called by the match state when the local player may throw, and when no longer.</summary>
    internal void InputStateChanged(bool isOn)
    {
        // Nobody can follow the hand that shows the drag.
        if (!isOn) HideDragTutorial();
        Own.Court.ball?.ballGlow.IsOn = isOn;
        Own.Player.InputStateChanged(isOn);
        Opponent.Player.InputStateChanged(isOn);
    }

    /// <summary>Called by the match state when the match is decided.</summary>
    internal void GameOver(bool hasWon, bool isForfeit)
    {
        gameStartTimer.CallOff();
        // Who stays away too long may lose in the first countdown. The rest of the game hears that the match is there before it hears of its end.
        if (!gameLoaded) GameLoaded();
        matchLog?.SetGameEndInfo(gsm.LocalPlayerState.score, gsm.EnemyPlayerState.score, hasWon);
        matchLog?.SetEnd(gsm.GetPlayTime(), gsm.currentTieRound, gsm.upcomingTieRound);
        if (hasWon) metaStateHelper.OnGameWon();
        else metaStateHelper.OnGameLost();
        metaGameAdapter.GameDidEnd(isSuccessfulMatch: !isForfeit, isGameOwn: hasWon);
    }

    /// <summary>Decides who plays the two sides: the only place that knows.</summary>
    void ChoosePlayers()
    {
        gsm.noInputLock = IsReplay();
        Own.Player = IsReplay() ? Object.Add(new RecordedPlayer { Side = Own }) : inputHelper;
        Opponent.Player =
            IsReplay() ? Object.Add(new GameManagerReplayDriver(this, gameStartParameters.replayLog ?? new()) { Side = Opponent })
            : metaGameAdapter.GetCurrentMatch() is { } connection ? Object.Add(new LivePlayer(this, connection) { Side = Opponent })
            : isBotGame && gameStartParameters.isRegularGame ? Object.Add(new BotPlayer { Side = Opponent })
            : Object.Add(new DistantPlayer { Side = Opponent });
        botPlayer?.Init(this);
    }

    void BeginLog()
    {
        matchLog = new();
        matchLog.SetGameStartParameters(gameStartParameters);
        matchLog.data.generalData.isBotGame = isBotGame;
        if (metaGameAdapter.GetCurrentChallengeInfo() is { } court) matchLog.SetChallengeInfo(court);
        Own.Sender = new MatchLogSender(this, matchLog, Own, metaGameAdapter.GetCurrentMatch());
        if (Opponent.Player.DecidesHere) Opponent.Sender = new MatchLogSender(this, matchLog, Opponent);
    }

    string FindAimGuide()
    {
        var id = gameStartParameters.gamePlayTutorial is { } tutorial
            ? metaGameAdapter.GetAimGuideConfigIdWithFTUE(tutorial.tutorialType)
            : "";
        if (id is "") id = gameStartParameters.courtSettings?.courtModel?.aimGuideConfigID ?? "";
        return id is "" ? DefaultAimGuide : id;
    }

    void StartScript()
    {
        tutorialDriver = Root.Add("Tutorial").Add<GamePlayTutorialDriver>();
        tutorialDriver.Init(this);
        gsm.SetTutorialDriver(tutorialDriver);
        trajectoryHelper.AdditionalInitForTutorial(tutorialDriver);
        effectsManager.cleanShotEffectDisabled = tutorialDriver.AreCleanShotAnimationsDisabled();
    }

    List<MultiplayerCardData> FindLocalCards()
    {
        List<MultiplayerCardData> cards = [];
        if (gameStartParameters.GetOverrideLocalCardIds() is { } forced) AddCards(cards, forced);
        // Who plays alone plays without cards.
        else if (gameStartParameters.singlePlayerRules is null)
            foreach (var card in metaGameAdapter.GetLocalPlayerSelectedCardModels())
                cards.Add(metaGameAdapter.GetCardDataForLocalPlayerCard(card.CardID, uniqueCardId: cards.Count + 1));

        if (tutorialDriver?.GetForceLocalPlayerCardCooldown() is { } cooldown and >= 0)
            foreach (var card in cards)
                card.initialCooldownDuration = card.cooldownDuration = cooldown;
        return cards;
    }

    void AddCards(List<MultiplayerCardData> cards, List<string> ids)
    {
        foreach (var id in ids)
            if (metaGameAdapter.GetCardModelWithId(id) is { } model)
                cards.Add(CardDataUtils.GetMultiplayerCardData(model, upgradeIndex: 0, uniqueCardID: cards.Count + 1));
    }

    void DealCards()
    {
        var local = gameStartParameters.localPlayerCardDatas;
        var enemy = gameStartParameters.enemyPlayerCardDatas;
        if (gameStartParameters.GetOverrideEnemyCardIds() is { } forced)
        {
            // The order keeps the cards that the opponent would have had.
            enemy = [];
            AddCards(enemy, forced);
        }
        Own.Hand.Deal(this, local);
        Opponent.Hand.Deal(this, enemy);
    }

    void EntranceDidFinish()
    {
        if (gsm.DidGameEnd()) return;
        if (_usesCountdown)
        {
            gameStartTimer.StartTimer(GameLoaded, BeginGame);
            return;
        }
        GameLoaded();
        if (!_hasScriptedBegin) BeginGame();
    }

    void HandleOpponentDidLoad()
    {
        if (_opponentDidLoadHandled) return;
        _opponentDidLoadHandled = true;
        gameStartTimer.AllowTimerToFade();
    }

    void TieBreakerRoundLoadedLocally() => Opponent.Player.OtherSideIsReadyForTieRound(this, gsm.upcomingTieRound);

    /// <summary>Ends all cards of both sides. Cards leave their list when they end.</summary>
    void EndCards(Action<Card> end)
    {
        foreach (var card in gsm.LocalPlayerState.activeCards.ToArray()) end(card);
        foreach (var card in gsm.EnemyPlayerState.activeCards.ToArray()) end(card);
    }
}
