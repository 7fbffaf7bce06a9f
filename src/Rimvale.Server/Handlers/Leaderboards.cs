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
        return new { leaderboardInfo = Answer.JsonText(new { users, usersRank = world.Players.Public.GetRank(player) }) };
    }

    /// <summary>The players of one's league by the points that they made in it.</summary>
    [GameStateQuery("getLeagueLeaderboard", Access = Access.Players)]
    static object GetLeague(World world, PublicPlayer player, int page, int limit)
    {
        var first = GetFirst(page, limit);
        var league = player.leagueId;
        var users = world.Players.Public.GetLeague(league, first, limit).Select((user, index) => Describe(user, first + index + 1, user.league_points));
        // An expiry of 0 is a league without an end.
        return new { leagueLbInfo = Answer.JsonText(new { users, leagueUniqueId = league, leagueExpiry = 0 }) };
    }

    static int GetFirst(int page, int limit) => page >= 1 && limit is >= 1 and <= LongestPage && page <= int.MaxValue / LongestPage
        ? (page - 1) * limit
        : throw new RequestException($"There is no page {page} of {limit} players; a page has at most {LongestPage}.");

    static object Describe(PublicPlayer player, int rank, long coins) => new
    {
        un = player.userID,
        user_id = player.userID,
        player.name,
        profileName = player.name,
        deviceName = player.device_name,
        facebookId = player.facebook_id,
        country = player.country_name,
        colour = player.profile_pic_colour,
        rank,
        coins = Text(coins),
        trophies = Text(player.trophies),
        level = Text(player.level_number),
        win_cnt = Text(player.matches_won),
        loss_cnt = Text(player.matches_lost),
        streak_cnt = Text(player.streak_win_count),
        lgid = player.leagueId,
        is_bot = "0",
    };

    static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);
}
