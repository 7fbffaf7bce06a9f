using System.Net;

namespace Rimvale.Server.Tests;

public sealed class LimitsTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task Few_accounts_can_be_added_from_one_network_but_existing_players_can_always_log_in()
    {
        _server.Restart(static options => options with { NewAccounts = 2 });
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await client.AddPlayer();
        Assert.Equal(HttpStatusCode.TooManyRequests, await LogIn(asker: null));
        for (var i = 0; i < 3; i++) Assert.Equal(HttpStatusCode.OK, await LogIn(player));

        async Task<HttpStatusCode> LogIn(string? asker)
        {
            using var reply = await client.Get($"users/login.json?username={asker}&deviceId=d&facebookId=&installAppVersion=1.0", asker);
            return reply.StatusCode;
        }
    }
}
