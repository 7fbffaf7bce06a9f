using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class GiftsTests : IDisposable
{
    const int Coins = 50;

    readonly TestServer _server = new();
    readonly TestClient _client;

    public GiftsTests() => _client = _server.Connect();

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public async Task Players_can_send_a_gift_once_a_day_and_accepting_it_within_a_day_sends_one_back()
    {
        var (ann, ben, cleo) = (await _client.AddPlayer(), await _client.AddPlayer(), await _client.AddPlayer());
        await Befriend(ann, ben);
        // Only friends who both have a social account can give each other gifts.
        var annsId = await _client.Link(ann, "Ann");
        Assert.False(await Send(ann, ben));
        var (bensId, cleosId) = (await _client.Link(ben, "Ben"), await _client.Link(cleo, "Cleo"));
        Assert.False(await Send(ann, cleosId));

        var noon = _server.Now.ToUnixTimeSeconds();
        Assert.True(await Send(ann, bensId));
        _server.Pass(TimeSpan.FromHours(1));
        Assert.True(await Send(ann, bensId));
        Assert.Equal((noon, 0), await Look(ann));
        Assert.Equal((0, noon), await Look(ben));

        // Naming a friend twice, or players who gave nothing, brings no further gift. Accepting Ann's gift sends one back to her.
        Assert.Equal(Coins, await Accept(ben, $"{annsId},{annsId},{cleosId},nobody"));
        Assert.Equal(0, await Accept(ben, annsId));
        Assert.Equal((noon + 3600, 0), await Look(ben));
        Assert.Equal(Coins, await Accept(ann, bensId));
        // Ann sent Ben a gift less than a day ago, so accepting his gift doesn't send him another one.
        Assert.Equal((noon, 0), await Look(ann));

        _server.Pass(TimeSpan.FromHours(23));
        Assert.True(await Send(ann, bensId));
        _server.Pass(TimeSpan.FromDays(1));
        Assert.Equal(0, await Accept(ben, annsId));
        Assert.Equal((500 + Coins, 500 + Coins), (await GetCoins(ann), await GetCoins(ben)));
    }

    [Fact]
    public async Task An_account_that_is_linked_to_a_new_game_neither_loses_nor_gains_gifts()
    {
        var (ann, other, ben) = (await _client.AddPlayer(), await _client.AddPlayer(), await _client.AddPlayer());
        await Befriend(ann, ben);
        await Befriend(other, ben);
        var (id, bensId) = (await _client.Link(ann, "Ann"), await _client.Link(ben, "Ben"));
        Assert.True(await Send(ben, id));
        Assert.True(await Send(ann, bensId));

        var token = (string)(await _client.AskNetwork("signIn", other, ("name", "Ann"), ("password", "a password")))["token"]!;
        using (await _client.PostForm("users/login.json", other, ("username", other), ("facebookId", id),
            ("token", token), ("replaced", ann))) { }
        foreach (var player in new[] { other, ben }) await _client.Ask(player, "{takeOwed{rewards}}");
        Assert.Equal((500, 500 + Coins, 500 + Coins), (await GetCoins(ann), await GetCoins(other), await GetCoins(ben)));
        // Ann has already sent Ben a gift today, so he gets no second one from her new game.
        Assert.True(await Send(other, bensId));
        Assert.Equal(0, await Accept(ben, id));
    }

    async Task Befriend(string player, string friend)
    {
        using var reply = await _client.PostForm(
            "users/addFriend.json", player, ("username", player), ("friendName", friend),
            ("code", FriendLink.MakeCode(_client.Secrets[friend])));
        Assert.True(reply.IsSuccessStatusCode);
    }

    async Task<bool> Send(string player, string account) =>
        (await _client.Ask(player, $"{{onRequestFBGift(friendsFBIds:\"{account}\"){{validationResult}}}}")) is var answer
        && (bool)answer["validationResult"]!;

    async Task<int> Accept(string player, string accounts)
    {
        var details =
            (string)(await _client.Ask(player, $"{{onAcceptFBGift(friendsFBIds:\"{accounts}\"){{rewardDetails}}}}"))["rewardDetails"]!;
        return details is "" ? 0 : (int)JsonNode.Parse(details)!["coins"]!;
    }

    /// <summary>
    /// Returns when the player last sent their friend a gift, and when the friend sent the gift that the player hasn't accepted yet. 0
    /// means that there is no such gift.
    /// </summary>
    async Task<(long Sent, long Received)> Look(string player)
    {
        var friend = (await _client.Call($"clans/userFriends.json?username={player}", player))["activefriends"]![0]!;
        return ((long)friend["giftSent"]!, (long)friend["giftReceived"]!);
    }

    Task<long> GetCoins(string player) => _server.Look(player, static state => state.profile.scores.coins);
}
