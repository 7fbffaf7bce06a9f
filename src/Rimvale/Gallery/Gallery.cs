/*
 * Maps names to what the gallery can open, and starts the one asked for. Open tries effects,
 * clips, the table of screens and the game's panels in turn, and treats whatever is left as a page
 * about the engine. Those pages form a sequence: their scenes are all registered at once, and a
 * PageTurner in the persistent scene moves between them by their position in Pages. Has and
 * IsScreen consult the same sources as Open, so a new kind of entry has to be added to all of
 * them. Open relies on a name that Has accepts.
 */
using Rimvale.Rules;

namespace Rimvale;

/// <summary>
/// Single screens of the game and pages about the engine, to open by name: <c>dotnet run --project src/Rimvale -- --gallery match</c>.
/// Page Up and Page Down turn the pages about the engine.
/// </summary>
static class Gallery
{
    /// <summary>The game's screens, most of them with the data of the <see cref="SamplePlayer"/>. Add every new screen here.</summary>
    static readonly Dictionary<string, Action<Host>> Screens = new()
    {
        ["match"] = MatchScreen.Open,
        ["match-cards"] = static host => CardsScreen.Open(host, isTugOfWar: true),
        ["match-cards-waiting"] = static host => CardsScreen.Open(host, isTugOfWar: false),
        ["live-wait"] = static host => CardsScreen.Open(host, isTugOfWar: true, isPlayerMissing: false),
        ["live-away"] = static host => CardsScreen.Open(host, isTugOfWar: true, isPlayerMissing: true),
        ["duel"] = MatchScreen.OpenDuel,
        ["replay"] = ReplayScreen.Open,
        ["won"] = static host => ResultScreens.Open(host, hasWon: true),
        ["won-full"] = static host => ResultScreens.Open(host, hasWon: true, areSlotsFull: true),
        ["won-away"] = static host => ResultScreens.Open(host, hasWon: true, isServerAway: true),
        ["lost"] = static host => ResultScreens.Open(host, hasWon: false),
        ["live-left"] = static host => ResultScreens.Open(host, hasWon: true, isForfeit: true),
        ["live-lost"] = static host => ResultScreens.Open(host, hasWon: false, isForfeit: true),
        ["rematch"] = static host => ResultScreens.Open(host, hasWon: true, isRematch: true),
        ["won-cup"] = static host => ResultScreens.Open(host, hasWon: true, isCup: true),
        ["lost-cup"] = static host => ResultScreens.Open(host, hasWon: false, isCup: true),
        ["lesson-throw"] = static host => LessonScreens.Open(host, TutorialType.SLINGSHOT),
        ["lesson-opponent"] = static host => LessonScreens.Open(host, TutorialType.FIRST_OPPONENT),
        ["lesson-practice"] = static host => LessonScreens.Open(host, TutorialType.SCORING_TIMER),
        ["lesson-card"] = static host => LessonScreens.Open(host, TutorialType.POWER_CARD),
        ["lesson-menu"] = static host => HomeScreen.OpenNew(host, isTaught: true),
        ["splash"] = static host => Show(host, static scene => SplashLoading.Build(scene.Root).SetProgress(42)),
        ["splash-ended"] = static host => Show(host, static scene =>
        {
            var splash = SplashLoading.Build(scene.Root);
            splash.SetProgress(99);
            splash.ShowReason(RVConstants.Alert_Download_Latest_Version);
        }),
        ["account-who"] = HomeScreen.OpenGamesAtStart,
        ["alerts"] = AlertsScreen.Open,
        ["modes"] = PlayScreens.OpenModes,
        ["challenge-menu"] = PlayScreens.OpenChallenge,
        ["challenge"] = SoloScreens.OpenChallenge,
        ["event"] = PlayScreens.OpenEvent,
        ["event-won"] = static host => PlayScreens.OpenEventEnd(host, isClaimed: false),
        ["event-won-claimed"] = static host => PlayScreens.OpenEventEnd(host, isClaimed: true),
        ["event-duels"] = PlayScreens.OpenDuels,
        ["event-court"] = SoloScreens.OpenEvent,
        ["modes-cup"] = TournamentScreens.OpenPoster,
        ["courts"] = PlayScreens.OpenCourts,
        ["courts-locked"] = PlayScreens.OpenLockedCourt,
        ["courts-new"] = PlayScreens.OpenNewCourt,
        ["courts-dear"] = PlayScreens.OpenDearCourt,
        ["courts-rules"] = PlayScreens.OpenRules,
        ["courts-prizes"] = PlayScreens.OpenPrizes,
        ["loadout"] = PlayScreens.OpenBalls,
        ["friends"] = FriendsScreen.Open,
        ["friends-step"] = static host => FriendsScreen.OpenStep(host, 5),
        ["friends-none"] = static host => FriendsScreen.OpenStep(host, 0),
        ["friends-many"] = static host => FriendsScreen.OpenStep(host, 40),
        ["loadout-friend"] = static host => PlayScreens.OpenFriendsBalls(host, isReady: false),
        ["loadout-friend-ready"] = static host => PlayScreens.OpenFriendsBalls(host, isReady: true),
        ["friend-notice"] = DuelScreens.OpenNotices,
        ["versus-search"] = static host => PlayScreens.OpenVersus(host, isFound: false),
        ["versus"] = static host => PlayScreens.OpenVersus(host, isFound: true),
        ["versus-event"] = static host => PlayScreens.OpenVersus(host, isFound: true, isEvent: true),
        ["tournament"] = static host => TournamentScreens.Open(host),
        ["tournament-prizes"] = static host => TournamentScreens.Open(host, showsPrizes: true),
        ["tournament-scores"] = TournamentScreens.OpenScores,
        ["tournament-through"] = static host =>
            TournamentScreens.Open(host, change: static info => info.index = TournamentTimers.OpeningRound),
        ["tournament-out"] = static host =>
            TournamentScreens.Open(host, change: static info => (info.isQualified, info.index, info.disqualifiedDays) = (false, 0, [0])),
        ["tournament-offline"] = TournamentScreens.OpenOffline,
        ["tournament-over"] = TournamentScreens.OpenEnd,
        ["tournament-look"] = static host => TournamentScreens.OpenToLookOn(host, TournamentTimers.WeekendRound),
        ["tournament-look-over"] = static host => TournamentScreens.OpenToLookOn(host, TournamentTimers.WeekendRound + 1),
        ["tournament-join-1"] = static host => TournamentScreens.OpenJoin(host, 0),
        ["tournament-join-2"] = static host => TournamentScreens.OpenJoin(host, 1),
        ["tournament-join-3"] = static host => TournamentScreens.OpenJoin(host, 2),
        ["tournament-join-4"] = static host => TournamentScreens.OpenJoin(host, 3),
        ["tournament-join"] = static host => TournamentScreens.OpenJoin(host, 4),
        ["tournament-join-night"] = static host => TournamentScreens.OpenJoin(host, 4, hoursLater: 5.4),
        ["tournament-join-late"] = static host => TournamentScreens.OpenJoin(host, 4, hoursLater: 65),
        ["boxes"] = BoxScreens.OpenBoxes,
        ["box-info"] = static host => HomeScreen.Open(host, MENU_SCREEN.HOME, "box"),
        ["box"] = static host => BoxScreens.OpenDetails(host, isCounting: false),
        ["box-counting"] = static host => BoxScreens.OpenDetails(host, isCounting: true),
        ["box-odds"] = static host => BoxScreens.OpenDetails(host, isCounting: false, showsOdds: true),
        ["rewards"] = BoxScreens.OpenRewards,
        ["opening"] = static host => BoxScreens.Open(host, "o280"),
        ["opening-crate"] = static host => BoxScreens.Open(host, "o277"),
        ["opening-bag"] = static host => BoxScreens.Open(host, "o278"),
        ["opening-locker"] = static host => BoxScreens.Open(host, "o279"),
        ["opening-chest"] = static host => BoxScreens.Open(host, "o281"),
        ["home"] = static host => HomeScreen.Open(host, MENU_SCREEN.HOME),
        ["home-new"] = static host => HomeScreen.OpenNew(host, isTaught: false),
        ["league"] = static host => HomeScreen.Open(host, MENU_SCREEN.LEAGUES),
        [GamePanels.LeagueChange] = static host => HomeScreen.OpenLeagueChange(host, from: "4", "o279"),
        ["league-down"] = static host => HomeScreen.OpenLeagueChange(host, from: "6", ""),
        ["team"] = static host => HomeScreen.OpenTeam(host),
        ["team-signed-out"] = static host => HomeScreen.OpenTeam(host, hasChat: false),
        ["team-gifts"] = HomeScreen.OpenGifts,
        ["member"] = static host => HomeScreen.OpenTeam(host, "member"),
        ["join"] = static host => HomeScreen.OpenTeams(host),
        ["create"] = static host => HomeScreen.OpenTeams(host, isFounding: true),
        ["ranking"] = HomeScreen.OpenRanking,
        ["collection"] = static host => HomeScreen.Open(host, MENU_SCREEN.COLLECTION),
        ["balls"] = HomeScreen.OpenBalls,
        ["card"] = static host => HomeScreen.Open(host, MENU_SCREEN.COLLECTION, "card"),
        ["ball"] = static host => HomeScreen.Open(host, MENU_SCREEN.COLLECTION, "ball"),
        ["streak"] = static host => HomeScreen.OpenStreak(host, isLost: false),
        ["streak-lost"] = static host => HomeScreen.OpenStreak(host, isLost: true),
        ["home-streak"] = static host => HomeScreen.Open(host, MENU_SCREEN.HOME, wins: 5),
        ["home-streak-lost"] = static host => HomeScreen.Open(host, MENU_SCREEN.HOME, wins: 5, isLost: true),
        ["store"] = static host => HomeScreen.Open(host, MENU_SCREEN.STORE),
        ["store-end"] = HomeScreen.OpenStoreEnd,
        [GamePanels.Profile] = HomeScreen.OpenProfile,
        ["settings-phone"] = HomeScreen.OpenPhoneSettings,
    };

