namespace Rimvale.Game;

/// <summary>
/// Owns the player's state: what the server sent, what only this machine knows, and what screens hand on to one another. Everybody else
/// asks here, and changes it through the operations here.
/// </summary>
public sealed partial class GameSessionManager(MainGameHandler game) : IPlayerState, IMatchOrderSource
{
    /// <summary>Coins, gems or trophies are others now.</summary>
    public Signal<Action> onHudValuesChanged { get; } = new();

    public Signal<Action> onProfileNameChanged { get; } = new();

    public Signal<Action> onHudProfileNameAndPicValuesChanged { get; } = new();

    public Signal<Action> onProfileImageColorChanged { get; } = new();

    /// <summary>The player's cards or balls are others now, or their copies or levels.</summary>
    public Signal<Action> onCollectionChanged { get; } = new();

    /// <summary>A court opened, and with it perhaps an offer of the store.</summary>
    public Signal<Action> offersRefresh { get; } = new();

    /// <summary>Told when the player got coins. Who sends them to buy some sets it, and clears it afterwards.</summary>
    public Action<SG_REWARD_TYPE>? onResourcePurchaseSuccess { get; set; }

    /// <summary>What only this machine knows. After a change, call <see cref="SaveUserLocalDB"/>.</summary>
    public UserLocalDB userLocalDB { get; } = LoadUserLocalDB(game);

    // The session as it was downloaded. A later download replaces each part whole.
    public UserProfile UserProfile { get; set; } = new();
    public SpecialStats SpecialStats { get; set; } = new();
    public TutorialProgress TutorialSessionData { get; set; } = new();
    public List<StageSessionInfo> Rooms { get; set; } = [];
    public BoxSessionData RewardBoxes { get; } = new();
    public List<CardsSessionInfo> SessionCardDetails { get; set; } = [];
    public List<BallsSessionInfo> SessionBallsDetails { get; set; } = [];
    public List<UserQuests> Quests { get; set; } = [];
    public List<SessionDeckInfo> deckData { get; set; } = [];
    public List<ActiveEventInfo> ActiveEventsList { get; set; } = [];
    public List<StoreOfferSessionItem> PurchasedOffersList { get; } = [];

    public HUDInfo HudInfo => UserProfile.scores;

    // What one screen leaves for another.

    /// <summary>The court chosen for the next match.</summary>
    public WagerGateWayInfo? challengeInfo { get; set; }

    /// <summary>What the server granted last.</summary>
    public MatchRewards? matchRewards { get; set; }

    /// <summary>The match's id as the server gave it when the match began.</summary>
    public string matchIDFromGameStartAPI { get; set; } = "";

    RG_VDDataHolder Configuration => game.rgVDDataHolder;

    bool IPlayerState.HasFinishedPowerCardTutorial => TutorialFinished(TutorialType.POWER_CARD);

    CardsSessionInfo? IPlayerState.GetOwnedCard(string cardId) => FindCard(cardId);

    bool IPlayerState.HasRoom(string roomId) => IsRoomUnlockedFromServer(roomId);

    RG_VDDataHolder IMatchOrderSource.Configuration => Configuration;

    WagerGateWayInfo? IMatchOrderSource.ChallengeInfo => challengeInfo;

    string IMatchOrderSource.SelectedBallId => selectedBallID;

    IReadOnlyList<Color> IMatchOrderSource.ProfileColors => game.runTimeInfoHandler.profileColors;

    string IMatchOrderSource.MatchId => game.runTimeInfoHandler.matchId;

    /// <summary>Whether the game can only start anew, and the player knows.</summary>
    public bool IsToldToReload { get; private set; }

    /// <summary>Saves what only this machine knows. When that fails, the log tells, and the next save takes it along.</summary>
    public bool SaveUserLocalDB() => game.localFiles.Write(UserLocalDB.FileName, userLocalDB, UserLocalFormat.Default.UserLocalDB);

    /// <summary>Tells the player something after which the game can only start anew, however they close it.</summary>
    public void DisplayPopUP_withButtons(Wording description, Wording title, string analyticsEvent)
    {
        // One reason is enough.
        if (IsToldToReload) return;
        IsToldToReload = true;
        game.CreateAlert(new(description, [RVConstants.RELOAD], _ => game.ReloadGame()) { Title = title, AnalyticsId = analyticsEvent });
    }

    static UserLocalDB LoadUserLocalDB(MainGameHandler game)
    {
        var known = game.ReadPlayersFile(UserLocalDB.FileName, UserLocalFormat.Default.UserLocalDB) ?? new();
        // The file may be lost. The account isn't.
        if (known.vdID == "") known.vdID = known.guestID = known.userID = game.playerIdentity.Account;
        return known;
    }
}
