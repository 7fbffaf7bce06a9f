using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Rules;

/// <summary>
/// The code in a friend link. Only the player's own game and the server can create it. The player's id alone isn't enough for a link:
/// everybody who sees the player in a list knows the id, and could become their friend without asking.
/// </summary>
public static class FriendLink
{
    const int Length = 32;

    /// <param name="secret">The secret of the player who shares the link.</param>
    public static string MakeCode(string secret) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), "Rimvale friends"u8))[..Length];
}
