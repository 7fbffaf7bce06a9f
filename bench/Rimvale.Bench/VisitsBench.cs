using System.Diagnostics;
using System.Globalization;
using Microsoft.Xna.Framework.Graphics;
using Rimvale.Game;

namespace Rimvale.Bench;

/// <summary>A benchmark that visits the game's screens twice, and prints how many frames were too slow for 60 frames per second.</summary>
static class VisitsBench
{
    /// <summary>The time that a frame may take, in milliseconds.</summary>
    const double Rhythm = 16;

    const int FramesEach = 90;

    /// <summary>The match seconds until the player wins. The server rejects wins that come sooner than any player could manage.</summary>
    const float SecondsOfPlay = 7;

    /// <param name="device">The graphics card.</param>
    /// <param name="only">The names of the panels to visit. If it is empty, all screens are visited.</param>
    public static void Run(GraphicsDevice device, string[] only)
    {
        using var whole = new WholeGame(device);
        var (host, input) = (whole.Host, whole.Input);

        Console.WriteLine($"{"step",-30}{"slowest frame",16}{"over 16 ms",14}{"resident",12}");
        Visit("splash and menu", whole.Open, () => host.Find<MainMenuManager>() is not null);
        var game = whole.Game;
        // Give the player all cards, so that the collection is as full as it can be.
        game.gameSessionManager.SessionCardDetails =
            [.. game.rgVDDataHolder.cardModelInfo.Select(static card => new CardsSessionInfo { card_id = card.CardID, cards_count = 3 })];
        Visit("sign in", () => game.fbManager.Login("Mila", "basketball"), () => game.fbManager.IsLoggedIn);
        for (var round = 1; round <= 2; round++)
        {
            Visit($"menu, round {round}", () => game.LoadScene(RVConstants.SCENE.MAINMENU), () => host.Find<MainMenuManager>() is not null);
            // Panels that are opened above a notice would stay open and pile up.
            whole.CloseNotices(whole.Frame);
            if (only is not [])
            {
                foreach (var panel in only) VisitPanel(panel);
                continue;
            }
            foreach (var page in Enum.GetValues<MENU_SCREEN>().Append(MENU_SCREEN.HOME))
            {
                Visit($"{page}", () => host.Find<MainMenuManager>()!.GoToMenuScreen(page));
                if (page == MENU_SCREEN.COLLECTION) Visit("scroll the cards", () => input.Drag(1, new(1800, 460), new(100, 460)));
                if (page == MENU_SCREEN.TEAMS) VisitTeams();
            }
            Visit("Play", () => PlayFlow.Of(host).OnClickPlay());
            Visit("back", () => input.Strike(Key.Back));
            foreach (var panel in GamePanels.All.Keys) VisitPanel(panel);
            BoxRewardsAnimationPanel? box = null;
            Visit("a box falls", () => box = BoxRewardsAnimationPanel.Open(game, new("o279", Contents(game))));
            for (var tap = 0; box.IfAlive() is not null && tap < 12; tap++) Visit($"tap {tap + 1}", () => input.Tap(new(960, 620)));

            new MatchPreparation(game).PrepareDuel(game.rgVDDataHolder.itemListInfo[0]);
            Visit("search", () => game.LoadScene(RVConstants.SCENE.VERSES_SCENE), () => host.Find<VsScreenView>() is not null);
            Visit("match", () => { }, () => host.Find<GameManager>() is { gsm.didBeginGame: true });
            Visit("throw", () => input.Drag(0.3f, Pull(host)), () => host.Find<GameManager>()!.gsm.GetPlayTime() >= SecondsOfPlay);
            Visit("end", () => host.Find<GameManager>()!.Win(), () => host.Find<RVGameOver>() is not null);
        }

        void VisitPanel(string panel)
        {
            Visit(panel, () => GamePanels.Open(game, panel));
            Visit("back", () => input.Strike(Key.Back));
            if (!host.Find<MainMenuManager>()!.IsIdleAtHome) whole.CloseNotices(whole.Frame);
        }

        // Uses more friends and chat messages than most players ever have.
        void VisitTeams()
        {
            var page = host.Find<SocialPanel>()!;
            Visit("friends", page.Open<SocialUIManager>, () => host.Find<PlayerFriendsView>() is not null);
            Visit("200 friends", () => game.FriendRecords.SetFriends(
                [.. Enumerable.Range(0, 200).Select(static number =>
                    new VdFriendInfo($"friend{number}", profileName: $"Friend {number}", trophies: $"{number}"))]));
            Visit("scroll the friends", () => input.Drag(1, new(1800, 460), new(300, 460)));
            Visit("a team", () =>
            {
                (game.runTimeInfoHandler.currentUserClanId, game.runTimeInfoHandler.currentClanName) = ("team", "Team");
                game.teamAPIHandler.OnTeamChanged.Listeners?.Invoke();
                page.Open<ChatRoomPanel>();
            }, () => host.Find<ChatRoomPanel>() is { IsBuilt: true });
            Visit("2,000 chat messages", () => host.Find<ChatRoomPanel>()!.Join(new(game, answered => answered(
                [.. Enumerable.Range(1, 2000).Select(static number => new MessagesDataInfo(
                    $"friend{number % 20}", $"Friend {number % 20}", string.Join(' ', Enumerable.Repeat("Hoop!", 1 + number % 40)),
                    ChatMessageType.GENERAL_CHAT,
                    TeamRole.Member, number, number))]), static (_, _, _) => { })));
            Visit("scroll the chat", () => input.Drag(1, new(800, 300), new(800, 900)));
            game.runTimeInfoHandler.currentUserClanId = "";
            game.teamAPIHandler.OnTeamChanged.Listeners?.Invoke();
        }

        void Visit(string name, Action begin, Func<bool>? isThere = null)
        {
            var times = new List<double>();
            for (var frame = 0; frame < FramesEach || host.Art.IsRasterizing || isThere?.Invoke() == false; frame++)
            {
                var frameStart = Stopwatch.GetTimestamp();
                var start = Worked();
                if (frame == 0) begin();
                host.Frame(1 / 60f);
                whole.Renderer.Draw();
                times.Add(Worked() - start);
                device.Present();
                // Wait as long as the game's window would, so that the server and worker threads get the same time between two frames.
                var left = Rhythm - Stopwatch.GetElapsedTime(frameStart).TotalMilliseconds;
                if (left > 1) Thread.Sleep((int)left);
            }
            Console.WriteLine(
                $"{name,-30}{times.Max(),13:F1} ms{times.Count(static time => time > Rhythm),14}{Environment.WorkingSet >> 20,9} MB");
        }
    }

