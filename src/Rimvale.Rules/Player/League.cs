namespace Rimvale.Rules;

/// <summary>The player's group of a weekly league, as the server tells it.</summary>
public sealed record League
{
    public List<User> users { get; set; } = [];

    /// <summary>The group of another week has another id.</summary>
    public string leagueUniqueId { get; set; } = "";

    /// <summary>When the week ends, in seconds of the server's time.</summary>
    public long leagueExpiry { get; set; }

    /// <summary>The last week in which the player had points.</summary>
    public LeagueWeek? ended { get; set; }
}

/// <summary>How a week has ended for a player.</summary>
/// <param name="group">The id of their group.</param>
/// <param name="players">How many were in it.</param>
public sealed record LeagueWeek(string group, int place, int players);

/// <summary>A player as the lists of players tell of them. Numbers travel as texts.</summary>
public sealed record User
{
    /// <summary>The id that the player's own game knows them by.</summary>
    public string un { get; set; } = "";

    public string user_id { get; set; } = "";
    public string name { get; set; } = "";

    /// <summary>The place in the list, from 1.</summary>
    public int rank { get; set; }

    /// <summary>What the places go by: the points of a league's week, for instance.</summary>
    public string coins { get; set; } = "";

    public string trophies { get; set; } = "";
    public string level { get; set; } = "";
    public string win_cnt { get; set; } = "";
    public string loss_cnt { get; set; } = "";
    public string streak_cnt { get; set; } = "";

    /// <summary>The id of their league.</summary>
    public string lgid { get; set; } = "";

    /// <summary>"1" for those who are simulated.</summary>
    public string is_bot { get; set; } = "";

    /// <summary>The name of their picture's file. Who has none shows a ball in their colour.</summary>
    public string profile_pic { get; set; } = "";

    public int colour { get; set; }

    /// <summary>The id of their account, which has a face too; empty without one.</summary>
    public string facebookId { get; set; } = "";
}
