using System.Globalization;
using static Rimvale.Game.RVConstants;

namespace Rimvale.Game;

// From the splash to the first scene, and from there to every other.
partial class MainGameHandler
{
    bool _isOnFirstLaunch = true;

    public SceneSwitcher sceneSwitcher { get; private set; } = null!;

    /// <summary>The splash, until the first scene takes its place.</summary>
    public SplashLoading? splashLoading { get; private set; }

    /// <summary>The match that the player goes to, plays or has played last.</summary>
    public CurrentMatch? match { get; internal set; }

    public GameStartParameters? gameStartParameters => match?.Parameters;

    /// <summary>The lessons of who hadn't finished all of them when the game began.</summary>
    public TutorialManager? tutorialManager { get; set; }

    /// <summary>The configuration is there, and the session isn't. Chat and videos begin here.</summary>
    public Signal<Action> OnGameInfoLoaded { get; } = new();

    /// <summary>The player's session is there. Mail, leagues, challenges and notices begin here.</summary>
    public Signal<Action> OnInitializeGlobalNotifications { get; } = new();

    /// <summary>The special events; none before the configuration is there.</summary>
    public SpecialEventsManager? specialEventsManager => Managers?.specialEventsManager;

    /// <summary>Whether a lesson leads the player just now.</summary>
    public bool IsInLesson => tutorialManager is { currentTutorialType: not TutorialType.NONE };

    /// <summary>Whether the player still has this lesson before them, and is led to it.</summary>
    public bool IsLessonPending(TutorialType lesson) => tutorialManager is not null && !gameSessionManager.TutorialFinished(lesson);

    /// <summary>Makes the root of a game and lets it start behind a splash: it finds its servers, signs the player in and opens the first scene.</summary>
    /// <param name="findServers">Finds the servers, and is asked again when it failed.</param>
    /// <param name="begin">Opens the splash anew, for a game that begins again.</param>
    /// <param name="cryptography">Encrypts the player's files, if anything does.</param>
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

    /// <summary>Brings the player to another scene. This is the only way to go.</summary>
    /// <param name="showAnim">Whether everything gets dark in between.</param>
    /// <param name="currentSceneUnloadedCompletly">Called when the scene is gone that is open now.</param>
    public void LoadScene(SCENE scene, bool showAnim = true, Action? currentSceneUnloadedCompletly = null)
    {
        var name = GetSceneNameWithSceneType(scene);
        if (_isOnFirstLaunch) RVAnalytics.LogEvent(RVAnalytics.Event.SceneLoadOnLaunch, ("SceneName", name));
        _isOnFirstLaunch = false;
        sceneSwitcher.LoadLevelAsynchrounously(name, showAnim, currentSceneUnloadedCompletly);
    }

    /// <summary>The first scene that the player can use tells so. Later ones may, too.</summary>
    public void OnGameLaunchedSuccessfully(SCENE scene)
    {
        if (runTimeInfoHandler.isGamelaunchedSuccessfully) return;
        runTimeInfoHandler.isGamelaunchedSuccessfully = true;
        RVAnalytics.LogEvent(RVAnalytics.Event.AppLaunchSuccess, ("SceneName", scene));
    }

    /// <summary>Keeps the screen on while nobody may touch anything for a while, as in a match.</summary>
    public void UpdateSleepTimeOut(bool neverSleep) => Host.KeepsScreenOn = neverSleep;

    /// <summary>Signs the player in, and gets the configuration and their session. Whatever fails waits for the player to try again.</summary>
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
            Log.Error($"The game's server can't be reached: {finding.Exception?.InnerException?.Message}");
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

    /// <summary>Such as "December 24, 18:30", in the player's language.</summary>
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
        OnGameInfoLoaded.Tell?.Invoke();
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
        OnInitializeGlobalNotifications.Tell?.Invoke();
        RVAnalytics.LogEvent(RVAnalytics.Event.SessionLoadSuccess);
    }

    void OnSplashAnimationCompletion()
    {
        runTimeInfoHandler.splashLoadingCompleted = true;
        RVAnalytics.LogEvent(RVAnalytics.Event.SplashAnimSuccess);
        CheckForGameLoad();
    }

    /// <summary>Opens the first scene when both the session and the splash are ready, whichever comes last.</summary>
    void CheckForGameLoad()
    {
        var run = runTimeInfoHandler;
        if (run is not { launchOperationsCompleted: true, splashLoadingCompleted: true, gameLaunched: false }) return;
        (run.showCardsOnLaunch, run.gameLaunched) = (true, true);
        if (FindLesson() is { } lesson && tutorialManager is not null) tutorialManager.ShowTutorial(lesson);
        else LoadScene(SCENE.MAINMENU, showAnim: false);
    }

    /// <summary>The lesson with which a new player goes on; nothing when that begins in the menu.</summary>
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
}
