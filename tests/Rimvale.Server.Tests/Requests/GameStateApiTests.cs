/*
 * Checks how the server refuses game queries that were altered, are malformed or ask for too much.
 * Each test adds its own player and sends a query in that player's name, so the refusal comes from
 * the query and not from a missing account. Altered queries must give Unauthorized, while faulty
 * ones from a genuine player must give BadRequest.
 */
using System.Net;

namespace Rimvale.Server.Tests;

public sealed class GameStateApiTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task A_request_that_was_changed_on_the_way_is_refused()
    {
        using var client = _server.Connect();
        var query = client.Sign(await client.AddPlayer(), "{updateUserProfile(name:\"Ann\"){status}}");
        // ToArray makes a copy, so the signed query keeps its own bytes. Raising the first A to a
        // B changes one byte and leaves the length alone; without an A, the index would be -1 and
        // the test would throw.
        var changed = query.Body.ToArray();
        changed[Array.IndexOf(changed, (byte)'A')]++;

        // Each forgery changes one part and keeps the rest of the signed query, so the old proof
        // has to fail for the body and for the nonce separately.
        foreach (var forged in (SignedQuery[])[query with { Body = changed }, query with { Nonce = $"{Guid.NewGuid()}1700000000" }])
        {
            using var reply = await client.Send(forged);
            Assert.Equal(HttpStatusCode.Unauthorized, reply.StatusCode);
        }
    }

    /// <summary>
    /// The second value is the name that the reply must contain, such as entity_id both when it is
    /// missing and when 99999999999 exceeds a 32-bit integer.
    /// </summary>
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
    public async Task Errors_name_what_is_wrong_in_the_query(string query, string name)
    {
        using var client = _server.Connect();
        using var reply = await client.Send(client.Sign(await client.AddPlayer(), query));

        Assert.Equal(HttpStatusCode.BadRequest, reply.StatusCode);
        Assert.Contains(name, await reply.Content.ReadAsStringAsync());
    }

    [Fact]
    public async Task An_update_cannot_be_combined_with_another_query()
    {
        using var client = _server.Connect();
        Assert.Equal(HttpStatusCode.BadRequest, await client.GetStatus(
            await client.AddPlayer(), "{updateUserProfile(name:\"Ann\"){status}getGlobalLeaderboard(page:1,limit:100){leaderboardInfo}}"));
    }

    [Fact]
    public async Task A_request_that_fails_halfway_changes_nothing()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();

        // The name and status are valid and only colour is unknown, so the state is read directly
        // afterwards to prove that the new name wasn't kept.
        Assert.Equal(HttpStatusCode.BadRequest, await client.GetStatus(player, "{updateUserProfile(name:\"Ann\"){status colour}}"));
        Assert.NotEqual("Ann", await _server.Look(player, static state => state.profile.name));
    }
}