    /// <summary>
    /// The order of the entries is the order in which the keys turn the pages, and the first entry
    /// is also FirstPage. That is why this is an ordered dictionary: PageTurner reaches the pages
    /// by number, while Open looks them up by name. Writing a key twice would not fail here; the
    /// later entry would silently replace the earlier one.
    /// </summary>
    static readonly OrderedDictionary<string, Action<Scene>> Pages = new()
    {
        ["objects"] = ObjectsPage.Build,
        ["drawing"] = DrawingPage.Build,
        ["text"] = TextPage.Build,
        ["art"] = ArtPage.Build,
        ["cards"] = ArtPage.BuildCards,
        ["input"] = InputPage.Build,
        ["physics"] = PhysicsPage.Build,
        ["interface"] = InterfacePage.Build,
    };

    /// <summary>
    /// Follows the order of Pages, so moving another entry to the top changes the result. At
    /// present it is "objects".
    /// </summary>
    public static string FirstPage => Pages.GetAt(0).Key;

    /// <summary>
    /// Accepts exactly the names that Open can handle. Upper and lower case count as different in
    /// both dictionaries.
    /// </summary>
    public static bool Has(string name) => IsScreen(name) || Pages.ContainsKey(name);

    /// <summary>
    /// True for names that open without page turning. The pages about the engine are left out, so a
    /// caller can tell the two kinds apart. These four sources are the four branches at the start
    /// of Open.
    /// </summary>
    public static bool IsScreen(string name) =>
        FilmPage.Has(name) || EffectScreen.Has(name) || Screens.ContainsKey(name) || GamePanels.All.ContainsKey(name);

