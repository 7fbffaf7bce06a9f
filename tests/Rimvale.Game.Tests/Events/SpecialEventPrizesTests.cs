/*
 * Follows special events from paying the fee through the match to the lanterns and prizes. The
 * constructor leaves a run that is over with one prize unclaimed; tests that need another
 * situation replace events.Run before they open a match or panel. Panels and the events manager
 * read this shared state, and the tests set the server's time, its answers and the player's gems
 * to steer them. Where a match would start, an empty scene is registered, so only the state around
 * the match is tested.
 */
using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

public sealed class SpecialEventPrizesTests : IDisposable
{
    readonly TestGame _game = new();
    readonly RGStreak _event;

    public SpecialEventPrizesTests()
    {
        // The configuration is read anew for each test, so the changed times of an event in one
        // test can't reach another.
        var archive = GameCatalogue.Load(HostOptions.Headless.ContentFolder + "/config").ToArchive();
        _game.Root.InstallConfiguration(RG_VDDataRefiner.RefineArchive(archive.Zip));
        _game.Root.IntializeAllManagers();
        _event = _game.Root.rgVDDataHolder.streakEventsInfo[0];
        _game.Root.events.Run = new() { event_id = _event.code!, prizes = 1, is_over = true };
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void An_event_match_that_was_paid_for_but_never_began_is_free_once()
    {
        _game.Server.Answer = static _ => (200, """{"data":{"it":{"status":200,"validationResult":true,"matchId":"second","cost":10}}}""");
        // Opening an event leads to this scene. An empty one is enough, since the test needs only
        // the entry and not the match.
        _game.Host.Scenes.Add(GameScene.Name, static _ => { });
        _game.Session.HudInfo.cash = 15;
        // The game was closed before it received the answer that the match is paid for.
        _game.Root.events.Run = new() { event_id = _event.code!, match_id = "first" };
        var events = _game.Root.specialEventsManager!;
        // The first entry uses up the paid match: its id stays and the gems remain 15. It has then
        // begun, so the second costs 10, leaves 5 and takes the id from the server's answer.
        foreach (var (fee, match, left) in new[] { (0, "first", 15), (10, "second", 5) })
        {
            Assert.Equal(fee, events.GetFee(_event));
            Assert.True(_game.Ask<bool>(answered => events.OpenSpecialEvent(_event.code!, answered)));
            Assert.Equal((match, left), (_game.Root.events.Run.match_id, _game.Session.HudInfo.cash));
        }
    }

    [Fact]
    public void The_keyboard_focus_begins_at_the_prize_that_can_be_claimed()
    {
        _game.Root.OpenPanel(_game.Root.specialEventsManager!.MakeLeftPrizes()!);
        // The claim is offered only after the lantern has been lit, so an earlier Tab would find
        // another button.
        _game.Host.RunFor(2);
        new SimulatedInput(_game.Host).Strike(Key.Tab);
        _game.Host.RunFor(0.1f);
        Assert.Contains("Claim", _game.Host.Focus.Current!.Object.Texts());
    }

    [Fact]
    public void The_player_must_claim_a_prize_before_leaving_unless_the_server_cannot_be_reached()
    {
        var panel = _game.Root.OpenPanel(_game.Root.specialEventsManager!.MakeLeftPrizes()!);
        // The prize is offered when its lantern is lit, but the player can't leave before that either.
        foreach (var isLit in (bool[])[false, true])
        {
            Assert.Equal((isLit, !isLit), (panel.Object.Texts().Contains("Claim"), panel.Object.Texts().Contains("No lantern lit")));
            panel.Object.Press("Home");
            Assert.False(panel.IsClosing);
            _game.Host.RunFor(2);
        }

        // With an empty address for the ping, the game can't reach the server, so the claim fails
        // with an alert. Only after that does Home close the panel.
        _game.Server.Ping = "";
        panel.Object.Press("Claim");
        _game.RunUntil(() => _game.ShownAlerts.Count > 0);
        _game.Host.RunFor(1);
        _game.Host.Scenes.Persistent.Root.Press("Cancel");
        _game.Host.RunFor(1);
        panel.Object.Press("Home");
        Assert.True(panel.IsClosing);
        // The prize must be claimed before another match.
        Assert.IsType<SpecialEventGameOverScene>(_game.Root.specialEventsManager!.MakeScreen(_event));
    }

    [Fact]
    public void The_results_of_an_event_offer_another_match_only_until_the_event_ends()
    {
        _game.Root.events.Run = new();
        var time = _game.Root.serverTimer;
        // The event has 8 seconds left. The first check comes after 1 second and the second after
        // 9, so the open panel itself must notice the end.
        time.ServerStartTimeInMilliSec = 1000 * (_event.endUTCTimeStamp - 8);
        var panel = _game.Root.OpenPanel(new SpecialEventGameOverScene(_event, "valley", steps: 2));
        _game.Host.RunFor(1);
        Assert.Contains("Again", panel.Object.Texts());
        _game.Host.RunFor(8);
        Assert.DoesNotContain("Again", panel.Object.Texts());
    }

    [Fact]
    public void The_results_of_an_event_ask_no_fee_for_a_match_that_is_already_paid_for()
    {
        // An empty run has no paid match, so the panel first shows the fee.
        _game.Root.events.Run = new();
        _game.Root.serverTimer.ServerStartTimeInMilliSec = 1000 * (_event.endUTCTimeStamp - 100);
        var panel = _game.Root.OpenPanel(new SpecialEventGameOverScene(_event, "valley", steps: 2));
        _game.Host.RunFor(1);
        Assert.Contains($"{_event.cost}", panel.Object.Texts());
        // The response arrives after the player has stopped waiting.
        _game.Root.events.Run = new() { event_id = _event.code!, match_id = "paid" };
        // The panel is already open, so it must look at the run again to drop the fee.
        _game.Host.RunFor(2);
        Assert.DoesNotContain($"{_event.cost}", panel.Object.Texts());
        _game.Host.Scenes.Add(GameScene.Name, static _ => { });
        panel.Object.Press("Again");
        // The match starts for this event without an alert, such as one about missing gems.
        Assert.Equal((_event, 0), (_game.Root.match?.Parameters.streak, _game.ShownAlerts.Count));
    }

    /// <summary>
    /// With -20 the game's clock is 20 seconds past the end and the game itself refuses. With 20
    /// the event still seems to be running, but the server rejects the entry, and the message is a
    /// different one. The gems stay at 100 in both cases.
    /// </summary>
    [Theory]
    [InlineData(-20, "event_over")]
    [InlineData(20, "Alert_Game_State_Mismatched")]
    public void A_player_who_is_too_late_for_an_event_learns_that_it_is_over(int seconds, string alert)
    {
        _game.Root.events.Run = new();
        _game.Session.HudInfo.cash = 100;
        _game.Root.serverTimer.ServerStartTimeInMilliSec = 1000 * (_event.endUTCTimeStamp - seconds);
        _game.Server.Answer = static _ => (200, """{"data":{"it":{"status":200,"validationResult":false}}}""");
        Assert.False(_game.Ask<bool>(answered => _game.Root.specialEventsManager!.OpenSpecialEvent(_event.code!, answered)));
        Assert.Equal((alert, 100), (Assert.Single(_game.ShownAlerts).Description, _game.Session.HudInfo.cash));
    }

    [Fact]
    public void After_the_last_prize_of_an_event_against_others_no_lantern_is_lit()
    {
        // The reward is JSON inside a JSON text, so its quotes are escaped once more.
        _game.Server.Answer = static _ =>
            (200, """
                {"data":{"it":{"status":200,"validationResult":true,
                "rewardDetails":"{\"coins\":70,\"cards\":\"\",\"balls\":\"\",\"boxType\":\"\"}"}}}
                """);
        var duels = _game.Root.rgVDDataHolder.streakEventsInfo.Find(static streak => streak.IsAgainstOthers)!;
        (duels.startUTCTimeStamp, duels.endUTCTimeStamp) = (0, _game.Root.serverTimer.ServerTimeStamp + 1000);
        var profile = _game.Session.UserProfile;
        profile.JoinEvent(duels);
        // All prizes but the last are claimed beforehand, so the claim below completes the event.
        foreach (var prize in duels.mileStones.SkipLast(1)) profile.Claim(prize.milestoneNumber);
        profile.stats.total_events_won = duels.streakLength;
        // One win fewer before than now makes the last lantern light up on this screen.
        var panel = _game.Root.OpenPanel(new EventDuelsScreen(duels, "valley") { WinsBefore = duels.streakLength - 1 });
        _game.Host.RunFor(2);
        Assert.Equal(duels.streakLength, CountLit());
        panel.Object.Press("Claim");
        // The player leaves the event only when the claim has been answered, and the lanterns go
        // out after that.
        _game.RunUntil(() => !_game.Root.specialEventsManager!.HasJoined(duels));
        _game.Host.RunFor(2);
        Assert.Equal(0, CountLit());

        // Lit lanterns are counted by their picture, since they have no text to look for.
        int CountLit() => Screens.Find<Sprite>(panel.Object).Count(sprite => sprite.Picture == _game.Host.Art["events/lantern-lit"]);
    }

    [Fact]
    public void All_lit_lanterns_are_shown_even_if_the_game_was_killed_during_the_match()
    {
        _game.Server.Answer = static _ => (200, """{"data":{"it":{"status":200,"validationResult":true,"matchId":"killed","cost":0}}}""");
        _game.Host.Scenes.Add(GameScene.Name, static _ => { });
        _game.Session.HudInfo.cash = 100;
        _game.Root.events.Run = new();
        Assert.True(_game.Ask<bool>(answered => _game.Root.specialEventsManager!.OpenSpecialEvent(_event.code!, answered)));
        // The match reports five steps but never its end, as if the game had been killed.
        for (var steps = 1; steps <= 5; steps++) _game.Root.match!.Solo!.MovedOn(steps, steps);

        // The run knows nothing of five steps, so the number must come from what was noted on this
        // machine during the match.
        Assert.Contains("5 lanterns lit", ReadTitle());
        // If the match was played on another machine, only the lanterns up to the last prize are known here.
        _game.Root.events.Run = new() { event_id = _event.code!, match_id = "elsewhere", prizes = 1 };
        Assert.Contains("3 lanterns lit", ReadTitle());

        IEnumerable<string> ReadTitle()
        {
            // New managers are created as at a start of the game, so progress held only by the old
            // ones would be lost.
            _game.Root.IntializeAllManagers();
            var panel = _game.Root.OpenPanel(_game.Root.specialEventsManager!.MakeLeftPrizes()!);
            _game.Host.RunFor(4);
            return panel.Object.Texts();
        }
    }
}
