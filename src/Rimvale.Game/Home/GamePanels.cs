namespace Rimvale.Game;

/// <summary>
/// The game's panels by the names of their design sheets. Add each new panel here, so that the menu and the gallery can open it, and a test
/// checks that nothing of it remains in memory after closing.
/// </summary>
public static class GamePanels
{
    public const string Profile = "profile";
    public const string Mail = "mail";
    public const string MissingCoins = "missing";
    public const string MissingGems = "missing-gems";
    public const string Settings = "settings";
    public const string Calendar = "calendar";
    public const string LeagueChange = "league-up";
    public const string Quests = "quests";
    public const string Streak = "streak";
    public const string Matches = "log";
    public const string Account = "account";

    /// <summary>The functions that create the panels.</summary>
    public static IReadOnlyDictionary<string, Func<MainGameHandler, VaziRiza>> All { get; } =
        new Dictionary<string, Func<MainGameHandler, VaziRiza>>
        {
            [Profile] = static game =>
                new ProfilePanel(WayTo(game, Matches), () => game.facebookController.Init(static _ => { }, isForceLogin: false)),
            [Mail] = static _ => new InboxPanel(),
            ["news"] = static _ => new RVNewsPanel(),
            ["profile-name"] = static _ => new UserNameChangeController(),
            [Settings] = static _ => new RVSettingsPanel(),
            [LeagueChange] = static game => new LeagueDivisionsManager(game.league.Known.previousLeagueID),
            ["league-all"] = static _ => new LeagueDivisionsManager(),
            [Calendar] = static _ => new DailyCalendarPanel(),
            [Streak] = static _ => new WinstreakPanelInfo(),
            ["owed"] = static _ => new OwedPanel(),
            ["missed"] = static _ => new MissedMatchPanel(new("", "Otto", "otto.svg", MissedEnd.Lost, -100, -4)),
            ["member"] = static game => new TeamMemberPanel(
                game.OwnTeam.Known?.users.FirstOrDefault(static member => member.Role == TeamRole.Member) ?? new("", "")),
            ["member-league"] = static game => new MemberProfilePanel(game.LeaderboardController.Group?.users[0] ?? new()),
            [Quests] = static _ => new QuestPopupHandler(),
            [Matches] = static _ => new BattleLogPanel(),
            ["box"] = static game => new BoxInfoUIHandler("o279", game.rgVDDataHolder.itemListInfo[3].ID),
            [MissingCoins] = static _ => new StoreOutOfPanelInfo(SG_COST_TYPE.COINS),
            [MissingGems] = static _ => new StoreOutOfPanelInfo(SG_COST_TYPE.CASH),
            ["bundle"] = static game => new StoreOfferBundleItemInfo(game.Managers!.storeManager.GetBundles()[0]),
            ["card"] = static game => new CardInfoPanel(game.rgVDDataHolder.GetCardItemWithID("o308")!),
            [Account] = static _ => new FacebookLoginPanel(),
            ["account-games"] = static _ => new GamesSheet(
                [.. ((string[])["Ann", "Ben", "Cleo", "Dan", "Eve"]).Select(static name => new GameKey("", name, "", Name: name))]),
            ["account-choice"] = static _ => new FBLoadAccountPanel(new(isLogin: true, "Mila", "mila", 2050, 4180, 95)),
            ["account-reward"] = static _ => new FBSuccessPanel(),
            ["ball"] = static game => new BallinfoPanel(game.rgVDDataHolder.GetBallItemWithID("o84")!),
            ["new-court"] = static game => new NewCourtScreen(game.rgVDDataHolder.itemListInfo[1]),
            ["courts-rules"] = static game => new CourtGameRulesPanel(FirstCourt(game)),
            ["courts-prizes"] = static game => new CourtShoeBoxPrizesPanel(FirstCourt(game)),
            ["tournament-scores"] = static _ => new ScoreCard(new(1, "bot-Gruff", "Gruff", 8, 18, 7)),
            ["clip"] = static _ => new FilmScreen(Film.All[1]),
        };

    /// <summary>Opens the panel with this name. Returns null if there is none.</summary>
    public static VaziRiza? Open(MainGameHandler game, string name) =>
        All.TryGetValue(name, out var make) ? game.OpenPanel(make(game)) : null;

    /// <summary>Returns an action that opens the panel with this name, or null if there is none.</summary>
    static Action? WayTo(MainGameHandler game, string name) => All.ContainsKey(name) ? () => Open(game, name) : null;

    static WagerGateWayInfo FirstCourt(MainGameHandler game) => game.rgVDDataHolder.itemListInfo[0];
}
