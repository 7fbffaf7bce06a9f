using System.Security.Cryptography;
using System.Text;
using LiteNetLib;

namespace Rimvale.Game;

/// <summary>
/// What travels over one line to the server's rooms or its chat. Both ends give their half of a salt first, and from then on all of it is sealed.
/// </summary>
/// <param name="peer">The server's end.</param>
/// <param name="account">Who plays.</param>
/// <param name="prove">Makes the seal from the salt, with the player's secret.</param>
/// <param name="enter">Says where the player wants to go.</param>
sealed class SealedLine(LiteNetPeer peer, string account, Func<byte[], RoomSeal> prove, RoomCall enter)
{
    RoomSeal? _seal;

    public LiteNetPeer Peer => peer;

    public void Send(RoomCall call, ReadOnlySpan<byte> content) =>
        peer.Send(_seal!.Close(call, content), call == RoomCall.BallState ? DeliveryMethod.Sequenced : DeliveryMethod.ReliableOrdered);

    /// <summary>Seals what goes along with the line's end.</summary>
    public byte[] CloseLast(RoomCall call) => _seal!.Close(call, []);

    /// <summary>Reads what has come. The server's half of the salt is answered here.</summary>
    public (RoomCall Call, byte[] Content)? Read(ReadOnlySpan<byte> packet)
    {
        if (_seal is not null) return _seal.Open(packet);
        var half = RandomNumberGenerator.GetBytes(RoomSeal.HalfSalt);
        _seal = prove([.. packet, .. half]);
        peer.Send((byte[])[.. half, .. Encoding.UTF8.GetBytes(account)], DeliveryMethod.ReliableOrdered);
        Send(enter, []);
        return null;
    }
}
