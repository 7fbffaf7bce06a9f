namespace Rimvale.Game;

/// <summary>
/// Owns who the player is: their account, profile, lessons and currencies. It is also the door to what
/// features keep by themselves.
/// </summary>
public sealed partial class GameSessionManager(MainGameHandler game) : IPlayerState, IMatchParametersSource
{
    /// <summary>Coins, gems or trophies are others now.</summary>
    public Signal<Action> onHudValuesChanged { get; } = new();

    public Signal<Action> onProfileNameChanged { get; } = new();

    public Signal<Action> onHudProfileNameAndPicValuesChanged { get; } = new();

    public Signal<Action> onProfileImageColorChanged { get; } = new();

    /// <summary>Told when the player got coins. Who sends them to buy some sets it, and clears it afterwards.</summary>
    public Action<SG_REWARD_TYPE>? onResourcePurchaseSuccess { get; set; }

    /// <summary>Who the player is on this machine. After a change, call <see cref="SaveUserLocalDB"/>.</summary>
    public UserLocalDB userLocalDB { get; } = LoadUserLocalDB(game);

    // The session as it was downloaded. A later download replaces each part whole.
    public UserProfile UserProfile { get; set; } = new();
    public SpecialStats SpecialStats { get; set; } = new();
    public TutorialProgress TutorialSessionData { get; set; } = new();

    public HUDInfo HudInfo => UserProfile.scores;

    // What most ask of the current match.
    public WagerGateWayInfo? challengeInfo => game.match?.Court;
    public IReadOnlyList<CardModel> SelectedCardsList => game.match?.Cards ?? [];

    RG_VDDataHolder Configuration => game.rgVDDataHolder;

    bool IPlayerState.HasFinishedPowerCardTutorial => TutorialFinished(TutorialType.POWER_CARD);

    CardsSessionInfo? IPlayerState.GetOwnedCard(string cardId) => game.collection.FindCard(cardId);

    bool IPlayerState.HasRoom(string roomId) => IsRoomUnlockedFromServer(roomId);

    RG_VDDataHolder IMatchParametersSource.Configuration => Configuration;

    string IMatchParametersSource.SelectedBallId => selectedBallID;

    IReadOnlyList<Color> IMatchParametersSource.ProfileColors => game.runTimeInfoHandler.profileColors;

    /// <summary>Whether the game can only start anew, and the player knows.</summary>
    public bool IsToldToReload { get; private set; }

    /// <summary>The records with which the chosen cards enter the match.</summary>
    public List<MultiplayerCardData> GetSelectedCardDatas() => [.. SelectedCardsList.Select((card, index) => GetCardData(card, index + 1))];

    public MultiplayerCardData GetCardData(CardModel card, int uniqueCardId) =>
        CardDataUtils.GetMultiplayerCardData(card, GetCardLevel(card.CardID) - 1, uniqueCardId);

    /// <summary>Saves who the player is on this machine. When that fails, the log tells, and the next save takes it along.</summary>
    public bool SaveUserLocalDB() => game.GameFiles.Write(UserLocalDB.FileName, userLocalDB, UserLocalFormat.Default.UserLocalDB);

    /// <summary>Tells the player something after which the game can only start anew, however they close it.</summary>
    /// <param name="wayOn">What the button says when the player need not know that the game loads again.</param>
    public void DisplayPopUP_withButtons(Wording description, Wording title, string analyticsEvent, Wording? wayOn = null)
    {
        // One reason is enough.
        if (IsToldToReload) return;
        IsToldToReload = true;
        game.CreateAlert(new(description, [new(RVConstants.RELOAD, wayOn ?? RVConstants.RELOAD)], _ => game.ReloadGame())
        {
            Title = title, AnalyticsId = analyticsEvent
        });
    }

    static UserLocalDB LoadUserLocalDB(MainGameHandler game)
    {
        var known = game.ReadPlayersFile(game.GameFiles, UserLocalDB.FileName, UserLocalFormat.Default.UserLocalDB) ?? new();
        // The file may be lost. The account isn't.
        if (known.vdID == "") known.vdID = known.guestID = known.userID = game.PlayerIdentity.Account;
        return known;
    }
}
