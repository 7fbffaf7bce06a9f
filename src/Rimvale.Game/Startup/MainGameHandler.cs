using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Game;

/// <summary>
/// The root of the game, and the door from one part of it to another: it owns the player's state, the configuration and the ways to the
/// servers for as long as the game runs.
/// </summary>
/// <param name="servers">Where the servers are, if that is known already.</param>
/// <param name="cryptography">Encrypts the player's files, if anything does.</param>
/// <param name="begin">Opens the game anew when this one has ended, if it begins with a splash.</param>
public sealed partial class MainGameHandler(ServerSettings? servers, AESCryptography? cryptography = null, Action<Host>? begin = null)
    : Component
{
    /// <summary>Where the servers are. Nobody knows before the start has found them.</summary>
    public ServerSettings Servers { get; private set; } = servers!;

    public RVNativeHelper RVNativeHelper { get; init; } = new();

    public RunTimeInfoHandler runTimeInfoHandler { get; } = new();

    /// <summary>The configuration. It is empty until <see cref="InstallConfiguration"/>.</summary>
    public RG_VDDataHolder rgVDDataHolder { get; private set; } = new();

    /// <summary>The managers of the configuration's domains; there are none before <see cref="IntializeAllManagers"/>.</summary>
    public ConfigurationManagers? Managers { get; private set; }

    /// <summary>What belongs to the machine, whichever game is played.</summary>
    public LocalFiles LocalFiles { get; private set; } = null!;

    /// <summary>What belongs to the game that is played. Others on this machine have their own.</summary>
    public LocalFiles GameFiles { get; private set; } = null!;

    public GameInfoFiles GameInfoFiles { get; private set; } = null!;

    public BattleLogs BattleLogs { get; private set; } = null!;

    public InternetValidator InternetValidator { get; private set; } = null!;

    public PlayerIdentity PlayerIdentity { get; private set; } = null!;

    public RVWebRequestHandler webRequestHandler { get; private set; } = null!;

    public ServerCompatibility ServerCompatibility => field ??= new(this);

    public Outbox Outbox { get; private set; } = null!;

    public DiskWatch DiskWatch { get; private set; } = null!;

    public ServerTimer serverTimer { get; private set; } = null!;

    public TimerManager timerManager { get; private set; } = null!;

    public GameSessionManager gameSessionManager { get; private set; } = null!;

    public ServerGameState serverGameState { get; private set; } = null!;

    public CardUpgrades CardUpgrades { get; private set; } = null!;

    public RewardBoxes rewardBoxes { get; private set; } = null!;

    public PlayerCollection collection { get; private set; } = null!;

    public PlayerCourts Courts { get; private set; } = null!;

    public LeagueStanding league { get; private set; } = null!;

    public TournamentManager Tournament { get; private set; } = null!;

    public LeaderboardController LeaderboardController { get; private set; } = null!;

    public LeagueRewards LeagueRewards { get; private set; } = null!;

    public PlayerOffers offers { get; private set; } = null!;

    public MissedMatchNews MissedMatches { get; private set; } = null!;

    public OwedRewards OwedRewards { get; private set; } = null!;

    public DailyCalendarManager Calendar { get; private set; } = null!;

    public WinStreakManager winStreak { get; private set; } = null!;

    public RVQuestDataManager quests { get; private set; } = null!;

    /// <summary>Hears what moves quests on.</summary>
    public QuestTaskHandler questTaskHandler { get; set; } = null!;

    public PlayerEvents events { get; private set; } = null!;

    /// <summary>Asks players what they think.</summary>
    public TargetedMobileSurvey survey { get; private set; } = null!;

    public FriendRecords FriendRecords { get; private set; } = null!;

    /// <summary>The gifts between the player and their friends.</summary>
    public GiftController giftController { get; private set; } = null!;

    public AdManager adManager { get; private set; } = null!;

    /// <summary>Where features get what the server keeps of the player for them.</summary>
    public SessionParts SessionParts { get; } = new();

    public VDApiHandler vdApiHandler { get; private set; } = null!;

    /// <summary>Whoever needs the player to wait holds something here.</summary>
    public Holds Holds { get; private set; } = null!;

    public AndroidNativeHandle AndroidNativeHandle { get; private set; } = null!;

    public BackButtonCallBacks BackButtonCallBacks { get; } = new();

    /// <summary>The alerts.</summary>
    public PopupHandler popupController { get; private set; } = null!;

    public AssetBundleManager assetBundleManager { get; private set; } = null!;

    /// <summary>Signs the player in at the platform, if it has game services.</summary>
    public GameCenterManager? gameCenterManager { get; private set; }

    /// <summary>The pictures and colours of cards, balls, rarities and the like.</summary>
    public CommonCardResourceManager commonCardResourceManager => field ??= new(Host.Art, () => rgVDDataHolder);

    /// <summary>The names, pictures and colours of boxes.</summary>
    public CommonBoxTextureManager CommonBoxTextureManager => field ??= new(this);

    /// <summary>The courts' pictures.</summary>
    public MenuResourceManagement menuResourceManagement => field ??= new(this);

    public LocalizationContent LocalizationContent { get; private set; } = null!;

    public RV_Profiler RvProfiler { get; private set; } = null!;

    /// <summary>Takes the events that tell how the game is played.</summary>
    public RVAnalytics RVAnalytics { get; set; } = null!;

    /// <summary>Builds the events of the game around the matches.</summary>
    public MetaAnalyticsManager metaAnalyticsManager { get; set; } = null!;

    /// <summary>The social network, which also knows the players' faces.</summary>
    public FBManager fbManager { get; set; } = null!;

    /// <summary>Lets the player sign in there, and asks which game they keep.</summary>
    public FacebookController facebookController { get; private set; } = null!;

    public ChatServiceHelper chatServiceHelper { get; private set; } = null!;

    /// <summary>The challenges between the player and their friends.</summary>
    public PlayVsFriendsController playVsFriendsController { get; private set; } = null!;

    /// <summary>What is known of the friends.</summary>
    public FriendsManager friendsList => playVsFriendsController.friendsManager;

    /// <summary>Asks the server about friends.</summary>
    public TeamAPIHandler teamAPIHandler { get; set; } = null!;

    /// <summary>What comes to the player's desktop, by itself or from friends.</summary>
    public PushNotifications PushNotifications { get; private set; } = null!;

    /// <summary>The links that players give each other.</summary>
    public RVDeeplinkManager rVDeeplinkManager { get; private set; } = null!;

    public OwnTeam OwnTeam { get; private set; } = null!;

    public TeamRemovalNotice TeamRemovalNotice { get; private set; } = null!;

    public Mailbox Mailbox { get; private set; } = null!;

    /// <summary>The start of all addresses of the server of users and configuration.</summary>
    public string URL_PREFIX => Servers.GetUrlPrefix(runTimeInfoHandler.gameCode);

    /// <summary>Makes the root of a game whose servers are known, without its start. It outlives all scenes.</summary>
    /// <param name="machine">The machine that it runs on, if not this one as it is.</param>
    public static MainGameHandler Open(Host host, ServerSettings servers, RVNativeHelper? machine = null) =>
        Open(host, new MainGameHandler(servers) { RVNativeHelper = machine ?? new() });

    static MainGameHandler Open(Host host, MainGameHandler game) => host.Scenes.Persistent.Root.Add(nameof(MainGameHandler)).Add(game);

    /// <summary>
    /// Reads a file that tells who the player is. When it is there but can't be read, the game ends: it would make them a new account, and
    /// the old one would be forgotten.
    /// </summary>
    internal T? ReadPlayersFile<T>(LocalFiles files, string name, JsonTypeInfo<T> format) where T : class
    {
        try
        {
            return files.Read(name, format);
        }
        catch (IOException error)
        {
            Host.Fail($"The player's file can't be read. Everything in it is still there.\n{error.Message}");
            return null;
        }
    }

    /// <summary>The root of the host's game, if one is open.</summary>
    public static MainGameHandler? Find(Host host) => host.Scenes.Persistent.Root.Find(nameof(MainGameHandler))?.Find<MainGameHandler>();

    /// <summary>Opens a panel above all others: <c>game.OpenPanel(new TrophiesPanel())</c>.</summary>
    public T OpenPanel<T>(T panel) where T : VaziRiza => RVPopupCanvas.Of(Host).InstantiateGameobject(panel);

    /// <summary>Shows what the player was given without a box, such as "oc2-o1-100" for coins. They have it already.</summary>
    public void ShowRewards(string rewardDetails) => OpenPanel(new RewardsViewManager(RewardsViewManager.Read(rewardDetails)));

    public string GetText(string key) => LocalizationManager.Of(Host).GetText(key);

    /// <summary>Takes a configuration over in place of the one before, whose managers go with it.</summary>
    public void InstallConfiguration(RG_VDDataHolder configuration)
    {
        rgVDDataHolder = configuration;
        Managers = null;
        TranslateNames();
    }

    /// <summary>Opens the configuration's managers, once the player's session is in.</summary>
    public void IntializeAllManagers()
    {
        LocalizationContent.DownloadLocalizationContent();
        rgVDDataHolder.IntializeAllManagers(gameSessionManager);
        Managers = new(rgVDDataHolder, this);
        SoundManager.Of(Host).hapticsManager = Managers.hapticsManager;
    }

    /// <summary>Ends everything that the game owns and begins anew, as after a start.</summary>
    public void ReloadGame()
    {
        if (IsDestroyed) return;
        gameSessionManager.SaveUserLocalDB();
        var host = Host;
        // Whatever is still in them would ask for this root before the next one is there.
        if (begin is not null)
            while (host.Scenes.Open is [.., var last]) host.Scenes.Unload(last);
        Object.DestroyNow();
        if (begin is not null) begin(host);
        else Open(host, new MainGameHandler(Servers, cryptography) { RVNativeHelper = RVNativeHelper });
    }

    void TranslateNames() => ConfiguredNames.Translate(rgVDDataHolder, LocalizationManager.Of(Host).Find);

    protected override void OnCreated()
    {
        Listen(LocalizationManager.Of(Host).Changed, TranslateNames);
        // It stays when the game is reloaded, and then tells of the new session.
        RVAnalytics = RVAnalytics.Of(Host);
        RVAnalytics.MatchesPlayed = () => Managers is null ? null : gameSessionManager.NumberOfMatchesPlayed;
        RVAnalytics.LogEvent(RVAnalytics.Event.SessionStart, RVAnalytics.AnalyticsType.ANALYTICS_ONLY);
        metaAnalyticsManager = new(this);
        Holds = Object.Add(new Holds());
        // It must see what the back key is about to close.
        Object.Add(new QuitQuestion(this));
        AndroidNativeHandle = Object.Add(new AndroidNativeHandle(Holds));
        popupController = Object.Add(new PopupHandler());
        LocalFiles = new(Host.Files.Player, cryptography);
        GameInfoFiles = new(LocalFiles);
        PlayerIdentity = new(this);
        GameFiles = new(Host.Files.Player, cryptography, PlayerIdentity.Folder);
        BattleLogs = Object.Add(new BattleLogs(GameFiles));
        // When the player comes back, the first of these tells the second whether there is a connection.
        InternetValidator = Object.Add(new InternetValidator(this));
        serverTimer = Object.Add(new ServerTimer(this));
        timerManager = Object.Add(new TimerManager(serverTimer));
        webRequestHandler = new(this);
        rVDeeplinkManager = Object.Add(new RVDeeplinkManager(this));
        gameSessionManager = new(this);
        gameSessionManager.RegisterParts(SessionParts);
        collection = new(this);
        Courts = new(this);
        league = new(this);
        Tournament = new(this);
        LeagueRewards = new(this);
        offers = new(this);
        OwedRewards = new(this);
        MissedMatches = new(this);
        Calendar = new(this);
        winStreak = new(this);
        quests = new(this);
        questTaskHandler = new(this);
        events = new(this);
        survey = new(this);
        FriendRecords = new(this);
        giftController = new(this);
        fbManager = Object.Add(new FBManager(this));
        facebookController = Object.Add(new FacebookController(this));
        teamAPIHandler = new(this);
        OwnTeam = new(this);
        TeamRemovalNotice = new(this);
        Mailbox = new(this);
        Outbox = Object.Add(new Outbox(this));
        DiskWatch = Object.Add(new DiskWatch(this));
        serverGameState = Object.Add(new ServerGameState(this));
        CardUpgrades = new(this);
        rewardBoxes = new(this);
        LeaderboardController = Object.Add(new LeaderboardController(this));
        adManager = Object.Add(new AdManager(this));
        vdApiHandler = Object.Add(new VDApiHandler(this));
        assetBundleManager = Object.Add(new AssetBundleManager(this));
        LocalizationContent = Object.Add(new LocalizationContent(this));
        RvProfiler = Object.Add<RV_Profiler>();
        sceneSwitcher = Object.Add(new SceneSwitcher(this));
        gameCenterManager = RVNativeHelper.GameServices is { } services ? new(this, services) : null;
        chatServiceHelper = Object.Add(new ChatServiceHelper(this));
        PushNotifications = Object.Add(new PushNotifications(this));
        playVsFriendsController = Object.Add(new PlayVsFriendsController(this));
    }

    protected override void OnQuitting() => gameSessionManager.SaveUserLocalDB();
}
