using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Rules;

/// <summary>
/// Closes what travels between a game and the rooms, so that nobody on the way can read it, change it or send it again. Its key comes from the
/// player's secret, which thereby proves who they are, and from a salt to which both ends give their half: each line has its own.
/// </summary>
public sealed class PacketCipher
{
    /// <summary>The bytes that each end gives to the salt.</summary>
    public const int HalfSalt = 16;

    const int CounterSize = sizeof(ulong);
    const int TagSize = 16;
    const int HeadSize = CounterSize + TagSize;

    /// <summary>The bytes of a closed call that has no content.</summary>
    public const int EmptyCall = HeadSize + 1;

    /// <summary>So much content fits into one packet. The rest goes ahead as <see cref="RoomMessageType.Fragment"/>s.</summary>
    public const int MostContent = 960;

    /// <summary>No message comes near.</summary>
    const int MostParts = 1 << 16;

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

    /// <summary>Opens what the other end closed. Anything else gives nothing, and so does what was there before.</summary>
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
        // Ball states overtake the rest, but neither overtakes its own kind.
        var call = (RoomMessageType)open[0];
        ref var last = ref call == RoomMessageType.BallState ? ref _lastState : ref _lastCall;
        if (number <= last) return null;
        last = number;
        if (call == RoomMessageType.BallState || (call != RoomMessageType.Fragment && _parts.Count == 0)) return (call, open[1..]);
        if (_parts.Count + open.Length > MostParts) return null;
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
