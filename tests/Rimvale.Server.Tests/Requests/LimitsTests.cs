using System.Net;
using Microsoft.AspNetCore.Http;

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

    [Fact]
    public async Task An_existing_account_cannot_be_used_to_add_any_number_of_accounts()
    {
        _server.Restart(static options => options with { NewAccounts = 3 });
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        for (var i = 0; i < 9; i++)
            Assert.Equal(player, (string)(await client.Call("users/login.json?username=", player))["userDet"]!["username"]!);

        // While the account is being deleted, it may still exist when a login arrives, and no longer when the login is handled.
        var logins = Enumerable.Range(0, 80).Select(_ => client.Get("users/login.json?username=", player)).ToList();
        logins.Insert(40, client.Get($"users/delete.json?username={player}", player));
        foreach (var reply in await Task.WhenAll(logins)) reply.Dispose();
        for (var i = 0; i < 3; i++) (await client.Get("users/login.json?username=", player)).Dispose();
        Assert.Equal(2, await _server.Change(static context => context.Players.Public.GetBest(0, 999).Count));
    }

    [Theory]
    [InlineData("2001:db8:1:100::1", "2001:db8:1:1ff::1", false)]
    [InlineData("2001:db8:1:100::1", "2001:db8:1:200::1", true)]
    [InlineData("192.0.2.1", "192.0.2.2", true)]
    public async Task New_accounts_and_password_attempts_from_all_networks_of_one_customer_are_counted_together(
        string one, string other, bool isAllowed)
    {
        using var limits = new Limits(newAccounts: 1);
        await limits.EnterNew(From(one));
        if (isAllowed) await limits.EnterNew(From(other));
        else await Assert.ThrowsAsync<RequestException>(() => limits.EnterNew(From(other)));

        while (limits.TryAcquirePasswordAttempt(From(one), "ann"))
        {
            // Use up all attempts.
        }
        Assert.Equal(isAllowed, limits.TryAcquirePasswordAttempt(From(other), "ann"));

        static HttpContext From(string address) => new DefaultHttpContext { Connection = { RemoteIpAddress = IPAddress.Parse(address) } };
    }
}
