using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>
/// The first request that the game sends after it was opened. It asks whether the server knows the player, and for the versions and other
/// data that the game needs to start.
/// </summary>
[Post("/users/gameStart.json", "gameStartAPI", Changes = false)]
public sealed record StartRequest(string username, string gameVersion = "", string platform = "android", string buildtype = "production")
    : RestRequest<StartAnswer>;

/// <param name="isLogin">Whether the server knows the player.</param>
[JsonNumberHandling(JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.WriteAsString)]
public sealed record StartAnswer(bool isLogin)
{
    /// <summary>The server's lasting identity, which stays when its address changes. Older servers don't send it.</summary>
    public string serverId { get; init; } = "";

    /// <summary>The reason why nobody can play at the moment, or empty.</summary>
    public string serverDownAlert { get; init; } = "";

    /// <summary>Whether the game is new enough for this server.</summary>
    public bool isGameVersionExists { get; init; } = true;

    /// <summary>The server's own version. Servers before 1.1 don't send it.</summary>
    public string serverVersion { get; init; } = "1.0";

    /// <summary>The address where players can download a newer version of the game.</summary>
    public string gameLink { get; init; } = "";

    public string gameCode { get; init; } = "";
    public string ABTestingId { get; init; } = "";

    /// <summary>The version of the configuration.</summary>
    public string version { get; init; } = "";

    /// <summary>The server's time, in milliseconds since 1970.</summary>
    public long ctms { get; init; }

    public string country { get; init; } = "IN";

    // The following values are only set if the server knows the player, and those of the team only if they are in one.

    /// <summary>The player's id: that of their social account, if they have one.</summary>
    public string? username { get; init; }

    public string? vdName { get; init; }

    /// <summary>When the account was made, in milliseconds since 1970.</summary>
    public long? intms { get; init; }

    // These four values are the same as in a TeamPlace.
    public string? clanId { get; init; }
    public string? clanName { get; init; }
    public string? clanImageId { get; init; }
    public string? role { get; init; }

    /// <summary>The cards and balls that team members have given to the player, and that they haven't received yet.</summary>
    public IReadOnlyList<GivenCard>? donatedCardsList { get; init; }
}
