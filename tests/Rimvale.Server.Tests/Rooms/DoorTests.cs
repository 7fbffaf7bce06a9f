using System.Net;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class DoorTests : IDisposable
{
    static readonly IPEndPoint Home = new(IPAddress.Loopback, 4000);

    readonly DataFile _file = new(":memory:");
    readonly Limits _limits = new(newAccounts: 1);
    readonly Door _door;
    readonly string _secret;

    public DoorTests()
    {
        Schema.Update(_file);
        var secrets = new Secrets(_file);
        _secret = secrets.Add("ann", "login")!;
        foreach (var kept in _file.WhenKept) kept();
        _door = new(secrets, _limits);
    }

    public void Dispose()
    {
        _limits.Dispose();
        _file.Dispose();
    }

    [Theory]
    [InlineData(4000, 1, true)]
    [InlineData(4000, 11, false)]
    [InlineData(4001, 1, false)]
    public void A_greeting_is_for_one_address_and_soon_forgotten(int port, int seconds, bool isKnown)
    {
        var salt = Answer(_door.Greet(Home, default));
        Assert.Equal(isKnown, _door.Knows(new(Home.Address, port), salt, TimeSpan.FromSeconds(seconds)));
        salt[RoomSeal.HalfSalt - 1] ^= 1;
        Assert.False(_door.Knows(Home, salt, default));
    }

    [Fact]
    public void Who_has_the_secret_comes_in_and_who_has_listened_does_not()
    {
        var salt = Answer(_door.Greet(Home, default));
        Assert.Null(_door.Open(Prove("a guess", "ann"), default));
        Assert.Null(_door.Open(Prove(_secret, "nobody"), default));
        var heard = Prove(_secret, "ann");
        Assert.True(_door.Knows(Home, heard.Salt, default));
        Assert.Equal(RoomCall.EnterChat, _door.Open(heard, default)?.Call);
        // It is remembered for as long as the greeting is.
        foreach (var seconds in new[] { 0, 9 })
        {
            Assert.False(_door.Knows(Home, heard.Salt, TimeSpan.FromSeconds(seconds)));
            salt = Answer(_door.Greet(Home, TimeSpan.FromSeconds(seconds)));
            Assert.NotNull(_door.Open(Prove(_secret, "ann"), TimeSpan.FromSeconds(seconds)));
        }

        RoomProof Prove(string secret, string account) =>
            RoomProof.Read(new RoomProof(salt, new RoomSeal(secret, salt, isServer: false).Close(RoomCall.EnterChat, []), account).Write())!;
    }

    static byte[] Answer(byte[] half) => [.. half, .. Guid.NewGuid().ToByteArray()];
}
