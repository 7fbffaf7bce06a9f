using System.Text.Json;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class ChallengesTests : IDisposable
{
    /// <summary>The id of the challenge Over the Wall, which runs for three weeks out of four.</summary>
    const int Wall = 1;

    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task A_challenge_survives_restarts_and_its_points_can_be_spent_until_two_days_after_its_end()
    {
        using var client = _server.Connect();
        var player = await AddPlayer(client);
        var before = (await GetRuns(client, player)).Single(static run => run.challenge_id == Wall);
        // The challenge runs again after a pause.
        _server.Pass(TimeSpan.FromDays(10));
        await _server.ApplyDue();
        var run = (await GetRuns(client, player)).Single(static run => run.challenge_id == Wall);
        Assert.Equal(TimeSpan.FromDays(28), TimeSpan.FromSeconds(run.start_time - before.start_time));
        var (end, points) = (DateTimeOffset.FromUnixTimeSeconds(run.end_time), 0);
        for (var day = 0; _server.Now < end; day++)
        {
            // On some days the server restarts, and once its clock is wrong for a moment.
            if (day % 9 is 4 or 5) _server.Restart();
            else if (day == 20)
            {
                _server.Pass(TimeSpan.FromDays(-3));
                await _server.ApplyDue();
                _server.Pass(TimeSpan.FromDays(3));
            }
            else
            {
                await _server.ApplyDue();
                using var today = _server.Connect();
                Assert.Contains(run, await GetRuns(today, player));
                Assert.Equal(points,
                    await _server.Look(player, static state => state.profile.challenges.Sum(static record => record.points)));
                if (day < 2)
                {
                    await Enter(today, player, run);
                    _server.Pass(TimeSpan.FromSeconds(10));
                    points += 10;
                    Assert.Equal(points, (int?)(await End(today, player, run, 10))["points"]);
                }
            }
            _server.Pass(TimeSpan.FromDays(1));
        }
        using var last = _server.Connect();
        await _server.ApplyDue();
        Assert.DoesNotContain(run, await GetRuns(last, player));
        Assert.False((bool?)(await Enter(last, player, run))["validationResult"]);
        // The run is over, but the game can't delete it while there are points to spend.
        await last.Ask(player, $"{{deleteChallenge(unique_id:\"{run.unique_id}\"){{status}}}}");
        Assert.NotEqual("", (string?)(await Claim(last, player, run, 0))["rewardDetails"]);

        _server.Pass(end.AddDays(2) - _server.Now);
        await _server.ApplyDue();
        Assert.Empty(await _server.Look(player, static state => state.profile.challenges));
    }

    [Fact]
    public async Task Each_challenge_match_costs_a_ticket_or_a_video_and_counts_once()
    {
        using var client = _server.Connect();
        var player = await AddPlayer(client);
        var run = (await GetRuns(client, player))[0];
        await _server.Look(player, static state => (state.specialStats.challenge_tickets, state.specialStats.has_unused_video) = (1, true));

        // A match that is paid with a video costs neither a free ticket nor one that the player owns.
        await Enter(client, player, run, isPaidByVideo: true);
        await Play(0);
        foreach (var (free, owned) in new[] { (2, 1), (1, 1), (0, 1), (0, 0) })
        {
            Assert.Equal((free, owned, false), await _server.Look(player, static state =>
                (state.profile.challenges[0].free_tickets, state.specialStats.challenge_tickets, state.specialStats.has_unused_video)));
            var entry = await Enter(client, player, run);
            Assert.Equal((free, owned) == (0, 0), (bool?)entry["validationResult"] is false);
            // The game was closed before it got the answer, and enters the same match again.
            if ((free, owned) != (0, 0)) await Enter(client, player, run);
            await Play(0);
        }
        Assert.False((bool?)(await Enter(client, player, run, isPaidByVideo: true))["validationResult"]);
        await _server.Look(player, static state => state.specialStats.challenge_tickets = 1);
        await Enter(client, player, run);

        Assert.False((bool?)(await End(client, player, run, 100_000))["validationResult"]);
        // No time has passed yet in which the player could have made 30 points.
        Assert.False((bool?)(await End(client, player, run, 30))["validationResult"]);
        _server.Pass(TimeSpan.FromSeconds(20));
        for (var i = 0; i < 2; i++) Assert.Equal(30, (int?)(await End(client, player, run, 30))["points"]);

        async Task Play(int points)
        {
            _server.Pass(TimeSpan.FromSeconds(20));
            await End(client, player, run, points);
        }
    }

    [Fact]
    public async Task A_match_that_ends_after_its_challenge_still_counts()
    {
        using var client = _server.Connect();
        var player = await AddPlayer(client);
        var run = (await GetRuns(client, player)).Single(static run => run.challenge_id == Wall);
        // The player pressed Play in the last second.
        _server.Pass(DateTimeOffset.FromUnixTimeSeconds(run.end_time + 5) - _server.Now);
        await _server.ApplyDue();
        await Enter(client, player, run);
        _server.Pass(TimeSpan.FromSeconds(10));
        await _server.ApplyDue();
        // The game sees that the challenge is over with no points to spend, and asks the server to delete it.
        await client.Ask(player, $"{{deleteChallenge(unique_id:\"{run.unique_id}\"){{status}}}}");
        Assert.Equal(20, (int?)(await End(client, player, run, 20))["points"]);
        Assert.NotEqual("", (string?)(await Claim(client, player, run, 0))["rewardDetails"]);
    }

    [Fact]
    public async Task A_challenge_prize_costs_its_points_and_can_be_claimed_once()
    {
        using var client = _server.Connect();
        var player = await AddPlayer(client);
        var run = (await GetRuns(client, player))[0];
        await Enter(client, player, run);
        _server.Pass(TimeSpan.FromSeconds(10));
        await End(client, player, run, 20);

        Assert.False((bool?)(await Claim(client, player, run, 2))["validationResult"]);
        Assert.NotEqual("", (string?)(await Claim(client, player, run, 1))["rewardDetails"]);
        Assert.Equal("", (string?)(await Claim(client, player, run, 1))["rewardDetails"]);
        Assert.False((bool?)(await Claim(client, player, run, 0))["validationResult"]);
        Assert.Equal((4, "1"),
            await _server.Look(player, static state => (state.profile.challenges[0].points, state.profile.challenges[0].reward_progress)));
    }

    [Fact]
    public async Task Unspent_challenge_points_are_exchanged_for_the_best_prize_that_they_pay_for()
    {
        using var client = _server.Connect();
        var player = await AddPlayer(client);
        var run = (await GetRuns(client, player)).Single(static run => run.challenge_id == Wall);
        await Enter(client, player, run);
        _server.Pass(TimeSpan.FromSeconds(10));
        await End(client, player, run, 20);

        _server.Pass(DateTimeOffset.FromUnixTimeSeconds(run.end_time) + TimeSpan.FromDays(5) - _server.Now);
        await _server.ApplyDue();
        using var later = _server.Connect();
        // A claim that comes too late isn't refused, but gives nothing.
        Assert.Equal("", (string?)(await Claim(later, player, run, 1))["rewardDetails"]);
        var prize = Assert.Single(await _server.Look(player, static state => state.owed.prizes), static prize =>
            prize.reason == OwedFor.Challenge);
        Assert.Equal((16, "1", "oc23-o278-1"), (prize.number, prize.code, prize.reward));
        Assert.Contains("o278", (string?)(await later.Ask(player, "{takeOwed{status,validationResult,rewards}}"))["rewards"]);
    }

    async Task<string> AddPlayer(TestClient client)
    {
        var player = await client.AddPlayer();
        await _server.Look(player, static state =>
            state.rooms = [new() { room_id = "o22" }, new() { room_id = "o23" }, new() { room_id = "o24" }]);
        return player;
    }

    static async Task<List<ActiveEventInfo>> GetRuns(TestClient client, string player) =>
        (await client.Ask(player, $"{{{SessionPartAttribute.GetQuestion(typeof(EventsInfo))}}}")).Deserialize<EventsInfo>()!.events;

    static Task<JsonNode> Enter(TestClient client, string player, ActiveEventInfo run, bool isPaidByVideo = false) => client.Ask(
        player,
        $"{{onChallengeEntry(ball:\"85\",unique_id:\"{run.unique_id}\",challenge_id:{run.challenge_id},is_free_entry:{(isPaidByVideo ? "true" : "false")}){{status,validationResult,matchId}}}}");

    static Task<JsonNode> End(TestClient client, string player, ActiveEventInfo run, int points) =>
        client.Ask(player, $"{{onChallengeEnd(unique_id:\"{run.unique_id}\",points:{points}){{status,validationResult,points}}}}");

    static Task<JsonNode> Claim(TestClient client, string player, ActiveEventInfo run, int place) => client.Ask(
        player,
        $"{{unlockChallenegReward(challenge_id:{run.challenge_id},unique_id:\"{run.unique_id}\",reward_index:\"{place}\"){{status,validationResult,rewardDetails}}}}");
}