    /// <summary>
    /// Each branch returns, so a name is opened by the first source that knows it. A name that none
    /// of them knows is taken for a key of Pages without another check, so the name must have
    /// passed Has before.
    /// </summary>
    public static void Open(Host host, string page)
    {
        if (EffectScreen.Has(page))
        {
            EffectScreen.Open(host, page);
            return;
        }
        if (FilmPage.Has(page))
        {
            FilmPage.Open(host, page);
            return;
        }
        // Comes before the general branch for panels on purpose. A panel that needs a prepared
        // player, such as the profile, has an entry in Screens, and that entry wins over the plain
        // way of opening the panel below.
        if (Screens.TryGetValue(page, out var open))
        {
            open(host);
            return;
        }
        // A panel without an entry in Screens needs no preparation: it opens above the home page,
        // with the name passed on as the panel to show.
        if (GamePanels.All.ContainsKey(page))
        {
            HomeScreen.Open(host, MENU_SCREEN.HOME, page);
            return;
        }
        // Registers the scenes of all pages, not just the one asked for, because PageTurner later
        // loads any of them by name. Registering has to come before the first load.
        foreach (var (name, build) in Pages) host.Scenes.Add(SceneOf(name), build);
        host.Scenes.Load(SceneOf(page));
        // The turner has to outlast the page it replaces, so it sits in the persistent scene and
        // not in a page's own scene. It starts at the position of the page just loaded; a wrong
        // start would make the first turn jump to an unrelated page.
        host.Scenes.Persistent.Root.Add("Gallery").Add(new PageTurner { Page = Pages.IndexOf(page) });
    }

    /// <summary>
    /// Serves screens that are built straight into an empty scene, without the menu or a player.
    /// The scene's name is fixed, so this suits one screen for each run.
    /// </summary>
    static void Show(Host host, Action<Scene> build)
    {
        host.Scenes.Add("Screen", build);
        host.Scenes.Load("Screen");
    }

    /// <summary>
    /// Open registers scenes under this name and PageTurner loads them by it, so both have to go
    /// through this method. The page "text" becomes "Gallery/text".
    /// </summary>
    static string SceneOf(string page) => $"Gallery/{page}";

    /// <summary>
    /// Watches the keys in every frame and swaps the page's scene. It holds nothing but the current
    /// position; names and scenes come from Pages and SceneOf.
    /// </summary>
    sealed class PageTurner : Component
    {
        /// <summary>
        /// The position in Pages, from 0 to one less than the number of pages. The calculation in
        /// OnFrame keeps it in that range as long as it starts there.
        /// </summary>
        public required int Page { get; set; }

        protected override void OnFrame()
        {
            // Gives 1 for the next page, -1 for the one before and 0 for neither. If both keys are
            // pressed in the same frame they cancel out, and no scene is loaded.
            var turn = (Host.Input.WasPressed(Key.PageDown) ? 1 : 0) - (Host.Input.WasPressed(Key.PageUp) ? 1 : 0);
            if (turn == 0) return;
            // Wraps around at both ends. The number of pages is added first because the remainder
            // of a negative number is negative in C#. With 8 pages, going back from 0 gives (0 - 1
            // + 8) % 8 = 7, and going on from 7 gives (7 + 1 + 8) % 8 = 0.
            Page = (Page + turn + Pages.Count) % Pages.Count;
            Host.Scenes.Load(SceneOf(Pages.GetAt(Page).Key));
        }
    }
}
