/*
 * Builds a flat, init-only snapshot of a Player, gathering values that are spread over the player,
 * its profile, its scores and its stats. Of reads them at the moment of the call, so numbers that
 * change on the player afterwards don't appear until it is called again. Since the properties are
 * required, a new one stops Of from compiling until it is set there too.
 */
namespace Rimvale.Server;

/// <summary>The part of a player's data that everybody may see.</summary>
sealed record PublicPlayer
{
    public required string id { get; init; }
    public required string userID { get; init; }
    public required string name { get; init; }
    public required string facebook_id { get; init; }
    public required string device_name { get; init; }
    public required int colour { get; init; }
    public required long coins { get; init; }
    public required long cash { get; init; }
    public required long trophies { get; init; }
    public required long matches_won { get; init; }
    public required long matches_lost { get; init; }
    /// <summary>
    /// Comes from continuous_games_won in the profile's stats, not from the property of the same
    /// name in SpecialStats.
    /// </summary>
    public required int streak_win_count { get; init; }
    public required string league_group { get; init; }
    public required long league_points { get; init; }
    /// <summary>
    /// Null is allowed here, but required still forces whoever creates the record to state it.
    /// </summary>
    public required LeagueWeek? league_ended { get; init; }

    /// <summary>How many courts the player has reached.</summary>
    public required int rooms { get; init; }

    /// <summary>The player's entry in leaderboards, as made by <see cref="Leaderboards.Describe(Player)"/>.</summary>
    public required string listed { get; init; }

    public static PublicPlayer Of(Player player) => new()
    {
        id = player.id,
        userID = player.userID,
        name = player.profile.name,
        facebook_id = player.profile.facebook_id,
        device_name = player.profile.device_name,
        colour = player.profile.profile_pic_colour,
        coins = player.profile.scores.coins,
        cash = player.profile.scores.cash,
        trophies = player.profile.scores.trophies,
        matches_won = player.profile.stats.matches_won,
        matches_lost = player.profile.stats.matches_lost,
        streak_win_count = player.profile.stats.continuous_games_won,
        league_group = player.league_group,
        league_points = player.league_points,
        league_ended = player.league_ended,
        rooms = player.rooms.Count,
        listed = Leaderboards.Describe(player),
    };
}
