using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Game;

/// <summary>What a link between players carries: JSON in Base64.</summary>
public static class LinkPayload
{
    /// <summary>Where the game's server has the page that hands a link on to the game. The payload follows.</summary>
    public const string Page = "/data/deeplink.html?";

    public static string Write(FriendModel friend) => Write(friend, LinkFormat.Default.FriendModel);

    public static string Write(InviteTeamModel invitation) => Write(invitation, LinkFormat.Default.InviteTeamModel);

    static string Write<T>(T payload, JsonTypeInfo<T> format) =>
        Convert.ToBase64String(JsonSerializer.SerializeToUtf8Bytes(payload, format));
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
