/*
 * Checks the order, ranks and paging of the global leaderboard, which a game can read by a query
 * or from globalLB.json. Scores are set directly in the players' states through Look and then read
 * back through the client, as a game would. xUnit creates the class anew for each test, so no test
 * sees another's players.
 */
using System.Text.Json.Nodes;

namespace Rimvale.Server.Tests;

public sealed class LeaderboardsTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task Players_are_ranked_by_their_trophies()
    {
        using var client = _server.Connect();
        var (ann, ben, cleo) = (await client.AddPlayer(), await client.AddPlayer(), await client.AddPlayer());
        await _server.Look(ann, static state => state.profile.scores.trophies = 30);
        await _server.Look(ben, static state => (state.profile.scores.trophies, state.profile.stats.continuous_games_won) = (50, 4));
        await _server.Look(cleo, static state => state.profile.scores.trophies = 10);
        await _server.Look(ben, static state => state.specialStats.leagueId = "3");

        // Players with a linked account are listed by their social id.
        cleo = await client.Link(cleo, "Cleo");

        // The answer holds the list as a string of JSON, so it is parsed a second time.
        var all = JsonNode.Parse(
            (string)(await client.Ask(ann, "{getGlobalLeaderboard(page:1,limit:100){leaderboardInfo}}"))["leaderboardInfo"]!)!;
        Assert.Equal([ben, ann, cleo], GetIds(all));
        Assert.Equal(2, (int)all["usersRank"]!);
        Assert.Equal(("4", "3"), ((string)all["users"]![0]!["streak_cnt"]!, (string)all["users"]![0]!["level"]!));
        // With two players a page, Ben (50) and Ann (30) fill page 1. Cleo keeps her rank in the
        // whole list, 3, not 1.
        var second =
            JsonNode.Parse((string)(await client.Ask(ann, "{getGlobalLeaderboard(page:2,limit:2){leaderboardInfo}}"))["leaderboardInfo"]!)!;
        Assert.Equal([cleo], GetIds(second));
        Assert.Equal(3, (int)second["users"]![0]!["rank"]!);

        // Comparing the text means that even the order of the properties must match.
        Assert.Equal(all.ToJsonString(),
            (await client.Call($"leagues/globalLB.json?username={ann}&page=1&limit=100", ann))["global"]!.ToJsonString());

        static IEnumerable<string> GetIds(JsonNode list) => list["users"]!.AsArray().Select(static user => (string)user!["un"]!);
    }
}
