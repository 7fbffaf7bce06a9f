using System.Globalization;

namespace Rimvale.Server;

/// <summary>The friends from the social network who play too.</summary>
static class Friends
{
    /// <param name="fbids">Their social ids, joined by ",".</param>
    [GameStateQuery("getActiveFBFriendsProfile", Access = Access.Players)]
    static object GetProfiles(World world, string fbids)
    {
        var friends = fbids.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(world.Players.Find).OfType<Player>().Select(static friend => new
        {
            user_id = friend.userID,
            friend.profile.facebook_id,
            friend.profile.device_name,
            friend.profile.name,
            coins = Text(friend.profile.scores.coins),
            cash = Text(friend.profile.scores.cash),
            trophies = Text(friend.profile.scores.trophies),
            level = Text(friend.profile.scores.level_number),
            fbName = friend.profile.social_name,
            stage = friend.rooms.Count,
        });
        return new { fbFriendsProfile = Answer.JsonText(new { status = "success", fbFriendsProfile = friends }) };
    }

    static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);
}
