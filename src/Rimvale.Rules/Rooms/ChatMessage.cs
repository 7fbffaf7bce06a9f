using System.Text;

namespace Rimvale.Rules;

/// <summary>How a player is to those who follow them at the chat.</summary>
public enum PlayerStatus : byte
{
    Offline,

    /// <summary>The others take them for <see cref="Offline"/>.</summary>
    Invisible,
    Online,
    Away,
    DND,
    LFG,
    Playing,
}

/// <summary>A text from one player to another. On the way to the server the id is the receiver's, and from there the sender's.</summary>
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
