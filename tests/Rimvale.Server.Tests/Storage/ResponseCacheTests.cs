using System.Net;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class ResponseCacheTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task A_repeated_request_gets_the_same_response_and_is_not_run_again()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var (first, later) = (Rename("Ann"), Rename("Ben"));
        var team = $"clans/create.json?username={player}&name=Goats&description=Never&imageId=07&joiningPoints=0&type=0";
        await _server.Look(player, static state => state.profile.scores.coins = 2 * TeamRules.Price);
        var nonce = $"{Guid.NewGuid()}1700000000";

        var answer = await Send(client, first);
        Assert.Equal((HttpStatusCode.OK, """{"data":{"updateUserProfile":{"version":1}}}"""), answer);
        await Send(client, later);
        Assert.Equal(answer, await Send(client, first));
        var founded = (await client.Call(team, player, nonce)).ToJsonString();
        Assert.Equal(founded, (await client.Call(team, player, nonce)).ToJsonString());

        // After a restart, the server still has the responses.
        _server.Restart();
        using var again = _server.Connect();
        Assert.Equal(answer, await Send(again, first));
        Assert.Equal(founded, (await again.Call(team, player, nonce)).ToJsonString());
        Assert.Equal(("Ben", TeamRules.Price),
            await _server.Look(player, static state => (state.profile.name, (int)state.profile.scores.coins)));

        // The game of a deleted player can repeat its request, and gets the same response.
        for (var i = 0; i < 2; i++)
            Assert.Equal("success", (string)(await again.Call($"users/delete.json?username={player}", player, nonce))["status"]!);

        SignedQuery Rename(string name) => client.Sign(player, $"{{updateUserProfile(name:\"{name}\"){{version}}}}");
    }

    [Fact]
    public async Task Only_requests_older_than_the_stored_responses_are_refused()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var (first, late) = (Update(), Update());
        var offline = _server.Now;
        await Send(client, first);
        for (var i = 0; i < 200; i++)
        {
            _server.Pass(TimeSpan.FromHours(1));
            await Send(client, Update());
        }

        Assert.Equal(HttpStatusCode.Gone, (await Send(client, first)).Status);
        Assert.Equal(HttpStatusCode.Gone, (await Send(client, late)).Status);
        Assert.Equal(201, await _server.Look(player, static state => state.version));
        // A game whose clock is some days behind can still send updates, and so can a game whose clock is ahead.
        foreach (var days in (int[])[-3, 400])
            Assert.Equal(HttpStatusCode.OK, (await Send(client, Update(_server.Now.AddDays(days)))).Status);
        Assert.InRange(
            await _server.Change(static context =>
                context.Players.File.Read("SELECT count(*) FROM answers", static row => row.GetInt32(0))[0]), 100, 130);

        SignedQuery Update(DateTimeOffset? time = null) =>
            client.Sign(player, "{updateUserProfile(music:true){status}}", time: time ?? _server.Now);
    }

    [Fact]
    public async Task Requests_are_accepted_after_the_servers_clock_was_ahead()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        _server.Pass(TimeSpan.FromDays(400));
        for (var i = 0; i < 150; i++)
        {
            _server.Pass(TimeSpan.FromHours(1));
            await client.Send(client.Sign(player, "{updateUserProfile(music:true){status}}", time: _server.Now));
        }
        _server.Pass(-TimeSpan.FromDays(405));
        Assert.Equal(HttpStatusCode.OK,
            (await Send(client, client.Sign(player, "{updateUserProfile(music:true){status}}", time: _server.Now))).Status);
    }

    [Fact]
    public async Task Stored_responses_cannot_fill_the_disk()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Change(context =>
        {
            for (var i = 0; i < 2000; i++)
                context.Players.File.Execute("INSERT INTO answers (account, time, proof, answer) VALUES ($0, $1, $2, $3)", player,
                    1700000000, $"{i}", new byte[9]);
            return true;
        });

        var (first, last) = (Update("status"), Update("status"));
        await Send(client, first);
        await Send(client, last);
        Assert.Equal(101,
            await _server.Change(static context =>
                context.Players.File.Read("SELECT count(*) FROM answers", static row => row.GetInt32(0))[0]));
        await Send(client, last);
        Assert.Equal(2, await _server.Look(player, static state => state.version));
        Assert.Equal(HttpStatusCode.BadRequest,
            (await Send(client, Update(string.Join(',', Enumerable.Repeat("validationResult", 2000))))).Status);
        Assert.Equal(2, await _server.Look(player, static state => state.version));

        SignedQuery Update(string parts) => client.Sign(player, $"{{updateUserProfile(music:true){{{parts}}}}}", time: _server.Now);
    }

    [Fact]
    public async Task If_the_disk_is_full_players_can_still_read_their_data_and_repeat_their_changes_later()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await client.Ask(player, "{updateUserProfile(name:\"0\"){status}}");
        await _server.Change(context => SetPages(context, 1));

        SignedQuery failed;
        var done = 0;
        do
        {
            failed = client.Sign(player, $"{{updateUserProfile(social_name:\"{new string('A', 1000)}\",name:\"{++done}\"){{version}}}}");
        }
        while ((await Send(client, failed)).Status == HttpStatusCode.OK);

        for (var i = 0; i < 9; i++) Assert.Equal(HttpStatusCode.InsufficientStorage, (await Send(client, failed)).Status);
        Assert.Equal($"{done - 1}", (string)(await client.Ask(player, TestClient.SessionQuery))["getUserProfile"]!["name"]!);
        Assert.True(SpinWait.SpinUntil(() => _server.Log.Count > 0, TimeSpan.FromSeconds(60)));
        Assert.Contains("full", Assert.Single(_server.Log));

        await _server.Change(context => SetPages(context, 1_000_000));
        Assert.Equal((HttpStatusCode.OK, $"{{\"data\":{{\"updateUserProfile\":{{\"version\":{done + 1}}}}}}}"), await Send(client, failed));

        static int SetPages(RequestContext context, int count) =>
            context.Players.File.Read($"PRAGMA max_page_count = {count}", static row => row.GetInt32(0))[0];
    }

    static async Task<(HttpStatusCode Status, string Body)> Send(TestClient client, SignedQuery query)
    {
        using var reply = await client.Send(query);
        return (reply.StatusCode, await reply.Content.ReadAsStringAsync());
    }
}
