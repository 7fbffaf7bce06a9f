/*
 * Sends one request about the player ann as four different callers and compares the status codes.
 * Each row lists what the owner, another player and an unknown caller get, where unknown covers
 * both a missing caller and one with a made-up secret. GetStatus picks the route: a request that
 * starts with a brace goes out as a game query about ann, any other as a web address with her real
 * id filled in.
 */
using System.Net;
using static System.Net.HttpStatusCode;

namespace Rimvale.Server.Tests;

public sealed class CallerTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Theory]
    [InlineData("users/delete.json?username=ann", OK, Forbidden, Unauthorized)]
    [InlineData("users/login.json?username=ann", OK, Forbidden, Forbidden)]
    [InlineData("messages/get.json?username=ann", OK, Forbidden, Unauthorized)]
    [InlineData("messages/mark-read.json?username=ann&messageId=1", OK, Forbidden, Unauthorized)]
    [InlineData("users/check.json?username=ann", OK, OK, Unauthorized)]
    [InlineData("users/getTimeStamp.json", OK, OK, OK)]
    [InlineData("{getUserProfile{name}}", OK, Forbidden, Unauthorized)]
    [InlineData("{updateUserProfile(name:\"Eve\"){status}}", OK, Forbidden, Unauthorized)]
    [InlineData("{getGlobalLeaderboard(page:1,limit:100){leaderboardInfo}}", OK, OK, Unauthorized)]
    public async Task Each_request_is_only_allowed_for_the_right_callers(string request, HttpStatusCode owner,
        HttpStatusCode other, HttpStatusCode unknown)
    {
        using var client = _server.Connect();
        var (ann, ben) = (await client.AddPlayer(), await client.AddPlayer());
        // This caller has no account, so they can't make a valid proof.
        client.Secrets["forger"] = "guess";

        // The tuple is evaluated from left to right, so the owner asks last. Otherwise a permitted
        // users/delete.json would come before the checks that still need the account.
        Assert.Equal((unknown, unknown, other, owner),
            (await GetStatus(null), await GetStatus("forger"), await GetStatus(ben), await GetStatus(ann)));

        async Task<HttpStatusCode> GetStatus(string? asker)
        {
            if (request.StartsWith('{')) return await client.GetStatus(ann, request, asker ?? "");
            using var reply = await client.Get(request.Replace("=ann", $"={ann}").Replace("=ben", $"={ben}"), asker);
            return reply.StatusCode;
        }
    }
}
