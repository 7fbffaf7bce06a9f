using Rimvale.Rules;

namespace Rimvale;

/// <summary>The menu of the sample player, open at one of its pages or with a panel.</summary>
static class HomeScreen
{
    /// <param name="isLost">Whether the player lost the last match. The win streak can still be revived then.</param>
    /// <param name="machine">The device to simulate, or null for this machine.</param>
    public static void Open(Host host, MENU_SCREEN page, string? panel = null, int? wins = null, bool isLost = false,
        RVNativeHelper? machine = null)
    {
        var game = SamplePlayer.Open(host, machine);
        game.gameSessionManager.SpecialStats.main_win_streak_progress = wins
            ?? game.gameSessionManager.SpecialStats.main_win_streak_progress;
        game.gameSessionManager.SpecialStats.main_win_streak_lost = isLost;
        PlayScreens.AddChallenges(game);
        // Rewards that wait for the player would cover every other page.
        if (panel != "owed") game.OwedRewards.Waiting = [];
        // Record that the calendar has opened today, or it would open by itself.
        ArrivalPopups.IsDayChanged(host.Settings, host.Clock.UtcNow);
        MainMenuManager.Register(host);
        host.Scenes.Loaded.Add(_ =>
        {
            host.Find<MainMenuManager>()!.GoToMenuScreen(page);
            if (panel is not null) GamePanels.Open(game, panel);
        });
        host.Scenes.Load(RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU));
    }

    /// <summary>Opens the home page of a new player, between the first lessons.</summary>
    /// <param name="isTaught">Whether the next lesson begins there.</param>
    public static void OpenNew(Host host, bool isTaught)
    {
        Open(host, MENU_SCREEN.HOME);
        var game = MainGameHandler.Find(host)!;
        SamplePlayer.MakeNew(game);
        if (isTaught) game.tutorialManager = game.Object.Add(new TutorialManager(game));
    }

    /// <summary>Opens the question who is playing. The game asks it at its start, and the player can't leave without an answer.</summary>
    public static void OpenGamesAtStart(Host host)
    {
        Open(host, MENU_SCREEN.HOME);
        GameKey[] others = [new("", "Ann", "", Name: "Ann"), new("", "Ben", "", Name: "Ben")];
        host.Scenes.Loaded.Add(_ => MainGameHandler.Find(host)!.OpenPanel(new GamesSheet(others, isAtStart: true)));
    }

    /// <summary>Opens the store, and scrolls to its last shelf.</summary>
    public static void OpenStoreEnd(Host host)
    {
        Open(host, MENU_SCREEN.STORE);
        host.Scenes.Loaded.Add(_ => MainGameHandler.Find(host)!.Run(Scroll()));

        IEnumerator<Wait> Scroll()
        {
            yield return Wait.Until(() => FindTab() is not null);
            yield return Wait.RealSeconds(1);
            FindTab()!.Click();
        }

        Button? FindTab() => host.Find<StoreController>()?.Object.Find($"Stall/Awning/{VDConstants.STORE_GEMS_CATEGORY}")?.Get<Button>();
    }

    /// <summary>Opens the profile of a player without a picture, who can choose a colour instead.</summary>
    public static void OpenProfile(Host host)
    {
        Open(host, MENU_SCREEN.HOME, GamePanels.Profile);
        var game = MainGameHandler.Find(host)!;
        game.runTimeInfoHandler.profilePic = null;
        game.gameSessionManager.UserProfileColorIndex = 8;
        game.runTimeInfoHandler.selectedProfileColor = game.runTimeInfoHandler.profileColors[8];
    }

    /// <summary>Opens the settings as on a phone, which can vibrate and has a platform to sign in to.</summary>
    public static void OpenPhoneSettings(Host host) =>
        Open(host, MENU_SCREEN.HOME, GamePanels.Settings,
            machine: new() { Vibrate = static _ => { }, GameServices = new SampleServices() });

    /// <summary>Opens the panel that tells the player about a change of league, on the morning after the week's end.</summary>
    public static void OpenLeagueChange(Host host, string from, string box)
    {
        Open(host, MENU_SCREEN.HOME);
        var game = MainGameHandler.Find(host)!;
        var group = game.LeaderboardController.Group!;
        game.league.ApplyServerData(group with { ended = new(group.leagueUniqueId, from is "4" ? 7 : 44, group.users.Count) },
            game.LeaderboardController.Own);
        (game.league.Known.previousLeagueID, game.league.currentLeagueId) = (from, "5");
        if (box is not "") game.LeagueRewards.Add(new() { coins = 240, gems = 3, cards = "o308-12,o50-3", boxType = box });
        host.Scenes.Loaded.Add(_ => GamePanels.Open(game, GamePanels.LeagueChange));
    }

    /// <summary>Opens the win streak as after a match.</summary>
    public static void OpenStreak(Host host, bool isLost)
    {
        Open(host, MENU_SCREEN.HOME, wins: 5, isLost: isLost);
        var game = MainGameHandler.Find(host)!;
        game.gameSessionManager.SpecialStats.main_win_streak_revive_count = 1;
        host.Scenes.Loaded.Add(_ => game.OpenPanel(new WinstreakPanelInfo(static () => { })));
    }

    /// <summary>Opens the list of teams for a player who isn't in a team.</summary>
    /// <param name="isFounding">Whether the player creates a new team.</param>
    public static void OpenTeams(Host host, bool isFounding = false)
    {
        Open(host, MENU_SCREEN.TEAMS);
        var game = MainGameHandler.Find(host)!;
        game.teamAPIHandler = new SampleTeams(game);
        if (isFounding) host.Scenes.Loaded.Add(_ => game.Run(PickBadge()));

        IEnumerator<Wait> PickBadge()
        {
            yield return Wait.Until(() => host.Find<JoinRoomPanel>() is not null);
            yield return Wait.RealSeconds(1);
            host.Find<JoinRoomPanel>()!.StartTeam(10);
        }
    }

    public static void OpenRanking(Host host)
    {
        Open(host, MENU_SCREEN.TEAMS);
        var game = MainGameHandler.Find(host)!;
        game.teamAPIHandler = new SampleTeams(game);
        SampleTeam.Join(game);
        foreach (var (friend, status) in ((string, PlayerStatus)[])[("Rusk", PlayerStatus.Online), ("Tuva", PlayerStatus.Playing),
            ("Nils", PlayerStatus.Offline)])
            game.friendsList.UpdateStatus(friend, status);
        host.Scenes.Loaded.Add(_ => game.Run(Turn()));

        IEnumerator<Wait> Turn()
        {
            yield return Wait.Until(() => host.Find<SocialPanel>() is not null);
            host.Find<SocialPanel>()!.Open<RankingPanel>();
        }
    }

    /// <summary>Opens the player's team with its chat.</summary>
    /// <param name="panel">The panel to open above the team.</param>
    /// <param name="hasChat">Whether to show a sample chat. Otherwise, the tab offers to sign in.</param>
    public static void OpenTeam(Host host, string? panel = null, bool hasChat = true)
    {
        Open(host, MENU_SCREEN.TEAMS, panel);
        var game = MainGameHandler.Find(host)!;
        SampleTeam.Join(game);
        if (hasChat) host.Scenes.Loaded.Add(_ => game.Run(Join()));

        IEnumerator<Wait> Join()
        {
            yield return Wait.Until(() => host.Find<ChatRoomPanel>() is { IsBuilt: true });
            host.Find<ChatRoomPanel>()!.Join(SampleTeam.MakeChat(game));
        }
    }

    /// <summary>Opens the notice about two cards and a ball that team members have given to the player.</summary>
    public static void OpenGifts(Host host)
    {
        Open(host, MENU_SCREEN.HOME);
        var game = MainGameHandler.Find(host)!;
        host.Scenes.Loaded.Add(_ => new GivenCards(game).Tell(
            [new("1", 1, "o308", isBall: false, "Otto"), new("2", 1, "o84", isBall: true, "Ida"),
                new("3", 1, "o50", isBall: false, "Otto")]));
    }

    /// <summary>Opens the collection and turns it over to the side with the balls.</summary>
    public static void OpenBalls(Host host)
    {
        Open(host, MENU_SCREEN.COLLECTION);
        host.Scenes.Loaded.Add(_ => MainGameHandler.Find(host)!.Run(TurnOver()));

        IEnumerator<Wait> TurnOver()
        {
            yield return Wait.Until(() => host.Find<CardBallCollectionHandler>() is { IsBuilt: true });
            host.Find<CardBallCollectionHandler>()!.TurnOver();
        }
    }
}
