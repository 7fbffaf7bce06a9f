using System.Globalization;

namespace Rimvale.Rules;

/// <summary>The kind of a line in a team's chat. The numbers are sent and stored.</summary>
public enum ChatMessageType { NONE, JOIN_TEAM, LEFT_TEAM, REQUEST_CARD, GENERAL_CHAT, JOIN_TEAM_REQUEST }

/// <summary>A line in a team's chat. It is sent as one text, with its parts separated by ":".</summary>
/// <param name="userId">The player who wrote the line, or whom it is about.</param>
/// <param name="message">The text. A request for a card has the form of a <see cref="CardWish"/>.</param>
/// <param name="timestamp">When the server got it, in seconds since 1970.</param>
/// <param name="number">The number of the line in the chat. The next line has the next number.</param>
public sealed record MessagesDataInfo(
    string userId, string profileName, string message, ChatMessageType message_type, TeamRole memberPosition,
    long timestamp, long number = 0)
{
    const char Separator = ':';

    /// <summary>
    /// Replaces a separator inside a part of the line. Older versions of the game don't convert this character back, but it looks the same.
    /// </summary>
    const char Colon = '⁚';

    const int Parts = 6;
    const int LongestName = 20;

    public string Write() => string.Join(
        Separator, userId, Wrap(Shorten(profileName)), Wrap(message),
        ((int)message_type).ToString(CultureInfo.InvariantCulture), memberPosition,
        timestamp.ToString(CultureInfo.InvariantCulture), number.ToString(CultureInfo.InvariantCulture));

    /// <summary>Parses a line. Returns null if the text isn't one.</summary>
    public static MessagesDataInfo? Read(string text) =>
        text.Split(Separator) is { Length: >= Parts } parts
        && int.TryParse(parts[3], NumberStyles.None, CultureInfo.InvariantCulture, out var type)
        && long.TryParse(parts[5], NumberStyles.None, CultureInfo.InvariantCulture, out var time)
            ? new(
                parts[0], Unwrap(parts[1]), Unwrap(parts[2]), (ChatMessageType)type,
                Enum.TryParse<TeamRole>(parts[4], out var role) ? role : TeamRole.Member, time,
                Numbers.Read(parts.ElementAtOrDefault(Parts)))
            : null;

    /// <summary>Returns the text of a line that says that a player has joined, left or asked to join.</summary>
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
