using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Rules;

/// <summary>
/// What makes a link one to a player: a code that only their game and the server can write. Their id alone is known to everybody who sees them in a list,
/// and would make friends of them without their doing.
/// </summary>
public static class FriendLink
{
    const int Length = 32;

    /// <param name="secret">That of the player who gives the link away.</param>
    public static string MakeCode(string secret) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), "Rimvale friends"u8))[..Length];
}
