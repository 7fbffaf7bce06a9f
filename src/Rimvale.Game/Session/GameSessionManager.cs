namespace Rimvale.Game;

/// <summary>The player's account, profile, lessons and currencies. It also has shortcuts to the data of other features.</summary>
public sealed partial class GameSessionManager(MainGameHandler game) : IPlayerState, IMatchParametersSource
{
    /// <summary>Raised when the screens should show the current coins, gems and trophies.</summary>
    public Signal<Action> onHudValuesChanged { get; } = new();

    /// <summary>Raised when the server has sent the whole profile. The old profile's objects are outdated then.</summary>
    public Signal<Action> OnProfileReplaced { get; } = new();

    public Signal<Action> onProfileNameChanged { get; } = new();

    public Signal<Action> onHudProfileNameAndPicValuesChanged { get; } = new();

    public Signal<Action> onProfileImageColorChanged { get; } = new();

    /// <summary>
    /// Called when the player gets coins. Code that sends the player to the store can set this, and must clear it afterwards.
    /// </summary>
    public Action<SG_REWARD_TYPE>? onResourcePurchaseSuccess { get; set; }

    /// <summary>The player's ids and settings on this machine. After a change, call <see cref="SaveUserLocalDB"/>.</summary>
    public UserLocalDB userLocalDB { get; } = LoadUserLocalDB(game);

    // Parts of the player's session. Each download replaces the whole object.
    public UserProfile UserProfile { get; set; } = new();
    public SpecialStats SpecialStats { get; set; } = new();
    public TutorialProgress TutorialSessionData { get; set; } = new();

    public HUDInfo HudInfo => UserProfile.scores;

    // Shortcuts to the current match.
    public WagerGateWayInfo? challengeInfo => game.match?.Court;
    public IReadOnlyList<CardModel> SelectedCardsList => game.match?.Cards ?? [];

    RG_VDDataHolder Configuration => game.rgVDDataHolder;

    bool IPlayerState.HasFinishedPowerCardTutorial => TutorialFinished(TutorialType.POWER_CARD);

    CardsSessionInfo? IPlayerState.GetOwnedCard(string cardId) => game.collection.FindCard(cardId);

    bool IPlayerState.HasRoom(string roomId) => IsRoomUnlockedFromServer(roomId);

    RG_VDDataHolder IMatchParametersSource.Configuration => Configuration;

    string IMatchParametersSource.SelectedBallId => selectedBallID;

    IReadOnlyList<Color> IMatchParametersSource.ProfileColors => game.runTimeInfoHandler.profileColors;

    /// <summary>Whether the player has been told that the game must reload.</summary>
    public bool IsToldToReload { get; private set; }

    /// <summary>Returns the player's chosen cards as records for the match.</summary>
    public List<MultiplayerCardData> GetSelectedCardDatas() => [.. SelectedCardsList.Select((card, index) => GetCardData(card, index + 1))];

    public MultiplayerCardData GetCardData(CardModel card, int uniqueCardId) =>
        CardDataUtils.GetMultiplayerCardData(card, GetCardLevel(card.CardID) - 1, uniqueCardId);

    /// <summary>
    /// Saves the player's ids and settings on this machine. If that fails, logs the reason and returns false. The next call then saves
    /// these changes too.
    /// </summary>
    public bool SaveUserLocalDB() => game.GameFiles.Write(UserLocalDB.FileName, userLocalDB, UserLocalFormat.Default.UserLocalDB);

    /// <summary>Shows an alert after which the game reloads, however the player closes it.</summary>
    /// <param name="wayOn">The text of the button. If null, the button says that the game loads again.</param>
    public void DisplayPopUP_withButtons(Wording description, Wording title, string analyticsEvent, Wording? wayOn = null)
    {
        // One alert is enough, because the game reloads after it.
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
        // If the file is lost, the player's account is still known from its key.
        if (known.vdID == "") known.vdID = known.guestID = known.userID = game.PlayerIdentity.Account;
        return known;
    }
}
