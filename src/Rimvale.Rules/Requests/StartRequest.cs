using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>The first call of every game: is the player known, and where does everything else stand?</summary>
[Post("/users/gameStart.json", "gameStartAPI", Changes = false)]
public sealed record StartRequest(string username, string gameVersion = "", string platform = "android", string buildtype = "production")
    : RestRequest<StartAnswer>;

/// <param name="isLogin">Whether the server knows the player.</param>
[JsonNumberHandling(JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.WriteAsString)]
public sealed record StartAnswer(bool isLogin)
{
    /// <summary>The server's lasting identity, which stays when its address changes. Older servers don't send it.</summary>
    public string serverId { get; init; } = "";

    /// <summary>Why nobody can play for now.</summary>
    public string serverDownAlert { get; init; } = "";

    /// <summary>Whether the game is new enough.</summary>
    public bool isGameVersionExists { get; init; } = true;

    /// <summary>The server's own version. Servers before 1.1 don't send it.</summary>
    public string serverVersion { get; init; } = "1.0";

    /// <summary>Where newer ones are.</summary>
    public string gameLink { get; init; } = "";

    public string gameCode { get; init; } = "";
    public string ABTestingId { get; init; } = "";

    /// <summary>That of the configuration.</summary>
    public string version { get; init; } = "";

    /// <summary>The server's time, in milliseconds since 1970.</summary>
    public long ctms { get; init; }

    public string country { get; init; } = "IN";

    // What follows is there only for who is known, and the team only for who has one.

    /// <summary>The id that the player goes by.</summary>
    public string? username { get; init; }

    public string? vdName { get; init; }

    /// <summary>When the account was made, in milliseconds since 1970.</summary>
    public long? intms { get; init; }

    // As in a TeamPlace.
    public string? clanId { get; init; }
    public string? clanName { get; init; }
    public string? clanImageId { get; init; }
    public string? role { get; init; }

    /// <summary>What others in the team have given to the player and the player hasn't yet.</summary>
    public IReadOnlyList<GivenCard>? donatedCardsList { get; init; }
}
