using System.Globalization;

namespace Rimvale.Rules;

/// <summary>The server's response to a player who searches for an opponent.</summary>
public sealed record PVPMatchMakingInfo
{
    /// <summary>The number of matches that the player has won in a row. Negative numbers are losses in a row.</summary>
    public int actualStreak { get; set; }

    /// <summary>How long the player waits for another player before a bot becomes the opponent, in seconds.</summary>
    public int queue_limit { get; set; }

    /// <summary>Whether the opponent can only be a bot.</summary>
    public bool bot_override { get; set; }

    public BotDetails bot_details { get; set; } = new();

    /// <summary>The opponent, if another player was already waiting for one. Otherwise the id is empty.</summary>
    public OpponentDetails opponent_details { get; set; } = new();

    /// <summary>The match's id, which is also the name of the room in which the players meet.</summary>
    public string matchMakeIdentifier { get; set; } = "";

    // In seconds since 1970. The game joins the opponent's room a few seconds after this time, because the room may not be open earlier.
    public string opponent_timestamp { get; set; } = "";
    // When the server sent this response, in seconds since 1970.
    public string timestamp { get; set; } = "";
}

/// <summary>A bot that plays against the player.</summary>
public sealed record BotDetails
{
    public const string IdStart = "bot-";

    /// <summary>The id of the profile that defines how the bot plays.</summary>
    public string bot_profile { get; set; } = "";

    public string un { get; set; } = "";
    public string name { get; set; } = "";

    /// <summary>The file name of the bot's picture.</summary>
    public string profile_pic { get; set; } = "";

    /// <summary>A number that is made from the bot's name, so that it is always the same.</summary>
    public string user_id { get; set; } = "";

    /// <summary>Creates a bot. Depending on the configuration, players see its name and picture, or only a number.</summary>
    /// <param name="profile">The id of the profile that defines how the bot plays.</param>
    public static BotDetails Of(string name, RGMasterValues values, string profile = "")
    {
        var number = name.Aggregate(17, static (sum, letter) => (sum * 31 + letter) % 9000) + 1000;
        var id = number.ToString(CultureInfo.InvariantCulture);
        return new()
        {
            bot_profile = profile,
            un = IdOf(name),
            user_id = id,
            name = values.botChanges ? name : $"Player{id}",
            profile_pic = values.botChanges ? PictureOf(name) : "",
        };
    }

    /// <summary>Returns the user id of a bot. No player's id begins in the same way.</summary>
    public static string IdOf(string name) => $"{IdStart}{name}";

    /// <summary>Returns the file name of a bot's picture.</summary>
    public static string PictureOf(string name) => $"{name.ToLowerInvariant()}.svg";
}

public sealed record OpponentDetails
{
    public string opponent_ID { get; set; } = "";
    public string un { get; set; } = "";
    public string name { get; set; } = "";
}
