using System.Net;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class ConnectionHandshakeTests : IDisposable
{
    static readonly IPEndPoint Home = new(IPAddress.Loopback, 4000);

    readonly DataFile _file = new(":memory:");
    readonly Limits _limits = new(newAccounts: 1);
    readonly ConnectionHandshake _handshake;
    readonly string _secret;

    public ConnectionHandshakeTests()
    {
        Schema.Update(_file);
        var secrets = new Secrets(_file);
        _secret = secrets.Add("ann", "login")!;
        foreach (var kept in _file.AfterCommit) kept();
        _handshake = new(secrets, _limits);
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
    public void A_handshake_salt_is_only_valid_for_one_address_and_a_short_time(int port, int seconds, bool isKnown)
    {
        var salt = Answer(_handshake.MakeServerSalt(Home, default));
        Assert.Equal(isKnown, _handshake.IsValidSalt(new(Home.Address, port), salt, TimeSpan.FromSeconds(seconds)));
        salt[PacketCipher.HalfSalt - 1] ^= 1;
        Assert.False(_handshake.IsValidSalt(Home, salt, default));
    }

    [Fact]
    public void A_client_needs_the_secret_and_a_salt_that_was_not_used()
    {
        var salt = Answer(_handshake.MakeServerSalt(Home, default));
        Assert.Null(_handshake.Authenticate(Prove("a guess", "ann"), default));
        Assert.Null(_handshake.Authenticate(Prove(_secret, "nobody"), default));
        var heard = Prove(_secret, "ann");
        Assert.True(_handshake.IsValidSalt(Home, heard.Salt, default));
        Assert.Equal(RoomMessageType.EnterChat, _handshake.Authenticate(heard, default)?.Call);
        // The server remembers a used salt for as long as it would be valid.
        foreach (var seconds in new[] { 0, 9 })
        {
            Assert.False(_handshake.IsValidSalt(Home, heard.Salt, TimeSpan.FromSeconds(seconds)));
            salt = Answer(_handshake.MakeServerSalt(Home, TimeSpan.FromSeconds(seconds)));
            Assert.NotNull(_handshake.Authenticate(Prove(_secret, "ann"), TimeSpan.FromSeconds(seconds)));
        }

        RoomProof Prove(string secret, string account) =>
            RoomProof.Read(new RoomProof(salt, new PacketCipher(secret, salt, isServer: false).Encrypt(RoomMessageType.EnterChat, []),
                account).Write())!;
    }

    static byte[] Answer(byte[] half) => [.. half, .. Guid.NewGuid().ToByteArray()];
}
