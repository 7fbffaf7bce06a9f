using System.Globalization;

namespace Rimvale.Server;

/// <summary>The lists of the best players. Pages count from 1.</summary>
static class Leaderboards
{
    const int LongestPage = 100;

    /// <summary>All players by their trophies, and the place of the one who asks.</summary>
    [GameStateQuery("getGlobalLeaderboard", Access = Access.Players)]
    static object GetGlobal(World world, PublicPlayer player, int page, int limit)
    {
        var first = GetFirst(page, limit);
        var users = world.Players.Public.GetBest(first, limit).Select((user, index) => Describe(user, first + index + 1, user.coins));
        return new { leaderboardInfo = $"{{\"users\":[{string.Join(',', users)}],\"usersRank\":{world.Players.Public.GetRank(player)}}}" };
    }

    /// <summary>The players of one's league by the points that they made in it.</summary>
    [GameStateQuery("getLeagueLeaderboard", Access = Access.Players)]
    static object GetLeague(World world, PublicPlayer player, int page, int limit)
    {
        var first = GetFirst(page, limit);
        var league = player.leagueId;
        var users = world.Players.Public.GetLeague(league, first, limit).Select((user, index) => Describe(user, first + index + 1, user.league_points));
        // An expiry of 0 is a league without an end.
        return new { leagueLbInfo = $"{{\"users\":[{string.Join(',', users)}],\"leagueUniqueId\":{Answer.JsonText(league)},\"leagueExpiry\":0}}" };
    }

    static int GetFirst(int page, int limit) => page >= 1 && limit is >= 1 and <= LongestPage && page <= int.MaxValue / LongestPage
        ? (page - 1) * limit
        : throw new RequestException($"There is no page {page} of {limit} players; a page has at most {LongestPage}.");

    /// <summary>
    /// What the lists tell of a player wherever they stand, as the members of a JSON object. It is made once, for the lists are read far more
    /// often than a player changes.
    /// </summary>
    public static string Describe(Player player) => Answer.JsonText(new
    {
        un = player.userID,
        user_id = player.userID,
        player.profile.name,
        profileName = player.profile.name,
        deviceName = player.profile.device_name,
        facebookId = player.profile.facebook_id,
        country = player.profile.country_name,
        colour = player.profile.profile_pic_colour,
        trophies = Text(player.profile.scores.trophies),
        level = Text(player.profile.scores.level_number),
        win_cnt = Text(player.profile.stats.matches_won),
        loss_cnt = Text(player.profile.stats.matches_lost),
        streak_cnt = Text(player.specialStats.streak_win_count),
        lgid = player.specialStats.leagueId,
        is_bot = "0",
    })[1..^1];

    static string Describe(PublicPlayer player, int rank, long coins) =>
        string.Create(CultureInfo.InvariantCulture, $"{{{player.listed},\"rank\":{rank},\"coins\":\"{coins}\"}}");

    static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);
}
