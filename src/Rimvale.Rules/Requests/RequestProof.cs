using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Rules;

/// <summary>
/// How a player proves to the servers who they are: with every request travels a mark that only the player's secret makes, and only for this
/// request. The secret itself travels once, in the answer to the first login.
/// </summary>
public static class RequestProof
{
    /// <summary>The header that names the account of the one who asks. Whom the request is about stands in the request.</summary>
    public const string AskerHeader = "asker";

    /// <summary>The header with the mark.</summary>
    public const string ProofHeader = "proof";

    /// <summary>
    /// The header with a request's nonce. A request that is sent again with the same nonce is the same request. The server returns the
    /// nonce with its response, so that the game can tell it from the response of a proxy, a gateway or a hotel's login page.
    /// </summary>
    public const string NonceHeader = "nonce";

    /// <param name="address">The path and the query, as they are sent.</param>
    public static string Make(string secret, string asker, string nonce, string address, ReadOnlySpan<byte> body) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(
        Encoding.UTF8.GetBytes(secret), (byte[])[.. Encoding.UTF8.GetBytes($"{asker}\n{nonce}\n{address}\n"), .. body]));
}
