using Rimvale.Rules;

namespace Rimvale;

/// <summary>The screens between the Play button and the match, for a player who has just reached the harbour.</summary>
static class PlayScreens
{
    const string Scene = "Play";
    const int Trophies = 236;
    const int WonInHarbour = 96;

    public static void OpenModes(Host host) => Open(host, static (_, flow) => flow.OnClickPlay());

    public static void OpenCourts(Host host) => Open(host, static (_, flow) => flow.OnClickOneVsOne());

    /// <summary>Opens the courts when the harbour is new to the player, and its lock springs open.</summary>
    public static void OpenNewCourt(Host host) => Open(host, static (game, flow) =>
    {
        foreach (var court in game.rgVDDataHolder.itemListInfo.Take(2))
            game.Courts.MarkSeen(court.ID);
        flow.OnClickOneVsOne();
    });

    /// <summary>Opens the courts for a player who can pay only for the first one.</summary>
    public static void OpenDearCourt(Host host) => Open(host, static (game, flow) =>
    {
        game.gameSessionManager.HudInfo.coins = 40;
        flow.OnClickOneVsOne();
    });

    public static void OpenLockedCourt(Host host) => Open(host, static (game, flow) =>
    {
        game.runTimeInfoHandler.previousRoom++;
        flow.OnClickOneVsOne();
    });

    public static void OpenRules(Host host) => Open(host, static (game, flow) =>
    {
        flow.OnClickOneVsOne();
        game.OpenPanel(new CourtGameRulesPanel(game.rgVDDataHolder.itemListInfo[2]));
    });

    public static void OpenPrizes(Host host) => Open(host, static (game, flow) =>
    {
        flow.OnClickOneVsOne();
        game.OpenPanel(new CourtShoeBoxPrizesPanel(game.rgVDDataHolder.itemListInfo[2]));
    });

    public static void OpenBalls(Host host) =>
        Open(host, static (game, flow) => flow.CreateCardBallSelectionPanel(game.rgVDDataHolder.itemListInfo[2]));

    /// <summary>Opens the choice of a ball for a match with a friend, who has challenged the player.</summary>
    public static void OpenFriendsBalls(Host host, bool isReady) => Open(host, (game, flow) => flow.Open(new FriendBallChoice(
        new("1", "otto", "Otto", game.rgVDDataHolder.itemListInfo[2], isChallenger: false,
            host.Clock.RealNow + PlayVsFriendsController.SecondsToGetReady)
        {
            Face = host.Art["portraits/otto"], IsFriendReady = isReady,
        })));

    public static void OpenVersus(Host host, bool isFound, bool isEvent = false)
    {
        var game = OpenGame(host);
        game.runTimeInfoHandler.profilePic = host.Art["portraits/mila"];
        var match = new MatchPreparation(game).PrepareDuel(isEvent
            ? RGStreak.MakeCourt(game.rgVDDataHolder.itemListInfo[2])
            : game.rgVDDataHolder.itemListInfo[2]);
        Choose(["magnet", "windy", "freezer", "brick-wall", "skill-shot"]);
        var mila = game.gameSessionManager.GetSelectedCardDatas();
        VsScreenView? view = null;
        host.Scenes.Add(Scene, scene => view = VsScreenView.Build(scene.Root, game, isSearching: false));
        host.Scenes.Load(Scene);
        if (isFound) game.After(1, () => view!.ShowOpponent(
            new("Otto", 284, host.Art["portraits/otto"], "o90", mila, IsMarked: !game.rgVDDataHolder.RGMasterValues.botChanges),
            static () => { }));

        void Choose(string[] names)
        {
            match.Cards.Clear();
            foreach (var name in names)
                match.Cards.Add(game.rgVDDataHolder.cardModelInfo.Find(card =>
                    game.commonCardResourceManager.GetCardImage(card.type)?.Name == $"cards/{name}")!);
        }
    }

    internal static void Open(Host host, Action<MainGameHandler, PlayFlow> begin)
    {
        var game = OpenGame(host);
        AddChallenges(game);
        host.Scenes.Add(Scene, scene =>
        {
            AddValley(scene);
            var play = scene.Root.Screen("Home").MainButton("play", () => PlayFlow.Of(host).OnClickPlay()).Sized(400, 120).At(0, -344);
            play.Listen(PlayFlow.Of(host).Opened, isOpen => play.Object.IsOn = !isOpen);
            begin(game, PlayFlow.Of(host));
        });
        host.Scenes.Load(Scene);
    }

