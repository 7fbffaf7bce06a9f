using System.Globalization;

namespace Rimvale.Server;

/// <summary>The friends from the social network who play too.</summary>
static class Friends
{
    /// <param name="fbids">Their social ids, joined by ",".</param>
    [GameStateQuery("getActiveFBFriendsProfile", Access = Access.Players)]
    static object GetProfiles(World world, string fbids)
    {
        var friends = fbids.Split(',', StringSplitOptions.RemoveEmptyEntries).Distinct().Select(world.Players.Public.Find).OfType<PublicPlayer>().Select(static friend => new
        {
            user_id = friend.userID,
            friend.facebook_id,
            friend.device_name,
            friend.name,
            coins = Text(friend.coins),
            cash = Text(friend.cash),
            trophies = Text(friend.trophies),
            level = Text(friend.level_number),
            fbName = friend.social_name,
            stage = friend.rooms,
        });
        return new { fbFriendsProfile = Answer.JsonText(new { status = "success", fbFriendsProfile = friends }) };
    }

    static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);
}
