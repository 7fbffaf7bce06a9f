/*
 * Sends push messages from one player to another before and after they become friends, and checks
 * the status of each reply.
 */
using System.Net;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class PushesTests
{
    [Fact]
    public async Task Only_friends_can_send_a_player_push_messages()
    {
        using var server = new TestServer();
        using var client = server.Connect();
        var (ann, ben) = (await client.AddPlayer(), await client.AddPlayer());
        Assert.Equal(HttpStatusCode.Forbidden, await Push("aGk="));
        // The code that lets Ann add Ben is made from Ben's secret, not from her own.
        using (await client.PostForm("users/addFriend.json", ann, ("username", ann), ("friendName", ben),
            ("code", FriendLink.MakeCode(client.Secrets[ben])))) { }
        Assert.Equal(HttpStatusCode.OK, await Push("aGk="));
        // They are friends by now, so this refusal is about the payload, which isn't valid Base64.
        Assert.Equal(HttpStatusCode.BadRequest, await Push("?"));

        async Task<HttpStatusCode> Push(string payload)
        {
            using var reply = await client.PostForm("users/sendPush.json", ann, ("username", ann), ("friendName", ben), ("key1", payload));
            return reply.StatusCode;
        }
    }
}
