using System.Text;

namespace Rimvale.Rules;

/// <summary>
/// The second request for a connection to the match rooms or the chat, which proves who the player is. The server refuses the first
/// request, and responds with its half of a salt.
/// </summary>
/// <param name="Salt">Both halves of the salt.</param>
/// <param name="Call">The game's first message, without content, as the <see cref="PacketCipher"/> has encrypted it.</param>
/// <param name="Account">The player's account.</param>
public sealed record RoomProof(byte[] Salt, byte[] Call, string Account)
{
    const int SaltSize = 2 * PacketCipher.HalfSalt;

    static readonly byte[] Version = Encoding.UTF8.GetBytes(RoomProtocol.Version);

    /// <summary>
    /// The protocol version, with which both requests for a connection begin. The first request contains nothing else. The server refuses
    /// any other version.
    /// </summary>
    public static ReadOnlySpan<byte> Hello => Version;

    public byte[] Write() => [.. Version, .. Salt, .. Call, .. Encoding.UTF8.GetBytes(Account)];

    public static RoomProof? Read(ReadOnlySpan<byte> content) =>
        content.StartsWith(Version) && content[Version.Length..] is var rest && rest.Length > SaltSize + PacketCipher.EmptyCall
            ? new([.. rest[..SaltSize]], [.. rest.Slice(SaltSize, PacketCipher.EmptyCall)],
                Encoding.UTF8.GetString(rest[(SaltSize + PacketCipher.EmptyCall)..]))
            : null;
}
