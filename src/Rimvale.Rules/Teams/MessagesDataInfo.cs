using System.Globalization;

namespace Rimvale.Rules;

/// <summary>What a line in a team's chat is about. The numbers travel and are stored.</summary>
public enum ChatMessageType { NONE, JOIN_TEAM, LEFT_TEAM, REQUEST_CARD, GENERAL_CHAT, JOIN_TEAM_REQUEST }

/// <summary>A line in a team's chat. It travels as one text, whose parts are joined by ":".</summary>
/// <param name="userId">Who wrote it, or whom it is about.</param>
/// <param name="message">What was said. A wish for a card is a <see cref="CardWish"/>.</param>
/// <param name="timestamp">When the server got it, in seconds since 1970.</param>
/// <param name="number">Its place in the chat. The next line has the next number.</param>
public sealed record MessagesDataInfo(
    string userId, string profileName, string message, ChatMessageType message_type, TeamRole memberPosition,
    long timestamp, long number = 0)
{
    const char Separator = ':';

    /// <summary>Travels in place of the separator. Older games show it as it is, and it looks the same.</summary>
    const char Colon = '⁚';

    const int Parts = 6;
    const int LongestName = 20;

    public string Write() => string.Join(
        Separator, userId, Wrap(Shorten(profileName)), Wrap(message),
        ((int)message_type).ToString(CultureInfo.InvariantCulture), memberPosition,
        timestamp.ToString(CultureInfo.InvariantCulture), number.ToString(CultureInfo.InvariantCulture));

    /// <summary>Reads a line; nothing when it is none.</summary>
    public static MessagesDataInfo? Read(string text) =>
        text.Split(Separator) is { Length: >= Parts } parts
        && int.TryParse(parts[3], NumberStyles.None, CultureInfo.InvariantCulture, out var type)
        && long.TryParse(parts[5], NumberStyles.None, CultureInfo.InvariantCulture, out var time)
            ? new(
                parts[0], Unwrap(parts[1]), Unwrap(parts[2]), (ChatMessageType)type,
                Enum.TryParse<TeamRole>(parts[4], out var role) ? role : TeamRole.Member, time,
                Numbers.Read(parts.ElementAtOrDefault(Parts)))
            : null;

    /// <summary>What a line says in which somebody joins, leaves or asks.</summary>
    public static string Announce(string name, ChatMessageType type) => $"{Shorten(name)} " + type switch
    {
        ChatMessageType.JOIN_TEAM => "Joined the Team",
        ChatMessageType.LEFT_TEAM => "Left the Team",
        _ => "Requesting To Join",
    };

    static string Shorten(string name) => name.Length > LongestName ? $"{name[..LongestName]}..." : name;

    static string Wrap(string text) => text.Replace(Separator, Colon);

    static string Unwrap(string text) => text.Replace(Colon, Separator);
}
