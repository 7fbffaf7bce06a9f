using System.Globalization;

namespace Rimvale.Server;

/// <summary>Who may send a request.</summary>
enum Access
{
    /// <summary>The player whom it is about.</summary>
    Owner,

    /// <summary>Every player, for it tells what all may see.</summary>
    Players,

    /// <summary>Everybody, known or not.</summary>
    All,
}

/// <summary>Who sent a request.</summary>
/// <param name="Id">The player's account, if they have proven that it is theirs.</param>
/// <param name="Nonce">What makes the request another one than all before.</param>
/// <param name="Proof">What only this player can make of only this request.</param>
sealed record Caller(string? Id, string Nonce, string Proof)
{
    /// <summary>A nonce begins with a GUID.</summary>
    public const int GuidLength = 36;

    /// <summary>When the game ordered it, by its own clock: the seconds since 1970, which stand behind the nonce's GUID.</summary>
    public long Time =>
        Nonce.Length > GuidLength && long.TryParse(Nonce.AsSpan(GuidLength), NumberStyles.None, CultureInfo.InvariantCulture, out var time)
            ? time
            : throw new RequestException("The nonce must be a GUID and a time.");
}
