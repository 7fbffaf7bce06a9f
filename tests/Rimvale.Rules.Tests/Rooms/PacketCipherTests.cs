namespace Rimvale.Rules.Tests.Rooms;

public sealed class PacketCipherTests
{
    readonly PacketCipher _game = new("secret", [1], isServer: false);
    readonly PacketCipher _server = new("secret", [1], isServer: true);

    [Fact]
    public void A_message_that_was_sent_in_fragments_is_joined_again()
    {
        Assert.Equal([], Send(RoomMessageType.Fragment, 1, 2)!);
        Assert.Equal([9], Send(RoomMessageType.BallState, 9)!);
        Assert.Equal([1, 2, 3], Send(RoomMessageType.Message, 3)!);
        Assert.Equal([4], Send(RoomMessageType.Message, 4)!);
    }

    [Fact]
    public void The_size_of_a_fragmented_message_is_limited()
    {
        var part = new byte[PacketCipher.MaxContent];
        Assert.InRange(Enumerable.Range(0, 1000).TakeWhile(_ => Send(RoomMessageType.Fragment, part) is not null).Count(), 40, 100);
    }

    byte[]? Send(RoomMessageType call, params byte[] content) => _server.Decrypt(_game.Encrypt(call, content))?.Content;
}
