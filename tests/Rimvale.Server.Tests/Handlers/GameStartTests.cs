/*
 * Checks what a game learns when it contacts the server: whether its version is accepted, which
 * server it has reached and whether maintenance is on. Each test restarts the server, with changed
 * options or at a new address, and connects a new client afterwards.
 */
using System.Net;

namespace Rimvale.Server.Tests;

public sealed class GameStartTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    /// <summary>
    /// Versions are compared part by part as numbers, so 1.10.0 is newer than 1.2 although it sorts
    /// lower as text. 1.2 is older than 1.2.1, and an empty version is refused.
    /// </summary>
    [Theory]
    [InlineData("1.2", "1.10.0", true)]
    [InlineData("1.2", "1.2.0", true)]
    [InlineData("1.2.1", "1.2", false)]
    [InlineData("2", "1.9.9", false)]
    [InlineData("1.0", "", false)]
    public async Task Games_older_than_the_oldest_allowed_version_are_refused(string oldest, string game, bool mayPlay)
    {
        _server.Restart(options => options with { OldestGame = ServerOptions.ReadVersion(oldest)! });
        using var client = _server.Connect();
        Assert.Equal(mayPlay, (bool)(await client.Start(gameVersion: game))["isGameVersionExists"]!);
    }

    [Fact]
    public async Task A_server_keeps_its_id_at_another_address()
    {
        using var other = new TestServer();
        // Both values are read before the restart, which changes the address.
        var (address, id) = (_server.Address, await GetId(_server));
        _server.Restart();
        Assert.NotEqual(address, _server.Address);
        Assert.Equal(id, await GetId(_server));
        Assert.NotEqual(id, await GetId(other));

        static async Task<string> GetId(TestServer server)
        {
            using var client = server.Connect();
            return (string)(await client.Start())["serverId"]!;
        }
    }

    [Fact]
    public async Task Requests_are_refused_during_maintenance()
    {
        string player;
        using (var before = _server.Connect()) player = await before.AddPlayer();

        _server.Restart(static options => options with { Maintenance = "We are back at noon." });
        using var client = _server.Connect();
        // The start request is still answered during maintenance, so that the game can show the
        // notice; the session query gets a 504.
        Assert.Equal("We are back at noon.", (string)(await client.Start(player))["serverDownAlert"]!);
        Assert.Equal(HttpStatusCode.GatewayTimeout, await client.GetStatus(player, TestClient.SessionQuery));
        Assert.Empty(_server.Log);

        _server.Restart();
        using var after = _server.Connect();
        Assert.Equal("", (string)(await after.Start(player))["serverDownAlert"]!);
        Assert.Equal(HttpStatusCode.OK, await after.GetStatus(player, TestClient.SessionQuery));
    }
}