    /// <summary>Adds the background of the main menu.</summary>
    internal static void AddValley(Scene scene)
    {
        scene.Root.Add("Camera").Add(new Camera { Width = GameHost.ScreenWidth });
        scene.Root.Add("Valley").Add(new EveningValley());
    }

    static MainGameHandler OpenGame(Host host)
    {
        var game = SamplePlayer.Open(host);
        var session = game.gameSessionManager;
        session.HudInfo.trophies = Trophies;
        session.selectedBallID = "o89";
        session.Rooms.RemoveRange(3, session.Rooms.Count - 3);
        var harbour = session.Rooms[2];
        (harbour.trophies_won, harbour.trophies_lost) = (WonInHarbour, 0);
        game.runTimeInfoHandler.previousRoom = 3;
        return game;
    }

    /// <summary>Adds two challenges: one that can be played, and one that has ended, but whose points can still be spent.</summary>
    internal static void AddChallenges(MainGameHandler game)
    {
        const long Hour = 3600;
        var now = game.serverTimer.ServerTimeStamp;
        var configuration = game.rgVDDataHolder;
        configuration.RGMasterValues.challengeUnlockRoom ??= configuration.itemListInfo[0].QualifiedCode;
        foreach (var (challenge, hoursLeft) in configuration.challengeMainConfigDetails.Zip(new long[] { -30, 148 }))
        {
            (challenge.starttime, challenge.endtime) = (now - 300 * Hour, now + hoursLeft * Hour + 60);
            var run = ChallengeRuns.RunOf(challenge);
            game.events.Active.Add(run);
            game.gameSessionManager.UserProfile.challenges.Add(
                ChallengeSessionInfo.Begin(challenge, run) with { points = 30, reward_progress = "0" });
        }
        game.gameSessionManager.SpecialStats.challenge_tickets = 2;
        var manager = game.Managers!.rvChallengeDataManager;
        manager.StartChallengeTimers();
        // The player has already been told about these challenges.
        manager.activeChallenges.ForEach(manager.NoteSeen);
    }

    /// <summary>Opens a challenge in which the player has already won some points.</summary>
    public static void OpenChallenge(Host host) =>
        Open(host, static (game, _) => new ChallengeRewardsViewInfo(game.Managers!.rvChallengeDataManager.activeChallenges[^1]).Open(game));

    public static void OpenEvent(Host host) =>
        Open(host, static (game, _) => game.specialEventsManager!.MakeScreen(game.rgVDDataHolder.streakEventsInfo[0]).Open(game));

    /// <summary>Opens the end of an event in which the player lit seven lanterns and won two prizes. The first prize is claimed.</summary>
    /// <param name="isClaimed">Whether the second prize is claimed as well.</param>
    public static void OpenEventEnd(Host host, bool isClaimed) => Open(host, (game, _) =>
    {
        var streak = game.rgVDDataHolder.streakEventsInfo[0];
        game.events.Run = new() { event_id = streak.code!, prizes = 2, taken = isClaimed ? 3 : 1, is_over = true };
        new SpecialEventGameOverScene(streak, game.specialEventsManager!.SceneryOf(streak), 7).Open(game);
    });

    /// <summary>Opens an event of matches against other players, right after the fourth win.</summary>
    public static void OpenDuels(Host host) => Open(host, static (game, _) =>
    {
        var streak = game.rgVDDataHolder.streakEventsInfo.Find(static streak => streak.IsAgainstOthers)!;
        (streak.startUTCTimeStamp, streak.endUTCTimeStamp) =
            (game.serverTimer.ServerTimeStamp, game.serverTimer.ServerTimeStamp + 100 * 3600);
        var profile = game.gameSessionManager.UserProfile;
        profile.JoinEvent(streak);
        profile.Claim(streak.mileStones[0].milestoneNumber);
        profile.stats.total_events_won = 4;
        new EventDuelsScreen(streak, game.specialEventsManager!.SceneryOf(streak)) { WinsBefore = 3 }.Open(game);
    });
}
