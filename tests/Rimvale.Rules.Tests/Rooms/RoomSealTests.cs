namespace Rimvale.Rules.Tests.Rooms;

public sealed class RoomSealTests
{
    readonly RoomSeal _game = new("secret", [1], isServer: false);
    readonly RoomSeal _server = new("secret", [1], isServer: true);

    [Fact]
    public void Parts_come_together_with_the_call_that_they_belong_to()
    {
        Assert.Equal([], Send(RoomCall.Part, 1, 2)!);
        Assert.Equal([9], Send(RoomCall.BallState, 9)!);
        Assert.Equal([1, 2, 3], Send(RoomCall.Message, 3)!);
        Assert.Equal([4], Send(RoomCall.Message, 4)!);
    }

    [Fact]
    public void Nobody_collects_parts_without_end()
    {
        var part = new byte[RoomSeal.MostContent];
        Assert.InRange(Enumerable.Range(0, 1000).TakeWhile(_ => Send(RoomCall.Part, part) is not null).Count(), 40, 100);
    }

    byte[]? Send(RoomCall call, params byte[] content) => _server.Open(_game.Close(call, content))?.Content;
}
