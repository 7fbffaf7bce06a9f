/*
 * Follows one group of three players from friend links through social accounts and match results
 * to the deletion of a player. The steps build on each other: each expects the friendships,
 * accounts and owed prizes that the earlier ones left behind, so their order matters. The local
 * Get function reads a player's two friend lists, and most steps are checked through it.
 */
using System.Net;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class FriendsTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task A_friend_link_makes_both_players_friends()
    {
        using var client = _server.Connect();
        var (ann, ben, cleo) = (await client.AddPlayer(), await client.AddPlayer(), await client.AddPlayer());
        // The id alone isn't enough: a link also contains a code.
        Assert.Equal(HttpStatusCode.Forbidden, await Add(ben, ann, "guess"));
        // The code must be that of the friend named in the link; Ben's own code doesn't open
        // Ann's.
        Assert.Equal(HttpStatusCode.Forbidden, await Add(ben, ann, Code(ben)));

        // A distinctive amount, which shows up again as the 90 in the owed prizes.
        await _server.Change(static context => context.Game.RGMasterValues.Fb_friend_JoinCost = 90);
        Assert.Equal(HttpStatusCode.OK, await Add(ben, ann, Code(ann)));
        // Repeating a friendship from the other side, or naming oneself, is answered with OK but
        // adds no friend and no prize.
        Assert.Equal(HttpStatusCode.OK, await Add(ann, ben, Code(ben)));
        Assert.Equal(HttpStatusCode.OK, await Add(ann, ann, Code(ann)));
        Assert.Equal(HttpStatusCode.OK, await Add(cleo, ann, Code(ann)));
        Assert.Equal(("", $"{ben} {cleo}"), await Get(ann, ben, cleo));
        // Both players get coins for each new friend, but only once.
        Assert.Equal(("oc2-o1-90 oc2-o1-90", "oc2-o1-90"), (await GetOwed(ann), await GetOwed(ben)));
        Assert.Equal(("", ann), await Get(ben, ann));

        // Friends who both have a social account are in the first list, and only there.
        var annsId = await client.Link(ann, "Ann");
        // Ann's account alone moves nobody, because Ben has none yet.
        Assert.Equal(("", $"{ben} {cleo}"), await Get(ann, ben, cleo));
        var bensId = await client.Link(ben, "Ben");
        // Once both have accounts, Ben is listed under his account id instead of his player id.
        Assert.Equal((bensId, cleo), await Get(ann, bensId, cleo));
        var token = (string)(await client.AskNetwork("signIn", ben, ("name", "Ben"), ("password", "a password")))["token"]!;
        var friend = Assert.Single((await client.AskNetwork("friends", ben, ("token", token)))["data"]!.AsArray())!;
        Assert.Equal((annsId, "Ann"), ((string)friend["id"]!, (string)friend["first_name"]!));

        // A match counts for the player who reports it, whichever of the friend's ids it names.
        foreach (var (id, result) in new[] { (ben, 1), (bensId, 2), (cleo, 1) })
        {
            await client.Ask(ann, MatchesTests.Start($"m-{id}", kind: RGGameType.FriendVsFriend).Replace("bot-Ida", id));
            _server.Pass(TimeSpan.FromMinutes(1));
            await client.Ask(ann, MatchesTests.Result($"m-{id}", result));
        }
        // Cleo has no account, so the first entry is Ben. His two matches, reported under
        // different ids, add up to 1 won and 1 lost, and Cleo's isn't among them.
        friend = (await client.Call($"clans/userFriends.json?username={ann}", ann))["activefriends"]![0]!;
        Assert.Equal((1, 1), ((int)friend["won"]!, (int)friend["lost"]!));

        await client.Call($"users/delete.json?username={ben}", ben);
        Assert.Equal(("", cleo), await Get(ann, cleo));

        Task<string> GetOwed(string player) =>
            _server.Look(player, static state => string.Join(' ', state.owed.prizes.Select(static prize => prize.reward)));

        string Code(string player) => FriendLink.MakeCode(client.Secrets[player]);

        async Task<HttpStatusCode> Add(string player, string friend, string code)
        {
            using var reply = await client.PostForm("users/addFriend.json", player, ("username", player),
                ("friendName", friend), ("code", code));
            return reply.StatusCode;
        }

        // The server sorts friends by their random ids, so put them into the expected order.
        async Task<(string WithAccount, string Others)> Get(string player, params string[] order)
        {
            var friends = await client.Call($"clans/userFriends.json?username={player}", player);
            return (Join(friends["activefriends"]!), Join(friends["nonFBfriends"]!));

            // An id missing from the expected order gets index -1 and sorts first, so an
            // unexpected friend still fails the comparison.
            string Join(JsonNode list) =>
                string.Join(' ', list.AsArray().Select(static it => (string)it!["username"]!).OrderBy(id => Array.IndexOf(order, id)));
        }
    }
}
