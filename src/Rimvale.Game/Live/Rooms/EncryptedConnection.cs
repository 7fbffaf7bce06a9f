using System.Net;
using System.Security.Cryptography;
using LiteNetLib;

namespace Rimvale.Game;

/// <summary>
/// One line to the server's rooms or its chat. The server first turns everybody away, and gives them its half of a salt. Who comes back with it proves who
/// they are, and from then on all that travels is sealed.
/// </summary>
/// <param name="account">Who plays.</param>
/// <param name="prove">Makes the seal from the salt, with the player's secret.</param>
/// <param name="enter">Says where the player wants to go.</param>
sealed class EncryptedConnection(LiteNetManager network, IPEndPoint server, string account,
    Func<byte[], PacketCipher> prove, RoomMessageType enter)
{
    PacketCipher? _cipher;
    int _onTheWay;

    /// <summary>The server's end.</summary>
    public LiteNetPeer Peer { get; private set; } = network.Connect(server, RoomProof.Hello);

    /// <summary>Whether something that was said may still arrive, other than how a ball moves. Who asks must tell of what <see cref="OnDelivered"/>.</summary>
    public bool HasUndeliveredPackets => Peer.ConnectionState == ConnectionState.Connected && Volatile.Read(ref _onTheWay) > 0;

    /// <summary>Goes back to the server, if that has only asked who is there.</summary>
    /// <returns>Whether it has. If not, the line has ended.</returns>
    public bool Prove(DisconnectInfo end)
    {
        if (end is not { Reason: DisconnectReason.ConnectionRejected, AdditionalData: { AvailableBytes: PacketCipher.HalfSalt } half })
            return false;
        byte[] salt = [.. half.GetRemainingBytesSpan(), .. RandomNumberGenerator.GetBytes(PacketCipher.HalfSalt)];
        _cipher = prove(salt);
        Peer = network.Connect(server, new RoomProof(salt, _cipher.Encrypt(enter, []), account).Write());
        return true;
    }

    public void Send(RoomMessageType call, ReadOnlySpan<byte> content)
    {
        for (; content.Length > PacketCipher.MostContent; content = content[PacketCipher.MostContent..])
            SendSurely(RoomMessageType.Fragment, content[..PacketCipher.MostContent]);
        if (call == RoomMessageType.BallState) Peer.Send(_cipher!.Encrypt(call, content), DeliveryMethod.Sequenced);
        else SendSurely(call, content);
    }

    /// <summary>The server has got something. The library's threads tell.</summary>
    public void OnDelivered() => Interlocked.Decrement(ref _onTheWay);

    public (RoomMessageType Call, byte[] Content)? Read(ReadOnlySpan<byte> packet) =>
        _cipher?.Decrypt(packet) is { Call: not RoomMessageType.Fragment } whole ? whole : null;

    void SendSurely(RoomMessageType call, ReadOnlySpan<byte> content)
    {
        Interlocked.Increment(ref _onTheWay);
        Peer.SendWithDeliveryEvent(_cipher!.Encrypt(call, content), DeliveryMethod.ReliableOrdered, this);
    }
}