    /// <summary>
    /// Returns this thread's processor time in milliseconds. Except on Linux, it is the elapsed time, which includes other programs' work.
    /// </summary>
    static double Worked()
    {
        const string Told = "/proc/thread-self/schedstat";
        return OperatingSystem.IsLinux() && File.Exists(Told)
            ? long.Parse(File.ReadAllText(Told).Split(' ')[0], CultureInfo.InvariantCulture) / 1e6
            : Stopwatch.GetElapsedTime(0).TotalMilliseconds;
    }

    /// <summary>Returns the start and the end of a drag that should throw the waiting ball.</summary>
    static System.Numerics.Vector2[] Pull(Host host)
    {
        var match = host.Find<GameManager>()!;
        if (match.worldSimulation.ball is not { } ball) return [new(960, 380), new(1100, 230)];
        var at = ball.Object.WorldPosition / host.Options.UnitsPerPoint;
        var from = new System.Numerics.Vector2(960 + at.X, 540 - at.Y);
        return [from, from + new System.Numerics.Vector2(120, -150)];
    }

    static IReadOnlyList<BoxRewardsInfo> Contents(MainGameHandler game) =>
    [
        new(SG_REWARD_TYPE.COINS, "", 1850), new(SG_REWARD_TYPE.CASH, "", 7), new(SG_REWARD_TYPE.BALL, "o91", 5),
        .. game.rgVDDataHolder.cardModelInfo.Take(5).Select(static card => new BoxRewardsInfo(SG_REWARD_TYPE.CARD, card.CardID, 3)),
    ];
}
