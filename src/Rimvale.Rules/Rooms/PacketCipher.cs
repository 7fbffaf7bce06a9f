using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Rules;

/// <summary>
/// The encryption of a connection to the match rooms or the chat. Nobody on the way can read a packet, change it or send it again. The key
/// is made from the player's secret, which proves who the player is, and from a salt, so that each connection has a different key. Each end
/// provides half of the salt.
/// </summary>
public sealed class PacketCipher
{
    /// <summary>The number of bytes that each end provides for the salt.</summary>
    public const int HalfSalt = 16;

    const int CounterSize = sizeof(ulong);
    const int TagSize = 16;
    const int HeadSize = CounterSize + TagSize;

    /// <summary>The size of an encrypted message without content, in bytes.</summary>
    public const int EmptyCall = HeadSize + 1;

    /// <summary>
    /// The maximum content of one packet, in bytes. A longer message is split: all packets before the last one are sent as
    /// <see cref="RoomMessageType.Fragment"/>s.
    /// </summary>
    public const int MaxContent = 960;

    /// <summary>The maximum size of a message that arrives in fragments, in bytes. Real messages are far smaller.</summary>
    const int MaxParts = 1 << 16;

    readonly byte[] _key;
    readonly List<byte> _parts = [];
    readonly bool _isServer;
    ulong _sent;
    ulong _lastCall;
    ulong _lastState;

    public PacketCipher(string secret, ReadOnlySpan<byte> salt, bool isServer)
    {
        _key = new byte[32];
        HKDF.DeriveKey(HashAlgorithmName.SHA256, Encoding.UTF8.GetBytes(secret), _key, salt, Encoding.UTF8.GetBytes(RoomProtocol.Version));
        _isServer = isServer;
    }

    public byte[] Encrypt(RoomMessageType call, ReadOnlySpan<byte> content)
    {
        var packet = new byte[HeadSize + 1 + content.Length];
        BinaryPrimitives.WriteUInt64LittleEndian(packet, ++_sent);
        byte[] open = [(byte)call, .. content];
        using var key = new AesGcm(_key, TagSize);
        key.Encrypt(MakeNonce(_sent, _isServer), open, packet.AsSpan(HeadSize), packet.AsSpan(CounterSize, TagSize));
        return packet;
    }

    /// <summary>
    /// Decrypts a packet from the other end of the connection. Returns null if the packet is invalid or repeated, if a newer packet of the
    /// same kind has already arrived, or if the whole message is too long.
    /// </summary>
    public (RoomMessageType Call, byte[] Content)? Decrypt(ReadOnlySpan<byte> packet)
    {
        if (packet.Length <= HeadSize) return null;
        var number = BinaryPrimitives.ReadUInt64LittleEndian(packet);
        var open = new byte[packet.Length - HeadSize];
        using var key = new AesGcm(_key, TagSize);
        try
        {
            key.Decrypt(MakeNonce(number, !_isServer), packet[HeadSize..], packet.Slice(CounterSize, TagSize), open);
        }
        catch (AuthenticationTagMismatchException)
        {
            return null;
        }
        // A ball state can overtake other messages, and the other way round. So the order is checked separately for both.
        var call = (RoomMessageType)open[0];
        ref var last = ref call == RoomMessageType.BallState ? ref _lastState : ref _lastCall;
        if (number <= last) return null;
        last = number;
        if (call == RoomMessageType.BallState || (call != RoomMessageType.Fragment && _parts.Count == 0)) return (call, open[1..]);
        if (_parts.Count + open.Length > MaxParts) return null;
        _parts.AddRange(open.AsSpan(1));
        if (call == RoomMessageType.Fragment) return (call, []);
        byte[] whole = [.. _parts];
        _parts.Clear();
        return (call, whole);
    }

    static byte[] MakeNonce(ulong number, bool isFromServer)
    {
        var nonce = new byte[12];
        BinaryPrimitives.WriteUInt64LittleEndian(nonce, number);
        nonce[^1] = isFromServer ? (byte)1 : (byte)0;
        return nonce;
    }
}
