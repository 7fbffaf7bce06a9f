/*
 * Plays matches and opens reward boxes in a simulated game that talks to a running GameServer, and
 * checks that the state of a player survives restarts and lost connections. Run starts a new
 * server and a new game on the same temporary folder, so a later run finds what an earlier one
 * saved. Play and Pass move the clocks of game and server together, because box timers depend on
 * both. Describe turns the session into text, which a test keeps at the end of one run and
 * compares in the next.
 */
using System.Globalization;
using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>Tests of a player's matches and boxes with a real server, over several starts of the game.</summary>
public sealed class RewardBoxesTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;
    readonly SetClock _clock = new();
    /// <summary>
    /// Null before the first Run, and after a test has shut the server down itself.
    /// </summary>
    GameServer? _server;

    public void Dispose()
    {
        // The server goes first because its database lies in the folder that is deleted next.
        _server?.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Game_and_server_agree_after_twenty_matches_with_boxes_opened_in_between()
    {
        // Both outlive the single runs: known carries the state over a restart, and opened
        // collects the kinds of boxes opened in all 20 matches (4 runs of 5).
        var (known, opened) = ("", new HashSet<string>());
        for (var run = 0; run < 4; run++)
        {
            Run(game =>
            {
                if (run > 0) Assert.Equal(known, Describe(game));
                for (var match = 0; match < 5; match++)
                {
                    // Deliver all requests before Play, which moves the clocks on by a minute. Otherwise the server would handle them a
                    // minute late.
                    game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
                    Play(game, _clock, hasWon: match != 3);
                    // The waits grow from 0 to 80 minutes, which makes 200 minutes per run, so
                    // boxes are met both before and after their countdowns end.
                    Pass(game, TimeSpan.FromMinutes(match * 20));
                    // The boxes are gathered in a new list before the first one is used, so
                    // opening a box can't disturb the loop. MatchBox can be null.
                    foreach (var box in (List<BoxesSessionInfo?>)[.. game.Session.RewardBoxes.regular, .. game.Root.rewardBoxes.FreeBoxes,
                        game.Root.rewardBoxes.MatchBox])
                        if (box is not null) Use(game, box, opened);
                }
                game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
                Assert.Empty(game.ShownAlerts);
                known = Describe(game);
            });
        }
        // Fails if the matches no longer lead to one of the four kinds in Use, in which case that
        // path would have gone untested.
        Assert.Equal(["bought", "free", "ready", "without a slot"], opened.Order());
    }

    [Fact]
    public void A_box_is_opened_only_once_if_the_servers_response_gets_lost()
    {
        var (update, copy, known) = ("", Path.Combine(_folder, "copy"), "");
        Run(game =>
        {
            game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
            var (coins, box) = (game.Session.HudInfo.coins, game.Root.rewardBoxes.GetBox(1)!);
            Assert.True(game.Root.rewardBoxes.OpenBox(box, found =>
            {
                Assert.Equal([SG_REWARD_TYPE.COINS, SG_REWARD_TYPE.CASH, SG_REWARD_TYPE.BALL, SG_REWARD_TYPE.CARD],
                    found.Select(static reward => reward.rewardType));
                Assert.Equal(coins + found[0].value, game.Session.HudInfo.coins);
            }));
            // The box is already being opened, so a second request for it must be refused.
            Assert.False(game.Root.rewardBoxes.OpenBox(box, static _ => { }));
            // The first update opens the box. The quests that count boxes come after it.
            update = Directory.GetFiles(Path.Combine(_folder, "game"), "*", SearchOption.AllDirectories).Order()
                .First(static file => file.Contains("Outbox"));
            // The copy has to be made before the outbox is emptied, because the file of an update
            // is gone once it has been delivered.
            File.Copy(update, copy);
            game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
            known = Describe(game);
        });

        // Put the update back, as if the game had been killed before it received the answer.
        File.Copy(copy, update);
        // The server has already handled this update. If it did so again, the rewards would be
        // added twice and the descriptions would differ.
        Run(game => Assert.Equal(known, Describe(game)));
        Assert.False(File.Exists(update));
    }

    [Fact]
    public void Boxes_can_be_opened_and_started_while_the_server_cannot_be_reached()
    {
        var known = "";
        Run(game =>
        {
            Play(game, _clock, hasWon: true);
            // Passing no time still delivers the requests of the match, so the server knows about
            // it before it is shut down.
            Pass(game, TimeSpan.Zero);
            _server!.Dispose();
            // Keeps the next Run from disposing the same server again.
            _server = null;
            var isOpen = false;
            Assert.True(game.Root.rewardBoxes.OpenBox(game.Root.rewardBoxes.GetBox(1)!, _ => isOpen = true));
            game.Root.rewardBoxes.StartBox(game.Root.rewardBoxes.GetBox(2)!);
            // No frames are run since OpenBox, so the rewards must have been handed out without
            // waiting for an answer.
            Assert.True(isOpen);
            Assert.Equal(BOX_STATUS.TIMER_RUNNING, game.Root.rewardBoxes.GetStatus(game.Root.rewardBoxes.GetBox(2)));
            // The countdown can't end before the server knows about it.
            game.Root.serverTimer.ServerStartTimeInMilliSec += 86_400_000;
            // The game's clock is now 24 hours ahead, while the server has not yet heard of the
            // start.
            Assert.Equal(BOX_STATUS.TIMER_RUNNING, game.Root.rewardBoxes.GetStatus(game.Root.rewardBoxes.GetBox(2)));
            known = Describe(game);
        });

        // A new server on the old database now gets the saved updates, and must arrive at the
        // state the game had worked out alone.
        Run(game => Assert.Equal(known, Describe(game)));
    }

    /// <summary>
    /// Starts a box, or opens it if it can be opened. Boxes in slots are opened only after all slots have been full once, and only one of
    /// them is bought.
    /// </summary>
    static void Use(TestGame game, BoxesSessionInfo box, HashSet<string> opened)
    {
        var boxes = game.Root.rewardBoxes;
        var (price, gems) = (boxes.GetPrice(box), game.Session.HudInfo.cash);
        // The order of the cases matters: a free box counts as free whatever its slot or price.
        var kind = boxes.FreeBoxes.Contains(box) ? "free"
            : box.slot_number == BoxesSessionInfo.NoSlot ? "without a slot"
            : price == 0 ? "ready"
            : "bought";
        boxes.StartBox(box);
        // The switch yields true for a box to leave alone. A box without a slot serves as the sign
        // that the slots have been full, so "ready" and "bought" wait for it. With 20 gems, a box
        // for 30 is skipped whatever its kind.
        if (price > gems || kind switch
        {
            "free" => boxes.GetStatus(box) != BOX_STATUS.OPEN,
            "ready" => !opened.Contains("without a slot"),
            "bought" => !opened.Contains("without a slot") || opened.Contains(kind),
            _ => false,
        }) return;

        var isOpen = false;
        Assert.True(boxes.OpenBox(box, found =>
        {
            // Gems found in the box are taken off before comparing. With 100 gems, a price of 30
            // and 5 gems found, 75 are left, and 75 - 5 equals 100 - 30.
            Assert.Equal(gems - price,
                game.Session.HudInfo.cash
                - found.Where(static reward => reward.rewardType == SG_REWARD_TYPE.CASH).Sum(static reward => reward.value));
            isOpen = true;
        }));
        game.RunUntil(() => isOpen);
        opened.Add(kind);
    }

    /// <summary>Plays a match of one minute, and sets the clocks of the game and its server accordingly.</summary>
    /// <param name="match">The match, or null for a regular one on the first court.</param>
    internal static void Play(TestGame game, SetClock clock, bool hasWon, CurrentMatch? match = null)
    {
        var results = new MatchResults(game.Root,
            match ?? new MatchPreparation(game.Root).PrepareDuel(game.Root.rgVDDataHolder.itemListInfo[0]));
        results.Begin(isBotGame: true);
        var timer = game.Root.serverTimer;
        // The game's clock moves on by 60,000 ms between Begin and End, and the server's clock
        // then takes over the time read back from it.
        timer.ServerStartTimeInMilliSec = timer.ServerTimeStampInMilliSec + 60_000;
        clock.Now = DateTimeOffset.FromUnixTimeMilliseconds(timer.ServerTimeStampInMilliSec);
        var shots = new ShotStatistics();
        for (var hit = 0; hit < 10; hit++) shots.ShotResult(zone: 1, made: true, clean: false);
        var end = results.End(hasWon, isForfeit: false, new() { totalGameDuration = 60, playerScore = shots.NumShotsMade }, shots);
        // Comes after End because the quests need the coins and the ball from its result.
        new MatchQuests(game.Root).Report(hasWon, end.Coins, end.Player.Ball);
    }

    /// <summary>
    /// Slots, cards and balls are sorted, so a different order after loading is no difference. The
    /// special boxes are not, so their order counts.
    /// </summary>
    internal static string Describe(TestGame game)
    {
        var session = game.Session;
        return string.Join('\n', [
            $"{session.HudInfo} {session.SpecialStats.cycles.Sum(static cycle => cycle.win_count)}",
            .. session.RewardBoxes.regular.OrderBy(static box => box.slot_number).Select(static box => $"{box}"),
            .. session.RewardBoxes.special.Select(static box => $"{box.slot_number} {box.start_time}"),
            .. session.SessionCardDetails.Select(static card => $"{card}").Order(),
            .. session.SessionBallsDetails.Select(static ball => $"{ball}").Order(),
        ]);
    }

    void Pass(TestGame game, TimeSpan time)
    {
        // Requests must reach the server before its clock jumps, or they would be handled at the
        // later time.
        game.RunUntil(() => game.Root.Outbox.Waiting.Count == 0);
        _clock.Now += time;
        game.Root.serverTimer.ServerStartTimeInMilliSec = _clock.Now.ToUnixTimeMilliseconds();
    }

    /// <summary>Restarts the server, and runs the game with it until the callback returns.</summary>
    void Run(Action<TestGame> play)
    {
        // The old server has to let go of the database before a new one opens the same file.
        _server?.Dispose();
        _server = GameServer.Start(new()
        {
            Data = Path.Combine(_folder, "server", "players.db"), Content = HostOptions.Headless.ContentFolder,
            Clock = _clock, SkipsLessons = true,
        });
        // The game is disposed when the callback returns, but the server keeps running until the
        // next Run or the end of the test.
        using var game = new TestGame(new(_server.Address, _server.GameStateAddress, _server.SigningKey), Path.Combine(_folder, "game"));
        game.Root.InitVDOperations();
        game.RunUntil(() => game.Root.runTimeInfoHandler.launchOperationsCompleted);
        play(game);
    }

    /// <summary>
    /// Time stands still until a test sets it, and the time zone is UTC, so results don't depend on
    /// the machine or on how long a test takes.
    /// </summary>
    internal sealed class SetClock : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2027, 1, 1, 12, 0, 0, TimeSpan.Zero);

        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

        public override DateTimeOffset GetUtcNow() => Now;
    }
}
