using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class SpecialEventsTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task An_event_charges_its_fee_and_gives_each_reached_prize_once()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var match = (string)(await Enter(client, player))["matchId"]!;
        Assert.Equal(10, await _server.Look(player, static state => state.profile.scores.cash));

        // The first prize can't be reached at once.
        Assert.False((bool?)(await Advance(match))["validationResult"]);
        _server.Pass(TimeSpan.FromSeconds(8));
        await Advance(match);
        await Advance("another one");
        // The prize can still be taken after a restart during the match.
        _server.Restart();
        using var later = _server.Connect();
        Assert.NotEqual("", (string?)(await Take(1))["rewardDetails"]);
        Assert.Equal("", (string?)(await Take(1))["rewardDetails"]);
        Assert.False((bool?)(await Take(2))["validationResult"]);

        await Enter(later, player);
        Assert.False((bool?)(await Take(1))["validationResult"]);
        Assert.False((bool?)(await Enter(later, player))["validationResult"]);

        Task<JsonNode> Advance(string id) => client.Ask(player, $"{{updateEventStreak(match_id:\"{id}\"){{status,validationResult}}}}");

        Task<JsonNode> Take(int place) =>
            later.Ask(player,
                $"{{onRewardClaim(slot_id:{place},reward_type:6,entity_id:\"o1\"){{status,validationResult,rewardDetails}}}}");
    }

    /// <param name="seconds">When the request arrives, in seconds after the event's end.</param>
    [Theory]
    [InlineData(RGGameType.SpecialEvent_RegularStreak, 8, true)]
    [InlineData(RGGameType.SpecialEvent_RegularStreak, 12, false)]
    [InlineData(RGGameType.SpecialEvent_PVP_Streak, 0, true)]
    [InlineData(RGGameType.SpecialEvent_PVP_Streak, 1, false)]
    public async Task Players_can_still_enter_if_they_pressed_play_in_the_last_second_and_can_play_a_match(
        RGGameType kind, int seconds, bool isIn)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var end = await _server.Change(static context => context.Game.streakEventsInfo[0].endUTCTimeStamp);
        _server.Pass(DateTimeOffset.FromUnixTimeSeconds(end + seconds) - _server.Now);
        await _server.Change(context => context.Game.streakEventsInfo[0].gameType = kind);
        Assert.Equal(isIn, (bool?)(await Enter(client, player))["validationResult"]);
        Assert.Equal(isIn ? 10 : 20, await _server.Look(player, static state => state.profile.scores.cash));
    }

    [Fact]
    public async Task An_event_against_other_players_can_only_be_joined_again_after_its_last_prize()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Change(static context => context.Game.streakEventsInfo[0].gameType = RGGameType.SpecialEvent_PVP_Streak);
        Assert.False((bool?)(await Begin("m0"))["validationResult"]);
        await Enter(client, player);
        Assert.False((bool?)(await Enter(client, player))["validationResult"]);

        // The event's court needn't be open for the player, and costs nothing. No match can be won at once, and a player who leaves a match
        // has lost it.
        await Begin("m1");
        Assert.False((bool?)(await client.Ask(player, MatchesTests.Result("m1", 1)))["validationResult"]);
        await client.Ask(player, "{onPendingGameResult(match_id:\"m1\"){status}}");
        Assert.Equal((0, 1, 500),
            await _server.Look(player, static state =>
                (state.profile.stats.total_events_won, state.profile.stats.total_event_lost, state.profile.scores.coins)));
        Assert.False((bool?)(await Take(1))["validationResult"]);
        await _server.Look(player, static state => state.profile.stats.total_events_won = 9);
        for (var place = 1; place <= 3; place++) Assert.NotEqual("", (string?)(await Take(place))["rewardDetails"]);
        Assert.Equal((0, false),
            await _server.Look(player, static state => ((int)state.profile.stats.total_events_won, state.profile.PVPEventStarted)));
        Assert.Equal("", (string?)(await Take(3))["rewardDetails"]);

        Task<JsonNode> Begin(string id) => client.Ask(
            player,
            $"{{onGameStart(entity_id:23,entity_group_id:\"oc2\",is_free_entry:false,cards:\" \",game_type:4,is_bot:true,opponent_id:\"\",room_service_id:\"{id}\",reward_cycle_id:1){{status,validationResult,matchId}}}}");

        Task<JsonNode> Take(int place) =>
            client.Ask(player,
                $"{{onRewardClaim(slot_id:{place},reward_type:6,entity_id:\"o1\"){{status,validationResult,rewardDetails}}}}");
    }

    [Fact]
    public async Task Unclaimed_event_prizes_are_kept_and_the_next_run_costs_the_fee_again()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Change(static context => context.Game.streakEventsInfo[0].gameType = RGGameType.SpecialEvent_PVP_Streak);
        await Enter(client, player);
        await _server.Look(player, static state => state.profile.stats.total_events_won = 5);
        // The sixth match is still open when the event ends, and brings the second prize.
        await _server.Look(player, static state => state.match = new("m", "o22", RGGameType.SpecialEvent_PVP_Streak));
        _server.Pass(TimeSpan.FromDays(6));
        // The server has made a new configuration since, because other challenges have begun. So change the event again.
        await _server.Change(static context => context.Game.streakEventsInfo[0].gameType = RGGameType.SpecialEvent_PVP_Streak);
        await _server.ApplyDue();
        Assert.Equal(1, await Owed());
        await client.Ask(player, MatchesTests.Result("m", 1));
        Assert.Equal(2, await Owed());
        await _server.ApplyDue();
        Assert.Equal(2, await Owed());

        var gems = await _server.Look(player, static state => state.profile.scores.cash);
        await _server.Change(context =>
        {
            var streak = context.Game.streakEventsInfo[0];
            return streak.endUTCTimeStamp = (streak.startUTCTimeStamp = _server.Now.ToUnixTimeSeconds()) + 1000;
        });
        await Enter(client, player);
        Assert.Equal((gems - 10, 0),
            await _server.Look(player, static state => (state.profile.scores.cash, (int)state.profile.stats.total_events_won)));

        Task<int> Owed() => _server.Look(player, static state => state.owed.prizes.Count);
    }

    static Task<JsonNode> Enter(TestClient client, string player) =>
        client.Ask(player, "{onChallengeEntry(ball:\"o85\",event_id:\"o1\"){status,validationResult,matchId}}");
}
