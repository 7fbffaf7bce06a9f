using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using System.Text.RegularExpressions;

namespace Rimvale.Game;

/// <summary>The data in a link between players: JSON in Base64.</summary>
public static partial class LinkPayload
{
    /// <summary>The path of the server's page that passes a link on to the game. The payload follows.</summary>
    public const string Page = "/data/deeplink.html?";

    const string Scheme = "rimvale:";
    const int Longest = 4096;

    /// <summary>Whether a text is meant to be a link to the game, even if it is damaged.</summary>
    public static bool IsLink(string text) =>
        text.StartsWith(Scheme, StringComparison.OrdinalIgnoreCase) || text.Contains(Page, StringComparison.Ordinal)
        || Read(text) is not null;

    public static string Write(FriendModel friend) => Write(friend, LinkFormat.Default.FriendModel);

    public static string Write(InviteTeamModel invitation) => Write(invitation, LinkFormat.Default.InviteTeamModel);

    /// <summary>Reads the payload of a link, even if browsers or chats have escaped the link or cut off the payload's padding.</summary>
    /// <returns>A <see cref="FriendModel"/>, an <see cref="InviteTeamModel"/>, or null.</returns>
    public static object? Read(string link)
    {
        if (link.Length > Longest) return null;
        // Each program that passed the link on may have escaped it once more.
        while (Uri.UnescapeDataString(link) is var plain && plain != link) link = plain;
        var payload = Payload().Match(link).Value.Replace(' ', '+');
        try
        {
            // The padding at the end gets lost easily, and the next words of a message may look like part of the payload.
            var bytes = Convert.FromBase64String(payload.Length % 4 == 1
                ? payload[..^1]
                : payload.PadRight((payload.Length + 3) / 4 * 4, '='));
            var reader = new Utf8JsonReader(bytes);
            var json = JsonElement.ParseValue(ref reader);
            return json.TryGetProperty(nameof(InviteTeamModel.teamInviteType), out _)
                ? json.Deserialize(LinkFormat.Default.InviteTeamModel)
                : json.Deserialize(LinkFormat.Default.FriendModel);
        }
        catch (Exception error) when (error is FormatException or JsonException or InvalidOperationException)
        {
            return null;
        }
    }

    static string Write<T>(T payload, JsonTypeInfo<T> format) =>
        Convert.ToBase64String(JsonSerializer.SerializeToUtf8Bytes(payload, format));

    /// <summary>In Base64, the payload's JSON always begins with "eyJ". A "+" may have become a space.</summary>
    [GeneratedRegex("eyJ[A-Za-z0-9+/ ]*")]
    private static partial Regex Payload();
}

/// <summary>The ways to share a link. On a desktop, links are only copied, so that players can paste them anywhere.</summary>
public enum GameInviteType { None, GameIviteAll, GameIviteFB, GameIviteWhatsApp }

/// <inheritdoc cref="GameInviteType"/>
public enum TeamInviteType { None, TeamInviteAll, TeamInviteFB, TeamInviteWhatsApp }

/// <summary>The payload of a friend link. Whoever opens the link becomes a friend of the player who shared it.</summary>
/// <param name="Name">The display name of the player who shared the link.</param>
/// <param name="Username">That player's user id.</param>
/// <param name="Code">That player's <see cref="PlayerIdentity.FriendCode"/>, which proves that the link is theirs.</param>
/// <param name="Server">The permanent identity of that player's server. Empty in links from older games.</param>
public sealed record FriendModel(string Name, string Username, GameInviteType gameInviteType, string Code, string Server = "");

/// <summary>The payload of a link that lets one player into a team.</summary>
/// <param name="Name">The display name of the invited player.</param>
/// <param name="Username">That player's user id.</param>
/// <param name="Server">The permanent identity of the team's server. Empty in links from older games.</param>
public sealed record InviteTeamModel(TeamInviteType teamInviteType, string Name, string Username, string teamID, string Server = "");

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(FriendModel))]
[JsonSerializable(typeof(InviteTeamModel))]
sealed partial class LinkFormat : JsonSerializerContext;
