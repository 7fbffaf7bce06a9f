using System.Net;

namespace Rimvale.Server.Tests;

public sealed class GameStateApiTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task Refuses_what_was_changed_on_the_way()
    {
        using var client = _server.Connect();
        var query = client.Sign(await client.AddPlayer(), "{updateUserProfile(name:\"Ann\"){status}}");
        var changed = query.Body.ToArray();
        changed[Array.IndexOf(changed, (byte)'A')]++;

        foreach (var forged in (SignedQuery[])[query with { Body = changed }, query with { Nonce = $"{Guid.NewGuid()}1700000000" }])
        {
            using var reply = await client.Send(forged);
            Assert.Equal(HttpStatusCode.Unauthorized, reply.StatusCode);
        }
    }

    [Theory]
    [InlineData("{getNothing{a}}", "getNothing")]
    [InlineData("{getCardsInfo{cards{colour}}}", "colour")]
    [InlineData("{getUserProfile{name{Length}}}", "Length")]
    [InlineData("{getCardsInfo(page:1){cards}}", "page")]
    [InlineData("{upgradeCardLevel(type:1){status}}", "entity_id")]
    [InlineData("{upgradeCardLevel(type:1,entity_id:99999999999){status}}", "entity_id")]
    [InlineData("{upgradeCardLevel(type:true,entity_id:50){status}}", "type")]
    [InlineData("{updateUserProfile(name:7){status}}", "name")]
    [InlineData("{updateUserProfile(music:\"loud\"){status}}", "music")]
    [InlineData("{updateUserProfile(player:\"x\"){status}}", "player")]
    public async Task Names_what_it_does_not_know(string query, string name)
    {
        using var client = _server.Connect();
        using var reply = await client.Send(client.Sign(await client.AddPlayer(), query));

        Assert.Equal(HttpStatusCode.BadRequest, reply.StatusCode);
        Assert.Contains(name, await reply.Content.ReadAsStringAsync());
    }

    [Fact]
    public async Task Keeps_no_long_answer()
    {
        using var client = _server.Connect();
        Assert.Equal(HttpStatusCode.BadRequest, await client.GetStatus(
            await client.AddPlayer(), "{updateUserProfile(name:\"Ann\"){status}getGlobalLeaderboard(page:1,limit:100){leaderboardInfo}}"));
    }

    [Fact]
    public async Task Keeps_nothing_of_a_request_that_fails_in_its_midst()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();

        Assert.Equal(HttpStatusCode.BadRequest, await client.GetStatus(player, "{updateUserProfile(name:\"Ann\"){status colour}}"));
        Assert.NotEqual("Ann", await _server.Look(player, static state => state.profile.name));
    }
}
