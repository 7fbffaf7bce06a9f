using System.Text;

namespace Rimvale.Rules;

/// <summary>
/// How a game gets a line to the rooms or the chat. The server turns it away at first, and gives it the server's half of a salt. Then the game comes back with
/// this, which proves who plays.
/// </summary>
/// <param name="Salt">Both halves.</param>
/// <param name="Call">The game's first call, without content, as the <see cref="PacketCipher"/> closed it.</param>
/// <param name="Account">Who plays.</param>
public sealed record RoomProof(byte[] Salt, byte[] Call, string Account)
{
    const int SaltSize = 2 * PacketCipher.HalfSalt;

    static readonly byte[] Version = Encoding.UTF8.GetBytes(RoomProtocol.Version);

    /// <summary>What the game says first, and before the rest. Another one stands for another language.</summary>
    public static ReadOnlySpan<byte> Hello => Version;

    public byte[] Write() => [.. Version, .. Salt, .. Call, .. Encoding.UTF8.GetBytes(Account)];

    public static RoomProof? Read(ReadOnlySpan<byte> content) =>
        content.StartsWith(Version) && content[Version.Length..] is var rest && rest.Length > SaltSize + PacketCipher.EmptyCall
            ? new([.. rest[..SaltSize]], [.. rest.Slice(SaltSize, PacketCipher.EmptyCall)],
                Encoding.UTF8.GetString(rest[(SaltSize + PacketCipher.EmptyCall)..]))
            : null;
}
