using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Server;

/// <summary>The players' friends. Those of whom both have a social account are friends there too.</summary>
static class Friends
{
    /// <summary>Makes friends of the player and who gave them a link. Who opens their own link stays as they are.</summary>
    /// <param name="friendName">Who gave the link.</param>
    /// <param name="code">The code in it, a <see cref="FriendLink"/>.</param>
    [RestCall(RestCallAttribute.Game + "/users/addFriend.json", Changes = true)]
    static object Add(World world, Player player, string friendName, string code)
    {
        var friend = world.Players.Public.Get(friendName);
        if (world.Secrets.Find(friend.id) is not { } secret
            || !CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(FriendLink.MakeCode(secret)), Encoding.UTF8.GetBytes(code)))
            throw new RequestException($"This is no link of {friend.name}'s.", StatusCodes.Status403Forbidden);
        if (friend.id != player.id)
            world.Players.File.Execute("INSERT INTO friends (player, friend) VALUES ($0, $1), ($1, $0) ON CONFLICT DO NOTHING", player.id, friend.id);
        return new { status = "success" };
    }

    [RestCall(RestCallAttribute.Game + "/clans/userFriends.json")]
    static object GetAll(World world, Player player)
    {
        var friends = Find(world, player.id).ToLookup(friend => friend.facebook_id is not "" && player.profile.facebook_id is not "", static friend => new
        {
            username = friend.userID,
            facebookId = friend.facebook_id,
            profileName = friend.name,
            deviceName = friend.device_name,
            trophies = Text(friend.trophies),
            stage = friend.rooms,
        });
        return new { status = "success", friendsCount = friends[true].Count() + friends[false].Count(), activefriends = friends[true], nonFBfriends = friends[false] };
    }

    /// <param name="id">The player's lasting id.</param>
    public static IEnumerable<PublicPlayer> Find(World world, string id) =>
        world.Players.File.Read("SELECT friend FROM friends WHERE player = $0", static row => row.GetString(0), id).Select(world.Players.Public.Find).OfType<PublicPlayer>();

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
