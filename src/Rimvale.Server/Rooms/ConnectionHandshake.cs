using System.Net;
using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Server;

/// <summary>
/// The check of new connections to the match rooms and the chat. It stores nothing for clients that haven't proved who they are, so
/// strangers can't use up the connections. A client's first request is refused, and answered with the server's half of a salt, made for the
/// client's address. With the salt and the player's secret, the client makes a proof and connects again.
/// </summary>
sealed class ConnectionHandshake(Secrets secrets, Limits limits)
{
    /// <summary>How long a client can use the server's half of a salt.</summary>
    static readonly TimeSpan SaltLifetime = TimeSpan.FromSeconds(10);

    const int TimeSize = sizeof(long);

    readonly byte[] _key = RandomNumberGenerator.GetBytes(32);

    /// <summary>
    /// The salts of recent connections, which can't be used again. After a while, they move to the second set, and are then dropped with
    /// it.
    /// </summary>
    HashSet<string> _used = [], _usedBefore = [];
    TimeSpan _usedSince;

    /// <summary>Makes the server's half of the salt.</summary>
    public byte[] MakeServerSalt(IPEndPoint from, TimeSpan now) => MakeServerSalt(from, now.Ticks);

    /// <summary>
    /// Whether the first half of the salt was made for this address a moment ago, and nobody has connected with the salt yet. Each salt
    /// works only once, so that nobody can record a client's request and send it again.
    /// </summary>
    public bool IsValidSalt(IPEndPoint from, byte[] salt, TimeSpan now) =>
        BitConverter.ToInt64(salt) is var time && now.Ticks - time <= SaltLifetime.Ticks
        && CryptographicOperations.FixedTimeEquals(salt.AsSpan(0, PacketCipher.HalfSalt), MakeServerSalt(from, time))
        && Convert.ToHexString(salt) is var name && !_used.Contains(name) && !_usedBefore.Contains(name);

    /// <summary>
    /// Checks the proof of a client whose salt is valid. Returns the cipher for its connection and the type of its first message, or null
    /// if the client is refused.
    /// </summary>
    public (PacketCipher Cipher, RoomMessageType Call)? Authenticate(RoomProof proof, TimeSpan now)
    {
        if (secrets.Find(proof.Account) is not { } secret) return null;
        var cipher = new PacketCipher(secret, proof.Salt, isServer: true);
        if (cipher.Decrypt(proof.Call) is not var (call, _) || !limits.TryAcquire(proof.Account, call, bytes: 0)) return null;
        if (now - _usedSince > SaltLifetime) (_usedBefore, _used, _usedSince) = (_used, [], now);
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
