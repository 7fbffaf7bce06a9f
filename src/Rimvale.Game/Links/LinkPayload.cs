using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using System.Text.RegularExpressions;

namespace Rimvale.Game;

/// <summary>What a link between players carries: JSON in Base64.</summary>
public static partial class LinkPayload
{
    /// <summary>Where the game's server has the page that hands a link on to the game. The payload follows.</summary>
    public const string Page = "/data/deeplink.html?";

    const string Scheme = "rimvale:";
    const int Longest = 4096;

    /// <summary>Whether somebody who gives this to the game means a link, whole or not.</summary>
    public static bool IsLink(string text) =>
        text.StartsWith(Scheme, StringComparison.OrdinalIgnoreCase) || text.Contains(Page, StringComparison.Ordinal)
        || Read(text) is not null;

    public static string Write(FriendModel friend) => Write(friend, LinkFormat.Default.FriendModel);

    public static string Write(InviteTeamModel invitation) => Write(invitation, LinkFormat.Default.InviteTeamModel);

    /// <summary>Finds the payload in whatever browsers and chats have made of a link.</summary>
    /// <returns>A <see cref="FriendModel"/>, an <see cref="InviteTeamModel"/>, or nothing.</returns>
    public static object? Read(string link)
    {
        if (link.Length > Longest) return null;
        // Each program on the way may have escaped it.
        while (Uri.UnescapeDataString(link) is var plain && plain != link) link = plain;
        var payload = Payload().Match(link).Value.Replace(' ', '+');
        try
        {
            // The signs that fill up its end get lost easily, and the next words of a message may look like a part of it.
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

    /// <summary>JSON always begins like this in Base64. A "+" may have become a blank.</summary>
    [GeneratedRegex("eyJ[A-Za-z0-9+/ ]*")]
    private static partial Regex Payload();
}

/// <summary>By which way a link went. A desktop only copies it, for any program.</summary>
public enum GameInviteType { None, GameIviteAll, GameIviteFB, GameIviteWhatsApp }

/// <inheritdoc cref="GameInviteType"/>
public enum TeamInviteType { None, TeamInviteAll, TeamInviteFB, TeamInviteWhatsApp }

/// <summary>Makes whoever opens the link a friend of who gave it.</summary>
/// <param name="Name">Who that is, for people.</param>
/// <param name="Username">Their user id.</param>
/// <param name="Code">Proves that the link is theirs: their <see cref="PlayerIdentity.FriendCode"/>.</param>
public sealed record FriendModel(string Name, string Username, GameInviteType gameInviteType, string Code);

/// <summary>Lets one player into a team.</summary>
/// <param name="Name">Who is invited, for people.</param>
/// <param name="Username">Their user id.</param>
public sealed record InviteTeamModel(TeamInviteType teamInviteType, string Name, string Username, string teamID);

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(FriendModel))]
[JsonSerializable(typeof(InviteTeamModel))]
sealed partial class LinkFormat : JsonSerializerContext;
