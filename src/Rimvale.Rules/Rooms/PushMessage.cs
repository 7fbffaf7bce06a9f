using System.Text;

namespace Rimvale.Rules;

/// <summary>
/// A message from a friend to a player whose game is running. It appears as a desktop notification, unless the player is looking at the
/// game. The game handles the message when the player clicks the notification.
/// </summary>
/// <param name="Sender">The friend's user id. The server sets it, so it can be trusted.</param>
/// <param name="Key1">The payload, in Base64.</param>
/// <param name="Name">The friend's name.</param>
public sealed record PushMessage(string Sender, string Key1, string Name)
{
    /// <summary>The maximum length of a payload, in characters.</summary>
    public const int Longest = 8192;

    const char End = ':';

    public byte[] Write() => Encoding.UTF8.GetBytes(string.Join(End, Sender, Key1, Name));

    public static PushMessage? Read(ReadOnlySpan<byte> content) =>
        Encoding.UTF8.GetString(content).Split(End, 3) is [var sender, var payload, var name] ? new(sender, payload, name) : null;
}
