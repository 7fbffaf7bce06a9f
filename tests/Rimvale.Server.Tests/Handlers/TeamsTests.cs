using System.Globalization;
using System.Net;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class TeamsTests : IDisposable
{
    readonly TestServer _server = new();
    TestClient _client;

    public TeamsTests() => _client = _server.Connect();

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public async Task A_founded_team_is_found_joined_and_left_and_its_lead_goes_on()
    {
        var (ann, ben, cleo) = (await AddRich(), await AddRich(), await AddRich());
        var team = await Found(ann, "Stubborn: Goats", TeamType.Open, trophies: 30);
        Assert.Equal(200, await _server.Look(ann, static player => player.profile.scores.coins));
        Assert.Equal(HttpStatusCode.Forbidden, await Post("create", ann, ("name", "Another"), ("description", "One"), ("imageId", "01"), ("joiningPoints", "0"), ("type", "1")));

        // Who can't join it yet only finds it by its name.
        Assert.Equal(HttpStatusCode.Forbidden, await Join(ben, team));
        Assert.Empty(await Find(ben, ""));
        Assert.Equal([team], await Find(ben, "gOAT"));
        await SetTrophies(ben, 30);
        Assert.Equal([team], await Find(ben, ""));
        Assert.Equal(HttpStatusCode.OK, await Join(ben, team));
        await SetTrophies(cleo, 100);
        Assert.Equal(HttpStatusCode.OK, await Join(cleo, team));
        Assert.Equal(HttpStatusCode.Forbidden, await Join(cleo, team));
        Assert.Equal($"{cleo}:0:100 {ben}:0:30 {ann}:2:0", await GetMembers(team));

        // Its trophies are what its members have now, and it goes on after a restart.
        await SetTrophies(ben, 200);
        Restart();
        var start = await _client.Start(ben);
        Assert.Equal((team, "Stubborn  Goats", "07", "0"), ((string)start["clanId"]!, (string)start["clanName"]!, (string)start["clanImageId"]!, (string)start["role"]!));
        var best = Assert.Single((await _client.Call("clans/globalLB.json?limit=100&page=1", ben))["clans"]!.AsArray())!;
        Assert.Equal(("300", "3", 1), ((string)best["trophiesCnt"]!, (string)best["user_cnt"]!, (int)best["rank"]!));

        // The elder takes the lead, though others were there before.
        Assert.Equal(HttpStatusCode.OK, await SetRole(ann, cleo, TeamRole.Elder));
        Assert.Equal(HttpStatusCode.OK, await Post("leave", ann, ("username", ann), ("clanId", team)));
        Assert.Equal($"{ben}:0:200 {cleo}:2:100", await GetMembers(team));
        Assert.Null((await _client.Start(ann))["clanId"]);
        await _client.Call($"users/delete.json?username={cleo}", cleo);
        Assert.Equal($"{ben}:2:200", await GetMembers(team));
        Assert.Equal(HttpStatusCode.OK, await Post("leave", ben, ("username", ben), ("clanId", team)));
        Assert.Equal("", (string)(await _client.Call($"game-info/latest-version.json?username={ben}", ben))["clanId"]!);
        Assert.Empty(await Find(ben, "goats"));
    }

    [Fact]
    public async Task Only_who_stands_above_somebody_rules_over_them()
    {
        var (leader, elder, other, member, stranger) = (await AddRich(), await AddRich(), await AddRich(), await AddRich(), await AddRich());
        var team = await Found(leader, "Goats", TeamType.Open);
        foreach (var player in new[] { elder, other, member }) Assert.Equal(HttpStatusCode.OK, await Join(player, team));
        foreach (var player in new[] { elder, other }) Assert.Equal(HttpStatusCode.OK, await SetRole(leader, player, TeamRole.Elder));
        await Found(stranger, "Owls", TeamType.Open);

        Assert.Equal(HttpStatusCode.Forbidden, await SetRole(elder, member, TeamRole.Elder));
        Assert.Equal(HttpStatusCode.Forbidden, await SetRole(elder, elder, TeamRole.Leader));
        Assert.Equal(HttpStatusCode.Forbidden, await SetRole(leader, member, TeamRole.Leader));
        Assert.Equal(HttpStatusCode.Forbidden, await SetRole(stranger, member, TeamRole.Elder));
        foreach (var call in new[] { "leave", "block" })
        {
            foreach (var (asker, victim) in new[] { (elder, leader), (elder, other), (member, other), (stranger, member), (member, leader) })
                Assert.Equal(HttpStatusCode.Forbidden, await Post(call, asker, ("username", victim), ("clanId", team)));
        }
        Assert.Equal(4, (await GetMembers(team)).Split(' ').Length);

        Assert.Equal(HttpStatusCode.OK, await SetRole(leader, other, TeamRole.Member));
        Assert.Equal(HttpStatusCode.OK, await Post("leave", elder, ("username", other), ("clanId", team)));
        Assert.Equal(HttpStatusCode.OK, await Join(other, team));
        Assert.Equal(HttpStatusCode.OK, await Post("block", elder, ("username", member), ("clanId", team)));
        Assert.Equal(HttpStatusCode.Forbidden, await Join(member, team));
        Assert.Equal(HttpStatusCode.Forbidden, await Post("invite", leader, ("username", leader), ("invited", member)));
    }

    [Fact]
    public async Task Who_is_invited_comes_into_a_closed_team_until_it_is_full()
    {
        var (ann, ben, cleo) = (await AddRich(), await AddRich(), await AddRich());
        var team = await Found(ann, "Goats", TeamType.Closed, trophies: 1000);
        Assert.Equal(HttpStatusCode.Forbidden, await Join(ben, team, isInvited: true));
        Assert.Equal(HttpStatusCode.Forbidden, await Post("invite", ben, ("username", ben), ("invited", ben)));
        foreach (var player in new[] { ben, cleo }) Assert.Equal(HttpStatusCode.OK, await Post("invite", ann, ("username", ann), ("invited", player)));
        Assert.Equal(HttpStatusCode.OK, await Join(ben, team, isInvited: true));
        Assert.Equal(HttpStatusCode.Forbidden, await Post("invite", ben, ("username", ben), ("invited", cleo)));

        await _server.Change(world =>
        {
            for (var i = 2; i < TeamRules.Capacity; i++)
            {
                var player = new Player { id = $"{i}" };
                world.Players.Add(player);
                world.Gatherings.Find<Team>(team)!.Add(player);
            }
            return true;
        });
        Assert.Equal(HttpStatusCode.Forbidden, await Join(cleo, team, isInvited: true));
        await _client.Call($"users/delete.json?username={ben}", ben);
        Assert.Equal(HttpStatusCode.OK, await Join(cleo, team, isInvited: true));
    }

    void Restart()
    {
        _client.Dispose();
        _server.Restart();
        _client = _server.Connect();
    }

    async Task<string> AddRich()
    {
        var player = await _client.AddPlayer();
        await _server.Look(player, static it => it.profile.scores.coins = 1000);
        return player;
    }

    Task<long> SetTrophies(string player, long trophies) => _server.Look(player, it => it.profile.scores.trophies = trophies);

    async Task<string> Found(string leader, string name, TeamType type, int trophies = 0)
    {
        using var reply = await _client.PostForm(
            "clans/create.json", leader, ("username", leader), ("name", name), ("description", "Never give up"), ("imageId", "07"),
            ("joiningPoints", trophies.ToString(CultureInfo.InvariantCulture)), ("type", $"{(int)type}"));
        return (string)JsonNode.Parse(await reply.Content.ReadAsStringAsync())!["clanId"]!;
    }

    Task<HttpStatusCode> Join(string player, string team, bool isInvited = false) => Post("join", player, ("clanId", team), ("isInvited", isInvited ? "1" : "0"));

    Task<HttpStatusCode> SetRole(string asker, string player, TeamRole role) => Post("updatePrivilege", asker, ("username", player), ("privilege", $"{(int)role}"));

    async Task<HttpStatusCode> Post(string call, string asker, params (string, string)[] values)
    {
        if (!Array.Exists(values, static value => value.Item1 == "username")) values = [("username", asker), .. values];
        using var reply = await _client.PostForm($"clans/{call}.json", asker, values);
        return reply.StatusCode;
    }

    async Task<IEnumerable<string>> Find(string player, string name) =>
        (await _client.Call($"clans/suggestions.json?username={player}&limit=10&page=1&name={name}", player))["clans"]!.AsArray().Select(static team => (string)team!["clanId"]!);

    async Task<string> GetMembers(string team)
    {
        var details = await _client.Call($"clans/leaderboard.json?clanId={team}&limit=10&page=1&usersInfo=1", _client.Secrets.Keys.First());
        return string.Join(' ', details["users"]!.AsArray().Select(static member => $"{member!["un"]}:{member["role"]}:{member["trophies"]}"));
    }
}
