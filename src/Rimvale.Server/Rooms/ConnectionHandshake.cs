using System.Net;
using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Server;

/// <summary>
/// Finds out who knocks at the rooms and the chat before anything is kept of them, so that strangers take nobody's place, however many they are. Whoever
/// knocks gets the server's half of a salt, made for their address alone. With that and the player's secret they prove who they are when they knock again.
/// </summary>
sealed class ConnectionHandshake(Secrets secrets, Limits limits)
{
    /// <summary>So long a half of the salt may be answered.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    const int TimeSize = sizeof(long);

    readonly byte[] _key = RandomNumberGenerator.GetBytes(32);

    /// <summary>The salts that opened the door lately, and those before them.</summary>
    HashSet<string> _used = [], _usedBefore = [];
    TimeSpan _usedSince;

    /// <summary>Makes the server's half of the salt.</summary>
    public byte[] MakeServerSalt(IPEndPoint from, TimeSpan now) => MakeServerSalt(from, now.Ticks);

    /// <summary>Whether the salt begins with a half that was made for this address a moment ago, and hasn't opened the door yet. Somebody may have listened.</summary>
    public bool IsValidSalt(IPEndPoint from, byte[] salt, TimeSpan now) =>
        BitConverter.ToInt64(salt) is var time && now.Ticks - time <= Patience.Ticks
        && CryptographicOperations.FixedTimeEquals(salt.AsSpan(0, PacketCipher.HalfSalt), MakeServerSalt(from, time))
        && Convert.ToHexString(salt) is var name && !_used.Contains(name) && !_usedBefore.Contains(name);

    /// <summary>Lets somebody in who has been greeted, and gives the seal of their line with what they said first.</summary>
    public (PacketCipher Seal, RoomMessageType Call)? Authenticate(RoomProof proof, TimeSpan now)
    {
        if (secrets.Find(proof.Account) is not { } secret) return null;
        var cipher = new PacketCipher(secret, proof.Salt, isServer: true);
        if (cipher.Decrypt(proof.Call) is not var (call, _) || !limits.TryAcquire(proof.Account, call, bytes: 0)) return null;
        if (now - _usedSince > Patience) (_usedBefore, _used, _usedSince) = (_used, [], now);
        _used.Add(Convert.ToHexString(proof.Salt));
        return (cipher, call);
    }

    byte[] MakeServerSalt(IPEndPoint from, long time) =>
    [
        .. BitConverter.GetBytes(time),
        .. HMACSHA256.HashData(_key, Encoding.UTF8.GetBytes($"{time} {from.Address} {from.Port}"))
            .AsSpan(0, PacketCipher.HalfSalt - TimeSize),
    ];
}
