using System.Globalization;
using static Rimvale.Game.RVConstants;

namespace Rimvale.Game;

// The start of the game, from the splash screen to the first scene, and the changes between scenes.
partial class MainGameHandler
{
    bool _isOnFirstLaunch = true;

    public SceneSwitcher sceneSwitcher { get; private set; } = null!;

    /// <summary>The splash screen. Null once the first scene has replaced it.</summary>
    public SplashLoading? splashLoading { get; private set; }

    /// <summary>The match or replay that the player has chosen or is in, or else the last one.</summary>
    public CurrentMatch? match { get; internal set; }

    public GameStartParameters? gameStartParameters => match?.Parameters;

    /// <summary>The lessons for new players. Null if the player had finished all of them when the game started.</summary>
    public TutorialManager? tutorialManager { get; set; }

    /// <summary>Raised when the configuration has loaded, but not yet the player's session.</summary>
    public Signal<Action> OnGameInfoLoaded { get; } = new();

    /// <summary>Raised when the player's session has loaded.</summary>
    public Signal<Action> OnInitializeGlobalNotifications { get; } = new();

    /// <summary>The special events. Null until <see cref="IntializeAllManagers"/> creates them.</summary>
    public SpecialEventsManager? specialEventsManager => Managers?.specialEventsManager;

    /// <summary>Whether the player is in a lesson now.</summary>
    public bool IsInLesson => tutorialManager is { currentTutorialType: not TutorialType.NONE };

    /// <summary>Whether the player hasn't finished this lesson yet. False if no lessons were left when the game started.</summary>
    public bool IsLessonPending(TutorialType lesson) => tutorialManager is not null && !gameSessionManager.TutorialFinished(lesson);

    /// <summary>
    /// Creates the root of the game and starts the game behind a splash screen: finds the servers, signs the player in and opens the first
    /// scene.
    /// </summary>
    /// <param name="findServers">Finds the servers. Called again after a failure.</param>
    /// <param name="begin">Opens the splash screen again when the game reloads.</param>
    /// <param name="cryptography">Encrypts the player's files. Null leaves them unencrypted.</param>
    public static void Start(Host host, SplashLoading splash, Func<Task<ServerSettings>> findServers, Action<Host> begin,
        AESCryptography? cryptography)
    {
        var game = Open(host, new MainGameHandler(null, cryptography, begin));
        game.splashLoading = splash;
        game.Listen(game.sceneSwitcher.OnLevelLoaded, game.SceneLoadedListener);
        splash.Init(game.OnSplashAnimationCompletion);
        splash.SetProgress(99);
        game.Run(game.FindServers(findServers));
    }

    /// <summary>Switches to another scene. All scene changes must use this method.</summary>
    /// <param name="showAnim">Whether the screen fades to dark in between.</param>
    /// <param name="currentSceneUnloadedCompletly">Called when the current scene has been unloaded.</param>
    public void LoadScene(SCENE scene, bool showAnim = true, Action? currentSceneUnloadedCompletly = null)
    {
        var name = GetSceneNameWithSceneType(scene);
        if (_isOnFirstLaunch) RVAnalytics.LogEvent(RVAnalytics.Event.SceneLoadOnLaunch, ("SceneName", name));
        _isOnFirstLaunch = false;
        sceneSwitcher.LoadLevelAsynchrounously(name, showAnim, currentSceneUnloadedCompletly);
    }

    /// <summary>Whether the player is in a match that hasn't ended yet, or waits for one.</summary>
    public bool IsPlaying => sceneSwitcher.GetCurrentlyLoadingLevel == GetSceneNameWithSceneType(SCENE.VERSES_SCENE)
        || sceneSwitcher.GetCurrentlyLoadingLevel == GameScene.Name && Host.Find<GameManager>()?.gsm.DidGameEnd() != true;

    /// <summary>
    /// Shows something at once. If the player is in a match or waits for one, shows it when they are back in the menu. Use this for what a
    /// late response brings.
    /// </summary>
    public void ShowAfterMatch(Action show)
    {
        if (IsPlaying) Run(ShowLater());
        else show();

        IEnumerator<Wait> ShowLater()
        {
            var menu = GetSceneNameWithSceneType(SCENE.MAINMENU);
            yield return Wait.Until(() => Host.Scenes.Open is [.., var open] && open.Name == menu);
            show();
        }
    }

    /// <summary>
    /// Marks the launch as successful, and logs it. Scenes call this when the player can use them; only the first call counts.
    /// </summary>
    public void OnGameLaunchedSuccessfully(SCENE scene)
    {
        if (runTimeInfoHandler.isGamelaunchedSuccessfully) return;
        runTimeInfoHandler.isGamelaunchedSuccessfully = true;
        RVAnalytics.LogEvent(RVAnalytics.Event.AppLaunchSuccess, ("SceneName", scene));
    }

    /// <summary>Sets whether the screen stays on while the player doesn't touch anything, as it has to during a match.</summary>
    public void UpdateSleepTimeOut(bool neverSleep) => Host.KeepsScreenOn = neverSleep;

    /// <summary>
    /// Signs the player in, and loads the configuration and their session. After a failure, asks the player to try again.
    /// </summary>
    public void InitVDOperations() =>
        vdApiHandler.ProcessVdOperations(OnUserBasicDetailsLoadSuccess, OnGameInfoLoadSuccess, OnUserSessionLoadSuccess);

