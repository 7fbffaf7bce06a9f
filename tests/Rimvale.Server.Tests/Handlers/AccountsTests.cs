using System.Net;

namespace Rimvale.Server.Tests;

public sealed class AccountsTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task A_linked_account_is_found_by_both_ids_and_by_nobody_else()
    {
        using var client = _server.Connect();
        var (ann, ben) = (await client.AddPlayer(), await client.AddPlayer());
        Assert.False((bool)(await client.Call("users/check.json?username=social-7", ben))["isLogin"]!);

        var link = await client.Call($"users/login.json?username={ann}&deviceId=d&facebookId=social-7&fbname=Ann&platform=Android", ann);
        Assert.Equal(ann, (string)link["userDet"]!["vdUDID"]!);
        Assert.Equal(ann, (string)(await client.Call("users/check.json?username=social-7", ben))["vdUDID"]!);
        Assert.True((bool)(await client.Start("social-7"))["isLogin"]!);

        using var theft = await client.Get($"users/login.json?username={ben}&facebookId=social-7", ben);
        Assert.Equal(HttpStatusCode.Conflict, theft.StatusCode);
        Assert.Equal(HttpStatusCode.Conflict, await client.GetStatus(ben, "{updateUserProfile(facebook_id:\"social-7\"){status}}"));

        // All lists of players would be as long.
        using var much = await client.Get($"users/login.json?username={ben}&facebookId={new string('7', 1001)}", ben);
        Assert.Equal(HttpStatusCode.BadRequest, much.StatusCode);

        // No social id is no account.
        await client.Call($"users/login.json?username={ben}&facebookId=%20", ben);
        Assert.False((bool)(await client.Call("users/check.json?username=%20", ben))["isLogin"]!);
    }

    [Fact]
    public async Task A_link_is_rewarded_once()
    {
        const string Claim = "{onFBLoginRewardClaim{status,rewardDetails,validationResult,version}}";
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        Assert.Null((await client.Ask(player, Claim))["rewardDetails"]);

        await client.Call($"users/login.json?username={player}&facebookId=social-7", player);
        var reward = (string?)(await client.Ask(player, Claim))["rewardDetails"];

        Assert.Contains("\"coins\":250", reward);
        Assert.Null((await client.Ask(player, Claim))["rewardDetails"]);
        Assert.Equal((750, 6), await _server.Look(player, static state => (state.profile.scores.coins, state.cards[0].cards_count)));
    }

    [Fact]
    public async Task A_deleted_account_is_gone()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();

        await client.Call($"users/delete.json?username={player}", player);

        Assert.False((bool)(await client.Start(player))["isLogin"]!);
        Assert.Equal(HttpStatusCode.NotFound, await client.GetStatus(player, "{getCardsInfo{cards}}"));
        // Who was deleted may begin anew, even if their game still signs as before.
        var login = await client.Call("users/login.json?username=", player, Guid.NewGuid().ToString());
        Assert.NotEqual(player, (string)login["userDet"]!["username"]!);
    }

    [Fact]
    public async Task A_login_that_was_not_answered_gives_the_same_account_when_it_is_sent_again()
    {
        const string Login = "users/login.json?username=&deviceId=d";
        using var client = _server.Connect();
        var nonce = Guid.NewGuid().ToString();
        var lost = await client.Call(Login, nonce: nonce);
        _server.Restart();

        using var later = _server.Connect();
        Assert.Equal(lost.ToJsonString(), (await later.Call(Login, nonce: nonce)).ToJsonString());
        Assert.NotEqual((string)lost["userDet"]!["username"]!, await later.AddPlayer());
    }
}
