using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Rules;

/// <summary>
/// The proof of a player's identity, which games send with their requests after the first login. It is a code that only the player's secret
/// can create, and only for this one request. The secret itself is only sent at the first login, or when the player recovers their game.
/// </summary>
public static class RequestProof
{
    /// <summary>
    /// The header with the id of the player who sends the request. The player whom the request is about is named in the request itself.
    /// </summary>
    public const string AskerHeader = "asker";

    /// <summary>The header with the code that proves the sender's identity.</summary>
    public const string ProofHeader = "proof";

    /// <summary>
    /// The header with a request's nonce. A request that is sent again with the same nonce counts as the same request. The server returns
    /// the nonce with its response, so that the game can tell this response from that of a proxy, a gateway or a hotel's login page.
    /// </summary>
    public const string NonceHeader = "nonce";

    /// <param name="address">The path and the query string, as they are sent.</param>
    public static string Make(string secret, string asker, string nonce, string address, ReadOnlySpan<byte> body) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(
        Encoding.UTF8.GetBytes(secret), (byte[])[.. Encoding.UTF8.GetBytes($"{asker}\n{nonce}\n{address}\n"), .. body]));
}
