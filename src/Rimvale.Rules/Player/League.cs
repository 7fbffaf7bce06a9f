namespace Rimvale.Rules;

/// <summary>The player's group in a weekly league, as the server sends it.</summary>
public sealed record League
{
    public List<User> users { get; set; } = [];

    /// <summary>The id of the group. Every week has new groups with new ids.</summary>
    public string leagueUniqueId { get; set; } = "";

    /// <summary>When the week ends, in seconds of the server's time.</summary>
    public long leagueExpiry { get; set; }

    /// <summary>The player's result in the last finished week in which they had points.</summary>
    public LeagueWeek? ended { get; set; }
}

/// <summary>A player's result in a finished week of a league.</summary>
/// <param name="group">The id of the player's group.</param>
/// <param name="players">The number of players in the group.</param>
public sealed record LeagueWeek(string group, int place, int players);

/// <summary>A player or bot in a leaderboard. Most numbers are sent as text.</summary>
public sealed record User
{
    /// <summary>The id of the player or bot.</summary>
    public string un { get; set; } = "";

    public string user_id { get; set; } = "";
    public string name { get; set; } = "";

    /// <summary>The rank in the list, from 1.</summary>
    public int rank { get; set; }

    /// <summary>The score that decides the rank, such as the week's league points.</summary>
    public string coins { get; set; } = "";

    public string trophies { get; set; } = "";
    public string level { get; set; } = "";
    public string win_cnt { get; set; } = "";
    public string loss_cnt { get; set; } = "";
    public string streak_cnt { get; set; } = "";

    /// <summary>The id of the player's league.</summary>
    public string lgid { get; set; } = "";

    /// <summary>"1" for a bot.</summary>
    public string is_bot { get; set; } = "";

    /// <summary>
    /// The file name of the player's picture. If the social account has no picture either, the game shows a ball in the player's colour.
    /// </summary>
    public string profile_pic { get; set; } = "";

    public int colour { get; set; }

    /// <summary>
    /// The id of the player's social account, or empty. If <see cref="profile_pic"/> is empty, the picture of this account is shown.
    /// </summary>
    public string facebookId { get; set; } = "";
}
