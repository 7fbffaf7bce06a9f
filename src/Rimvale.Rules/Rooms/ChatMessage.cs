using System.Text;

namespace Rimvale.Rules;

/// <summary>A player's status in the chat, as shown to the players who follow them.</summary>
public enum PlayerStatus : byte
{
    Offline,

    /// <summary>Other players see <see cref="Offline"/> instead.</summary>
    Invisible,
    Online,
    Away,
    DND,
    LFG,
    Playing,
}

/// <summary>
/// A text from one player to another. On its way to the server, the id is the receiver's. On its way from the server, it is the sender's.
/// </summary>
public readonly record struct ChatMessage(string Id, string Text)
{
    const char End = ':';

    public byte[] Write() => Encoding.UTF8.GetBytes($"{Id}{End}{Text}");

    public static ChatMessage? Read(ReadOnlySpan<byte> content)
    {
        var text = Encoding.UTF8.GetString(content);
        return text.IndexOf(End, StringComparison.Ordinal) is var end and >= 0 ? new(text[..end], text[(end + 1)..]) : null;
    }
}
