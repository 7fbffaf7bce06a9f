using System.Globalization;

namespace Rimvale.Rules;

/// <summary>Whom a player shall play against, as the server answers it.</summary>
public sealed record PVPMatchMakingInfo
{
    /// <summary>The player's streak.</summary>
    public int actualStreak { get; set; }

    /// <summary>How many seconds the player waits for another one, before a simulated one comes.</summary>
    public int queue_limit { get; set; }

    /// <summary>Whether only a simulated one can come.</summary>
    public bool bot_override { get; set; }

    public BotDetails bot_details { get; set; } = new();

    /// <summary>Who waits already. Nobody does when the id is empty.</summary>
    public OpponentDetails opponent_details { get; set; } = new();

    /// <summary>The match's id, and the name of the room in which its players meet.</summary>
    public string matchMakeIdentifier { get; set; } = "";

    // Seconds since 1970: when the opponent came, and when this was answered.
    public string opponent_timestamp { get; set; } = "";
    public string timestamp { get; set; } = "";
}

/// <summary>A simulated opponent.</summary>
public sealed record BotDetails
{
    public const string IdStart = "bot-";

    /// <summary>The id of how it plays.</summary>
    public string bot_profile { get; set; } = "";

    public string un { get; set; } = "";
    public string name { get; set; } = "";

    /// <summary>The name of its picture's file.</summary>
    public string profile_pic { get; set; } = "";

    /// <summary>A number that is always the same for a name.</summary>
    public string user_id { get; set; } = "";

    /// <summary>Somebody simulated, as players get to know them: with a name and a face, or with nothing but a number.</summary>
    /// <param name="profile">The id of how it plays.</param>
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

    /// <summary>Under which id players know somebody who is simulated. None of them has such a one.</summary>
    public static string IdOf(string name) => $"{IdStart}{name}";

    /// <summary>The file with the picture of somebody who is simulated.</summary>
    public static string PictureOf(string name) => $"{name.ToLowerInvariant()}.svg";
}

public sealed record OpponentDetails
{
    public string opponent_ID { get; set; } = "";
    public string un { get; set; } = "";
    public string name { get; set; } = "";
}
