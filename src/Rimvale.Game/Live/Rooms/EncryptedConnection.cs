using System.Net;
using System.Security.Cryptography;
using LiteNetLib;

namespace Rimvale.Game;

/// <summary>
/// An encrypted connection to the server's rooms or chat. The server rejects the first attempt and returns its half of a salt. The game
/// then connects again with the complete salt and a proof of the player's identity, and everything that follows is encrypted.
/// </summary>
/// <param name="account">The player's account id.</param>
/// <param name="prove">Creates the cipher from the salt and the player's secret.</param>
/// <param name="enter">The first message, which selects the rooms or the chat.</param>
sealed class EncryptedConnection(LiteNetManager network, IPEndPoint server, string account,
    Func<byte[], PacketCipher> prove, RoomMessageType enter)
{
    PacketCipher? _cipher;
    int _onTheWay;

    /// <summary>The network library's object for this connection. <see cref="TryAuthenticate"/> replaces it.</summary>
    public LiteNetPeer Peer { get; private set; } = network.Connect(server, RoomProof.Hello);

    /// <summary>
    /// Whether packets are still on their way to the server, ball states aside. To use this, call <see cref="OnDelivered"/> for each
    /// delivered packet.
    /// </summary>
    public bool HasUndeliveredPackets => Peer.ConnectionState == ConnectionState.Connected && Volatile.Read(ref _onTheWay) > 0;

    /// <summary>Connects again with a proof of the player's identity, if the server has ended the connection only to request it.</summary>
    /// <returns>Whether it was requested. If not, the connection has really ended.</returns>
    public bool TryAuthenticate(DisconnectInfo end)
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
        for (; content.Length > PacketCipher.MaxContent; content = content[PacketCipher.MaxContent..])
            SendSurely(RoomMessageType.Fragment, content[..PacketCipher.MaxContent]);
        if (call == RoomMessageType.BallState) Peer.Send(_cipher!.Encrypt(call, content), DeliveryMethod.Sequenced);
        else SendSurely(call, content);
    }

    /// <summary>Counts a packet as delivered. The network library's threads call this.</summary>
    public void OnDelivered() => Interlocked.Decrement(ref _onTheWay);

    public (RoomMessageType Call, byte[] Content)? Read(ReadOnlySpan<byte> packet) =>
        _cipher?.Decrypt(packet) is { Call: not RoomMessageType.Fragment } whole ? whole : null;

    void SendSurely(RoomMessageType call, ReadOnlySpan<byte> content)
    {
        Interlocked.Increment(ref _onTheWay);
        Peer.SendWithDeliveryEvent(_cipher!.Encrypt(call, content), DeliveryMethod.ReliableOrdered, this);
    }
}
