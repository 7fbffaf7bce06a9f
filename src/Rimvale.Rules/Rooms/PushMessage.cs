using System.Text;

namespace Rimvale.Rules;

/// <summary>What a friend sends to a player who may not be looking. The desktop tells of it, and the game gets it when the player clicks there.</summary>
/// <param name="Sender">The friend's user id. The server vouches for it.</param>
/// <param name="Key1">The payload, in Base64.</param>
/// <param name="Name">The friend's name.</param>
public sealed record PushMessage(string Sender, string Key1, string Name)
{
    /// <summary>The letters that a payload may have.</summary>
    public const int Longest = 8192;

    const char End = ':';

    public byte[] Write() => Encoding.UTF8.GetBytes(string.Join(End, Sender, Key1, Name));

    public static PushMessage? Read(ReadOnlySpan<byte> content) =>
        Encoding.UTF8.GetString(content).Split(End, 3) is [var sender, var payload, var name] ? new(sender, payload, name) : null;
}
