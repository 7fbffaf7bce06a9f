using System.Net;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class AccountsTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task A_game_is_found_by_the_id_of_its_linked_account_which_other_players_cannot_take()
    {
        using var client = _server.Connect();
        var (ann, ben) = (await client.AddPlayer(), await client.AddPlayer());
        var id = await client.Link(ann, "Ann");
        Assert.Equal(ann, (string)(await client.Call($"users/check.json?username={id}", ben))["vdUDID"]!);
        Assert.True((bool)(await client.Start(id))["isLogin"]!);
        // Ann's own game can send the id again.
        Assert.Equal(HttpStatusCode.OK, await client.GetStatus(ann, $"{{updateUserProfile(facebook_id:\"{id}\"){{status}}}}"));

        // Other players can't link an account just because they know its id, not even if they are signed in to an account of their own.
        Assert.Equal(HttpStatusCode.Forbidden, await client.GetStatus(ben, $"{{updateUserProfile(facebook_id:\"{id}\"){{status}}}}"));
        var other = await client.AskNetwork("signIn", ben, ("name", "Ben"), ("password", "a password"));
        Assert.Equal(HttpStatusCode.Forbidden, await TryToLink((string)other["token"]!));
        // An account can only be linked to one game.
        var same = await client.AskNetwork("signIn", ben, ("name", "Ann"), ("password", "a password"));
        Assert.Equal(HttpStatusCode.Conflict, await TryToLink((string)same["token"]!));

        // A blank social id isn't an account.
        await client.Call($"users/login.json?username={ben}&facebookId=%20", ben);
        Assert.False((bool)(await client.Call("users/check.json?username=%20", ben))["isLogin"]!);

        async Task<HttpStatusCode> TryToLink(string token)
        {
            using var reply = await client.PostForm("users/login.json", ben, ("username", ben), ("facebookId", id), ("token", token));
            return reply.StatusCode;
        }
    }

    [Fact]
    public async Task An_account_that_is_linked_to_a_new_game_keeps_its_friends_and_the_old_game_still_works()
    {
        using var client = _server.Connect();
        var (ann, ben, second) = (await client.AddPlayer(), await client.AddPlayer(), await client.AddPlayer());
        var id = await client.Link(ann, "Ann");
        await client.PostForm("users/addFriend.json", ann, ("username", id), ("friendName", ben),
            ("code", FriendLink.MakeCode(client.Secrets[ben])));
        var signIn = await client.AskNetwork("signIn", second, ("name", "Ann"), ("password", "a password"));
        var token = (string)signIn["token"]!;

        // The secret of the linked game is only sent to players who are signed in to the account. The account can only be linked to a new
        // game if the request names the game that is linked now.
        using (var stranger = await client.PostForm("users/recover.json", second, ("token", id)))
            Assert.Equal(HttpStatusCode.Forbidden, stranger.StatusCode);
        using (var recovered = await client.PostForm("users/recover.json", second, ("token", token)))
            Assert.Contains(client.Secrets[ann], await recovered.Content.ReadAsStringAsync());
        Assert.Equal(HttpStatusCode.Conflict, await Replace(ben));
        Assert.Equal(HttpStatusCode.OK, await Replace(ann));
        Assert.Equal(HttpStatusCode.OK, await Replace(ann));

        Assert.Equal(second, (string)(await client.Call($"users/check.json?username={id}", ben))["vdUDID"]!);
        Assert.Equal([id], await GetFriends(ben));
        Assert.Equal([ben], await GetFriends(second));
        Assert.Empty(await GetFriends(ann));

        // Until its next start, the old game still uses the account's id when it means its own player.
        await client.Ask(id, "{updateUserProfile(name:\"Old\"){status}}", asker: ann);
        Assert.Equal("Old", await _server.Look(ann, static player => player.profile.name));
        Assert.NotEqual("Old", await _server.Look(second, static player => player.profile.name));
        Assert.Equal(HttpStatusCode.Forbidden, await client.GetStatus(id, "{updateUserProfile(name:\"Old\"){status}}", asker: ben));

        async Task<HttpStatusCode> Replace(string replaced)
        {
            using var reply = await client.PostForm(
                "users/login.json", second, ("username", second), ("facebookId", id), ("token", token), ("replaced", replaced));
            return reply.StatusCode;
        }

        async Task<IEnumerable<string>> GetFriends(string player)
        {
            var friends = await client.Call($"clans/userFriends.json?username={player}", player);
            return friends["activefriends"]!.AsArray().Concat(friends["nonFBfriends"]!.AsArray())
                .Select(static friend => (string)friend!["username"]!);
        }
    }

    [Fact]
    public async Task A_game_that_has_an_account_cannot_be_linked_to_another_account()
    {
        using var client = _server.Connect();
        var ann = await client.AddPlayer();
        var account = await client.Link(ann, "Ann");
        // The player mistypes the name, which makes a new account.
        var other = await client.AskNetwork("signIn", ann, ("name", "Anm"), ("password", "a password"));

        var id = (string)other["id"]!;
        using var reply = await client.PostForm(
            "users/login.json", ann, ("username", account), ("facebookId", id), ("token", (string)other["token"]!));

        Assert.Equal(HttpStatusCode.Conflict, reply.StatusCode);
        Assert.Equal(ann, (string)(await client.Call($"users/check.json?username={account}", ann))["vdUDID"]!);
        Assert.False((bool)(await client.Call($"users/check.json?username={id}", ann))["isLogin"]!);
    }

    [Fact]
    public async Task Linking_an_account_is_rewarded_once()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        Assert.Equal("", await Claim());

        await client.Link(player, "Ann");
        Assert.Contains("\"coins\":250", await Claim());
        Assert.Equal("", await Claim());
        Assert.Equal((750, 6), await _server.Look(player, static state => (state.profile.scores.coins, state.cards[0].cards_count)));

        async Task<string> Claim() => (await client.Send(player, new ClaimLoginRewardRequest())).rewardDetails;
    }

    [Fact]
    public async Task A_deleted_account_no_longer_exists()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();

        await client.Call($"users/delete.json?username={player}", player);

        Assert.False((bool)(await client.Start(player))["isLogin"]!);
        Assert.Equal(HttpStatusCode.NotFound, await client.GetStatus(player, "{getCardsInfo{cards}}"));
        // A deleted player can start over, even if their game still signs requests with the old secret.
        var login = await client.Call("users/login.json?username=", player, Guid.NewGuid().ToString());
        Assert.NotEqual(player, (string)login["userDet"]!["username"]!);
    }

    [Fact]
    public async Task Only_the_secrets_of_accounts_that_were_deleted_long_ago_are_removed()
    {
        using var client = _server.Connect();
        var (ann, ben, cleo) = (await client.AddPlayer(), await client.AddPlayer(), await client.AddPlayer());
        await client.Call($"users/delete.json?username={ann}", ann);
        _server.Pass(TimeSpan.FromDays(91));
        await client.Call($"users/delete.json?username={ben}", ben);

        var left = await _server.Change(static context =>
            context.Players.File.Read("SELECT id FROM accounts", static row => row.GetString(0)));
        Assert.Equal(new[] { ben, cleo }.Order(StringComparer.Ordinal), left);
    }

    [Fact]
    public async Task A_login_whose_response_got_lost_can_be_repeated_and_gives_the_same_account()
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