    IEnumerator<Wait> FindServers(Func<Task<ServerSettings>> findServers)
    {
        while (true)
        {
            var finding = findServers().WaitAsync(TimeSpan.FromSeconds(RVWebRequestHandler.REQUEST_TIMEOUT));
            yield return Wait.For(finding);
            if (finding.IsCompletedSuccessfully)
            {
                Servers = finding.Result;
                break;
            }
            Log.Error($"The game's server can't be found or started: {finding.Exception?.InnerException?.Message}");
            var why = finding.Exception?.InnerException is UnwritableException disk ? disk.Alert : Alert_ServerNotStarted;
            var isAnswered = false;
            this.CreateAlert(new(why, [Try_Again], _ => isAnswered = true));
            yield return Wait.Until(() => isAnswered);
        }
        if (Servers.AreDataDamaged)
        {
            var isRead = false;
            var news = Servers.CopyTime is { } time ? new Wording(Alert_DataRestored, Parameter: WriteTime(time)) : Alert_DataDamaged;
            this.CreateAlert(new(news, [Ok], _ => isRead = true));
            yield return Wait.Until(() => isRead);
        }
        InitVDOperations();
    }

    /// <summary>Formats a time in the player's language, such as "December 24, 18:30".</summary>
    string WriteTime(DateTimeOffset time)
    {
        var language = CultureInfo.GetCultureInfo(LocalizationManager.Of(Host).GetCurrentLanguage);
        return $"{time.ToLocalTime().ToString("m", language)}, {time.ToLocalTime().ToString("HH:mm", language)}";
    }

    void OnUserBasicDetailsLoadSuccess() =>
        RVAnalytics.LogEvent(RVAnalytics.Event.UserLoginSuccess, ("abtest_id", runTimeInfoHandler.ABTestingId));

    void OnGameInfoLoadSuccess()
    {
        assetBundleManager.StartAssetBundleDownloading();
        OnGameInfoLoaded.Listeners?.Invoke();
        var values = rgVDDataHolder.RGMasterValues;
        RVAnalytics.LogEvent(
            RVAnalytics.Event.GameInfoLoadSuccess,
            ("abtest_group", values.FtueABTestID),
            ("bucket_id", values.bucketID),
            ("bucket_name", values.bucketName));
    }

    void OnUserSessionLoadSuccess()
    {
        IntializeAllManagers();
        gameSessionManager.SetMaxUnlockedCourt();
        Managers!.rvChallengeDataManager.StartChallengeTimers();
        if (gameSessionManager.TutorialSessionData.HasLessonsLeft()) tutorialManager = Object.Add(new TutorialManager(this));
        RVAnalytics.LogEvent(RVAnalytics.Event.VDOpSuccess);
        runTimeInfoHandler.launchOperationsCompleted = true;
        CheckForGameLoad();
        vdApiHandler.GetMail();
        OnInitializeGlobalNotifications.Listeners?.Invoke();
        RVAnalytics.LogEvent(RVAnalytics.Event.SessionLoadSuccess);
    }

    void OnSplashAnimationCompletion()
    {
        runTimeInfoHandler.splashLoadingCompleted = true;
        RVAnalytics.LogEvent(RVAnalytics.Event.SplashAnimSuccess);
        CheckForGameLoad();
    }

    /// <summary>Opens the first scene once the session has loaded and the splash screen's animation has ended.</summary>
    void CheckForGameLoad()
    {
        var run = runTimeInfoHandler;
        if (run is not { launchOperationsCompleted: true, splashLoadingCompleted: true, gameLaunched: false }) return;
        (run.showCardsOnLaunch, run.gameLaunched) = (true, true);
        // The first lessons don't lead to the other saved games on this machine. Somebody else may have begun this one, so ask first.
        if (Host.GetOrAddSingleton<FirstStart>().Take() && IsLessonPending(TutorialType.POWER_CARD)
            && PlayerIdentity.Keys.Others is not [] and var others)
            Run(AskWhoIsPlaying(others));
        else OpenFirstScene();
    }

    IEnumerator<Wait> AskWhoIsPlaying(IReadOnlyList<GameKey> others)
    {
        yield return Wait.For(OpenPanel(new GamesSheet(others, isAtStart: true)));
        OpenFirstScene();
    }

    void OpenFirstScene()
    {
        if (FindLesson() is { } lesson && tutorialManager is not null) tutorialManager.ShowTutorial(lesson);
        else LoadScene(SCENE.MAINMENU, showAnim: false);
    }

    /// <summary>Returns the lesson that the game opens with, or null if it opens in the main menu.</summary>
    TutorialType? FindLesson()
    {
        if (IsFinished(TutorialType.ALL)) return null;
        if (!IsFinished(TutorialType.SLINGSHOT)) return TutorialType.SLINGSHOT;
        if (!IsFinished(TutorialType.SCORING_TIMER)) return TutorialType.SCORING_TIMER;
        if (!IsFinished(TutorialType.FIRST_OPPONENT)) return TutorialType.FIRST_OPPONENT;
        return IsFinished(TutorialType.OPEN_SHOE_BOX) && IsFinished(TutorialType.BOT_GAME) && !IsFinished(TutorialType.POWER_CARD)
            ? TutorialType.POWER_CARD
            : null;

        bool IsFinished(TutorialType lesson) => gameSessionManager.TutorialFinished(lesson);
    }

    void SceneLoadedListener(string scene)
    {
        if (splashLoading is not null) RVAnalytics.LogEvent(RVAnalytics.Event.SpalshAnimFinished);
        splashLoading = null;
        runTimeInfoHandler.currentScene = scene;
    }

    /// <summary>
    /// Tells the program's first successful start from later ones, when the game reloads. By then, the player has chosen their saved game.
    /// </summary>
    sealed class FirstStart : Component
    {
        bool _isOver;

        /// <summary>Returns true at the first call, and false from then on.</summary>
        public bool Take() => !_isOver && (_isOver = true);
    }
}
