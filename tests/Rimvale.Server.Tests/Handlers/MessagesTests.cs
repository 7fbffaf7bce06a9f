using System.Net;

namespace Rimvale.Server.Tests;

public sealed class MessagesTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task A_message_arrives_unchanged_and_stays_until_it_is_read()
    {
        const string Text = "Rim & Räuber: \"日本\" 100%:42";
        using var client = _server.Connect();
        var (ann, ben) = (await client.AddPlayer(), await client.AddPlayer());

        await client.Call($"messages/write.json?username={ann}&neighbours={ben}&messageType=0&message={Uri.EscapeDataString(Text)}", ann);

        var mail = Assert.Single((await client.Call($"messages/get.json?username={ben}", ben))["messages"]!.AsArray())!;
        Assert.Equal((Text, 0), ((string)mail["message"]!, (int)mail["message_type"]!));
        await client.Call($"messages/mark-read.json?username={ben}&messageId={mail["id"]}", ben);
        Assert.Equal("""{"status":"success","messages":[]}""",
            (await client.Call($"messages/get.json?username={ben}", ben)).ToJsonString());
    }

    [Fact]
    public async Task A_full_mailbox_refuses_further_messages()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var write = $"messages/write.json?username={player}&neighbours={player}&messageType=0&message=text";
        for (var i = 0; i < 100; i++) await client.Call(write, player);

        using var reply = await client.Get(write, player);
        Assert.Equal(HttpStatusCode.Conflict, reply.StatusCode);
        Assert.Equal(100, (await client.Call($"messages/get.json?username={player}", player))["messages"]!.AsArray().Count);
    }
}
