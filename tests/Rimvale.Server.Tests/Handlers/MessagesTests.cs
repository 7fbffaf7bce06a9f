/*
 * Checks when an invitation to a team reaches a player's mailbox and when it is refused or
 * removed. AddLeader creates a sender who has a team, Invite sends the mail and returns only the
 * status, and Read fetches the mail that the player's game would show. The tests compare both,
 * because an invitation can be answered with OK without adding mail.
 */
using System.Net;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class MessagesTests : IDisposable
{
    readonly TestServer _server = new();
    readonly TestClient _client;

    public MessagesTests() => _client = _server.Connect();

    public void Dispose()
    {
        // The client is connected to the server, so it goes first.
        _client.Dispose();
        _server.Dispose();
    }

    [Fact]
    public async Task A_team_that_invites_a_player_again_and_again_does_not_disturb_them()
    {
        var (leader, player) = (await AddLeader(), await _client.AddPlayer());
        // Each round ends with the mail marked as read, which empties the mailbox and lets the
        // next invitation arrive as new mail. After three such rounds, the fourth invitation is
        // refused.
        for (var i = 0; i < 3; i++)
        {
            Assert.Equal(HttpStatusCode.OK, await Invite(leader, player));
            var mail = Assert.Single(await Read(player))!;
            // While the first mail is unread, repeated invitations succeed but leave that one mail
            // with its id.
            for (var repeated = 0; repeated < 3; repeated++) Assert.Equal(HttpStatusCode.OK, await Invite(leader, player));
            // The player's game shows each id that it doesn't know as new mail.
            Assert.Equal((string)mail["id"]!, (string)Assert.Single(await Read(player))!["id"]!);
            await _client.Call($"messages/mark-read.json?username={player}&messageId={mail["id"]}", player);
            Assert.Empty(await Read(player));
        }
        Assert.Equal(HttpStatusCode.Forbidden, await Invite(leader, player));
        Assert.Empty(await Read(player));
        // The limit counts for each inviting team, so another leader still gets through. With the
        // first leader's invitation a day later, that makes two mails.
        Assert.Equal(HttpStatusCode.OK, await Invite(await AddLeader(), player));
        _server.Pass(TimeSpan.FromDays(1));
        Assert.Equal(HttpStatusCode.OK, await Invite(leader, player));
        Assert.Equal(2, (await Read(player)).Count);
    }

    [Fact]
    public async Task A_mailbox_only_accepts_what_games_show_and_only_until_it_is_full()
    {
        var (leader, player) = (await AddLeader(), await _client.AddPlayer());
        foreach (var type in (int[])[0, 2, 7]) Assert.Equal(HttpStatusCode.BadRequest, await Invite(leader, player, type));
        await _server.Change(context =>
        {
            // The rows go straight into the database, because the limit on repeated invitations
            // would stop a single leader long before 100.
            for (var i = 0; i < 100; i++)
                context.Players.File.Execute("INSERT INTO mail (player, id, message, message_type) VALUES ($0, $1, $1, 1)", player, $"{i}");
            return true;
        });
        Assert.Equal(HttpStatusCode.Conflict, await Invite(leader, player));
        Assert.Equal(100, (await Read(player)).Count);
    }

    [Fact]
    public async Task The_invitations_of_a_team_are_deleted_with_the_team()
    {
        var (first, second, player) = (await AddLeader(), await AddLeader(), await _client.AddPlayer());
        // Both teams are called Goats, so only the id after the colon shows whose invitation is
        // left.
        foreach (var leader in new[] { first, second }) Assert.Equal(HttpStatusCode.OK, await Invite(leader, player));
        var team = await _server.Look(first, static state => state.team);
        // The leader is the team's only member, so the team ends when they leave.
        await _client.Send(first, new LeaveTeamRequest(first, team));
        var left = await _server.Look(second, static state => state.team);
        Assert.Equal($"Goats:{left}", (string)Assert.Single(await Read(player))!["message"]!);
    }

    /// <summary>Adds a player with a team of their own.</summary>
    async Task<string> AddLeader()
    {
        var player = await _client.AddPlayer();
        // Creating a team costs coins, and this is exactly enough for one.
        await _server.Look(player, static state => state.profile.scores.coins = TeamRules.Price);
        await _client.Send(player, new CreateTeamRequest(player, "Goats", "Never give in", "07", 0, TeamType.Closed));
        return player;
    }

    async Task<HttpStatusCode> Invite(string leader, string player, int type = (int)EMailMessageType.TEAMJOIN)
    {
        // The text sent here isn't what the player reads: the mail that arrives holds the team's
        // name and id.
        using var reply = await _client.Get(
            $"messages/write.json?username={leader}&neighbours={player}&messageType={type}&message=text", leader);
        return reply.StatusCode;
    }

    async Task<JsonArray> Read(string player) =>
        (await _client.Call($"messages/get.json?username={player}", player))["messages"]!.AsArray();
}
