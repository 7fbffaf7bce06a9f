using System.Text.Json.Nodes;

namespace Rimvale.Server.Tests;

public sealed class LeaderboardsTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task Rank_the_real_players()
    {
        using var client = _server.Connect();
        var (ann, ben, cleo) = (await client.AddPlayer(), await client.AddPlayer(), await client.AddPlayer());
        await _server.Look(ann, static state => (state.profile.scores.trophies, state.league_points, state.specialStats.leagueId) = (30, 1, "2"));
        await _server.Look(ben, static state => (state.profile.scores.trophies, state.league_points) = (50, 5));
        await _server.Look(cleo, static state => (state.profile.scores.trophies, state.league_points) = (10, 9));

        // Whose account is linked goes by the social id.
        await client.Call($"users/login.json?username={cleo}&facebookId=social-7", cleo);
        cleo = "social-7";

        var all = JsonNode.Parse((string)(await client.Ask(ann, "{getGlobalLeaderboard(page:1,limit:100){leaderboardInfo}}"))["leaderboardInfo"]!)!;
        Assert.Equal([ben, ann, cleo], GetIds(all));
        Assert.Equal(2, (int)all["usersRank"]!);
        var second = JsonNode.Parse((string)(await client.Ask(ann, "{getGlobalLeaderboard(page:2,limit:2){leaderboardInfo}}"))["leaderboardInfo"]!)!;
        Assert.Equal([cleo], GetIds(second));
        Assert.Equal(3, (int)second["users"]![0]!["rank"]!);

        var league = JsonNode.Parse((string)(await client.Ask(ben, "{getLeagueLeaderboard(page:1,limit:100){leagueLbInfo}}"))["leagueLbInfo"]!)!;
        Assert.Equal([cleo, ben], GetIds(league));
        Assert.Equal("9", (string)league["users"]![0]!["coins"]!);

        static IEnumerable<string> GetIds(JsonNode list) => list["users"]!.AsArray().Select(static user => (string)user!["un"]!);
    }
}
