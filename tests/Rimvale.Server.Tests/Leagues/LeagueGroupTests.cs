using System.Net;
using System.Text.Json;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class LeagueGroupTests : IDisposable
{
    const string Claim = "{onRewardClaim(slot_id:1,reward_type:11){rewardDetails,validationResult}}";

    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task A_league_week_ends_with_promotions_demotions_and_boxes()
    {
        var client = _server.Connect();
        var (climber, champion) = (await AddPlayer(client), await AddPlayer(client));
        await _server.Look(champion, static state => state.specialStats.leagueId = "9");
        await ReadGroup(client, champion);

        var groups = new HashSet<string>();
        // With 60 points, players stay in the third league.
        foreach (var (points, league, next, boxes, isOffAtTheEnd) in ((long, string, string, int, bool)[])
        [
            (2000, "1", "2", 1, false), (2000, "2", "3", 1, true), (60, "3", "3", 0, false), (1, "3", "2", 0, true),
        ])
        {
            var group = await ReadGroup(client, climber);
            Assert.True(groups.Add((string)group["leagueUniqueId"]!));
            Assert.Equal((50, league), (Users(group).Count, (string)FindRow(group, climber)["lgid"]!));
            var end = DateTimeOffset.FromUnixTimeSeconds((long)group["leagueExpiry"]!);
            Assert.Equal((DayOfWeek.Monday, TimeSpan.Zero), (end.DayOfWeek, end.TimeOfDay));
            await _server.Look(climber, state => state.league_points = points);
            await _server.Look(champion, static state => state.league_points = 2000);

            // The next week must have begun a second before the announced end of this one, because the game's clock may be ahead.
            _server.Pass(end - _server.Now + (isOffAtTheEnd ? TimeSpan.FromDays(2) : TimeSpan.FromSeconds(-1)));
            if (isOffAtTheEnd)
            {
                client.Dispose();
                _server.Restart();
                client = _server.Connect();
            }
            group = await ReadGroup(client, climber);
            Assert.True((long)group["leagueExpiry"]! > _server.Now.AddDays(4).ToUnixTimeSeconds());
            Assert.Equal((next, "0"), ((string)FindRow(group, climber)["lgid"]!, (string)FindRow(group, climber)["coins"]!));
            var week = group["ended"]!.Deserialize<LeagueWeek>()!;
            Assert.Equal((true, points == 2000, 50), (groups.Contains(week.group), week.place == 1, week.players));

            for (var box = 0; box < boxes; box++)
                Assert.True(JsonSerializer.Deserialize<MatchRewards>(
                    (string)(await client.Ask(climber, Claim))["rewardDetails"]!) is { coins: > 0, cards: not "" });
            Assert.Equal("""{"rewardDetails":"","validationResult":true}""", (await client.Ask(climber, Claim)).ToJsonString());
            await _server.ApplyDue();
        }
        Assert.Equal(("9", 4), await _server.Look(champion, static state => (state.specialStats.leagueId, state.league_boxes.Count)));
        client.Dispose();
    }

    [Fact]
    public async Task Absent_players_are_demoted_only_once_and_get_a_group_when_they_return()
    {
        using var client = _server.Connect();
        var player = await AddPlayer(client);
        await _server.Look(player, static state => state.specialStats.leagueId = "5");
        await ReadGroup(client, player);
        for (var week = 0; week < 4; week++)
        {
            _server.Pass(TimeSpan.FromDays(7));
            await _server.ApplyDue();
        }
        Assert.Equal(("4", ""), await _server.Look(player, static state => (state.specialStats.leagueId, state.league_group)));
        Assert.Equal("4", (string)FindRow(await ReadGroup(client, player), player)["lgid"]!);
    }

    [Fact]
    public async Task Players_keep_their_league_after_the_servers_clock_was_ahead()
    {
        using var client = _server.Connect();
        var player = await AddPlayer(client);
        _server.Pass(TimeSpan.FromDays(21));
        await _server.ApplyDue();
        await _server.Look(player, static state => state.specialStats.leagueId = "5");
        await ReadGroup(client, player);
        // With 8 points, the player would move down at the end of the week. But this week only began because the clock was ahead, so it
        // must not count.
        await _server.Look(player, static state => state.league_points = 8);
        _server.Pass(TimeSpan.FromDays(-21));
        await _server.ApplyDue();
        var group = await ReadGroup(client, player);
        Assert.Equal(("5", "8"), ((string)FindRow(group, player)["lgid"]!, (string)FindRow(group, player)["coins"]!));
        Assert.True((long)group["leagueExpiry"]! <= _server.Now.AddDays(7).ToUnixTimeSeconds());
    }

    [Fact]
    public async Task Players_share_a_league_group_until_its_places_are_taken()
    {
        using var client = _server.Connect();
        var players = await Task.WhenAll(Enumerable.Range(0, 21).Select(_ => AddPlayer(client)));
        foreach (var player in players) await ReadGroup(client, player);
        var groups = await Task.WhenAll(players.Select(player => ReadGroup(client, player)));
        Assert.Equal([20, 1], groups.CountBy(static group => (string)group["leagueUniqueId"]!).Select(static group => group.Value));
        Assert.All(groups, static group => Assert.Equal(50, Users(group).DistinctBy(static user => (string)user!["un"]!).Count()));

        // Players who have never played a match take no place.
        Assert.Empty(Users(await ReadGroup(client, await client.AddPlayer())));

        // A bot takes the place of a deleted player.
        await client.Call($"users/delete.json?username={players[0]}", players[0]);
        Assert.Equal((50, 19),
            (Users(await ReadGroup(client, players[1])).Count,
                Users(await ReadGroup(client, players[1])).Count(static user => (string)user!["is_bot"]! == "0")));
    }

    [Fact]
    public async Task Players_cannot_take_the_id_of_a_bot()
    {
        using var client = _server.Connect();
        var player = await AddPlayer(client);
        var other = (string)Users(await ReadGroup(client, player)).First(static user => (string)user!["is_bot"]! == "1")!["un"]!;
        Assert.Equal(HttpStatusCode.Forbidden, await client.GetStatus(player, $"{{updateUserProfile(facebook_id:\"{other}\"){{status}}}}"));
        Assert.Equal(50, Users(await ReadGroup(client, player)).DistinctBy(static user => (string)user!["un"]!).Count());
    }

    [Fact]
    public async Task A_refused_match_does_not_take_the_results_of_a_league_week_away()
    {
        using var client = _server.Connect();
        var (player, champion) = (await AddPlayer(client), await AddPlayer(client));
        await client.Ask(player, MatchesTests.Start("open"));
        var end = DateTimeOffset.FromUnixTimeSeconds((long)(await ReadGroup(client, player))["leagueExpiry"]!);
        await ReadGroup(client, champion);
        await _server.Look(champion, static state => state.league_points = 2000);
        _server.Pass(end - _server.Now);

        // The next match would end the open one, and with it the league week. But its court doesn't exist.
        var next = MatchesTests.Start("next").Replace("entity_id:22", "entity_id:99", StringComparison.Ordinal);
        Assert.False((bool)(await client.Ask(player, next))["validationResult"]!);

        await _server.ApplyDue();
        Assert.Equal(("2", 1), await _server.Look(champion, static state => (state.specialStats.leagueId, state.league_boxes.Count)));
    }

    /// <summary>Adds a player who has played before.</summary>
    async Task<string> AddPlayer(TestClient client)
    {
        var id = await client.AddPlayer();
        await _server.Look(id, static state => state.profile.stats.matches_won = 1);
        return id;
    }

    static async Task<JsonNode> ReadGroup(TestClient client, string id) =>
        JsonNode.Parse((string)(await client.Ask(id, "{getLeagueLeaderboard(page:1,limit:100){leagueLbInfo}}"))["leagueLbInfo"]!)!;

    static JsonArray Users(JsonNode group) => group["users"]!.AsArray();

    static JsonNode FindRow(JsonNode group, string id) => Users(group).Single(user => (string)user!["un"]! == id)!;
}
