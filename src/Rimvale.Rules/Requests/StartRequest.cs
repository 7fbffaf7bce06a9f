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

    /// <summary>The code of the server's country. Older games show it as the player's.</summary>
    public string country { get; init; } = "IN";

    // The following values are null if the server doesn't know the player. The team's values are also null if the player isn't in a team.

    /// <summary>The player's id. For players with a social account, it is the id of that account.</summary>
    public string? username { get; init; }

    public string? vdName { get; init; }

    /// <summary>When the account was made, in milliseconds since 1970.</summary>
    public long? intms { get; init; }

    // These four values are the same as in a TeamPlace.
    public string? clanId { get; init; }
    public string? clanName { get; init; }
    public string? clanImageId { get; init; }
    public string? role { get; init; }

    /// <summary>The cards and balls that the player still has to receive from team members.</summary>
    public IReadOnlyList<GivenCard>? donatedCardsList { get; init; }
}
