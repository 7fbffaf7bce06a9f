using System.Net;
using System.Security.Cryptography;
using LiteNetLib;

namespace Rimvale.Game;

/// <summary>
/// An encrypted connection to the server's rooms or chat. The server rejects the first attempt and returns its half of a salt. The game
/// then connects again with the complete salt and a proof of the player's identity, and everything that follows is encrypted.
/// </summary>
sealed class EncryptedConnection
{
    readonly LiteNetManager _network;
    readonly string _account;
    readonly Func<byte[], PacketCipher> _prove;
    readonly RoomMessageType _enter;

    /// <summary>
    /// The first attempts, one for each address of the server. Some of the addresses may never respond, so the game uses the one that
    /// responds first.
    /// </summary>
    readonly List<LiteNetPeer> _attempts;

    PacketCipher? _cipher;
    int _onTheWay;

    /// <param name="account">The player's account id.</param>
    /// <param name="prove">Creates the cipher from the salt and the player's secret.</param>
    /// <param name="enter">The first message, which selects the rooms or the chat.</param>
    public EncryptedConnection(LiteNetManager network, IEnumerable<IPAddress> server, int port, string account,
        Func<byte[], PacketCipher> prove, RoomMessageType enter)
    {
        // If a server runs in the same process, it has set its own logger.
        NetDebug.Logger ??= new SilentNetworkLogger();
        (_network, _account, _prove, _enter) = (network, account, prove, enter);
        _attempts = [.. server.Select(address => network.Connect(new IPEndPoint(address, port), RoomProof.Hello))];
        Peer = _attempts[0];
    }

    /// <summary>The network library's object for this connection. It changes until the server has accepted the player.</summary>
    public LiteNetPeer Peer { get; private set; }

    /// <summary>
    /// Whether packets are still on their way to the server, ball states aside. To use this, call <see cref="OnDelivered"/> for each
    /// delivered packet.
    /// </summary>
    public bool HasUndeliveredPackets => Peer.ConnectionState == ConnectionState.Connected && Volatile.Read(ref _onTheWay) > 0;

    /// <summary>
    /// Handles the end of one of the network library's connections. If the server has only requested the player's identity, connects again
    /// with a proof of it.
    /// </summary>
    /// <returns>Whether this connection has ended.</returns>
    public bool IsEndedBy(LiteNetPeer peer, DisconnectInfo end)
    {
        var isAttempt = _attempts.RemoveAll(attempt => ReferenceEquals(attempt, peer)) > 0;
        if (!isAttempt && peer != Peer) return false;
        if (end is not { Reason: DisconnectReason.ConnectionRejected, AdditionalData: { AvailableBytes: PacketCipher.HalfSalt } half })
            return _attempts.Count == 0;
        foreach (var other in _attempts) _network.DisconnectPeerForce(other);
        _attempts.Clear();
        byte[] salt = [.. half.GetRemainingBytesSpan(), .. RandomNumberGenerator.GetBytes(PacketCipher.HalfSalt)];
        _cipher = _prove(salt);
        var proof = new RoomProof(salt, _cipher.Encrypt(_enter, []), _account);
        Peer = _network.Connect(new IPEndPoint(peer.Address, peer.Port), proof.Write());
        return false;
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
