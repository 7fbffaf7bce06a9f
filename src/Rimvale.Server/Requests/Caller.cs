using System.Globalization;

namespace Rimvale.Server;

/// <summary>The callers who are allowed to send a request.</summary>
enum Access
{
    /// <summary>Only the player whom the request is about.</summary>
    Owner,

    /// <summary>Every player with an account. A method that needs a stricter rule checks the sender itself.</summary>
    Players,

    /// <summary>Anybody, even without an account.</summary>
    All,
}

/// <summary>The sender of a request.</summary>
/// <param name="Id">The player's account, or null if the request doesn't prove who sent it.</param>
/// <param name="Nonce">A text that is different for each request. Only a repetition of the same request has the same one.</param>
/// <param name="Proof">A code that proves who sent the request. It is computed from the request and the player's secret.</param>
sealed record Caller(string? Id, string Nonce, string Proof)
{
    /// <summary>The number of characters of the GUID with which a nonce begins.</summary>
    public const int GuidLength = 36;

    /// <summary>When the game created the request, in seconds since 1970, by the game's clock. In the nonce, it follows the GUID.</summary>
    public long Time =>
        Nonce.Length > GuidLength && long.TryParse(Nonce.AsSpan(GuidLength), NumberStyles.None, CultureInfo.InvariantCulture, out var time)
            ? time
            : throw new RequestException("The nonce must be a GUID and a time.");
}
