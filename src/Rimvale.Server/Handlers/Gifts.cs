namespace Rimvale.Server;

/// <summary>The coins that friends give each other, once a day. Both need an account. The last gift stands with the friendship.</summary>
static class Gifts
{
    [GameStateQuery]
    static UpdateResult Send(World world, Player player, SendGiftRequest request)
    {
        if (FindFriends(world, player).FirstOrDefault(friend => friend.player.facebook_id == request.friendsFBIds) is not { } friend) return UpdateResult.Refused;
        Give(world, player, friend);
        return new();
    }

    [GameStateQuery]
    static Granted Accept(World world, Player player, AcceptGiftsRequest request)
    {
        var now = world.Now.ToUnixTimeSeconds();
        var givers = request.friendsFBIds.ToHashSet();
        // What was taken in another window, or has waited too long, brings nothing.
        var waiting = FindFriends(world, player).Where(friend => givers.Contains(friend.player.facebook_id) && GiftRules.IsRecent(friend.giftReceived, now)).ToList();
        foreach (var friend in waiting)
        {
            world.Players.File.Execute("UPDATE friends SET is_gift_taken = 1 WHERE player = $0 AND friend = $1", friend.player.id, player.id);
            Give(world, player, friend);
        }
        return waiting is [] ? new("") : Rewards.Grant(player, player.Unpack(world.Game, string.Join(',', waiting.Select(_ => GiftRules.GetContent(world.Game)))));
    }

    /// <summary>
    /// Gives a player the coins of a gift that waited in a friendship which is no more. In the one that takes its place it counts as given: an account that
    /// wanders between two games would give one each time.
    /// </summary>
    /// <param name="given">When it was given.</param>
    public static void HandOver(World world, string giver, string receiver, long given, bool isTaken)
    {
        var now = world.Now.ToUnixTimeSeconds();
        if (!GiftRules.IsRecent(given, now)) return;
        // One that waits there goes on waiting.
        world.Players.File.Execute(
            "UPDATE friends SET gift = max(gift, $2), is_gift_taken = is_gift_taken OR abs($3 - gift) >= $4 WHERE player = $0 AND friend = $1",
            giver, receiver, given, now, GiftRules.Period);
        if (!isTaken) world.Players.Find(receiver)?.owed.Add(OwedFor.FriendsGift, GiftRules.GetContent(world.Game));
    }

    static void Give(World world, Player player, Friendship friend)
    {
        var now = world.Now.ToUnixTimeSeconds();
        if (GiftRules.IsRecent(friend.giftSent, now)) return;
        world.Players.File.Execute("UPDATE friends SET gift = $2, is_gift_taken = 0 WHERE player = $0 AND friend = $1", player.id, friend.player.id, now);
        world.Players.File.WhenKept.Add(() => world.Players.Public.Teams.HasNews?.Invoke(friend.player.id));
    }

    static IEnumerable<Friendship> FindFriends(World world, Player player) =>
        Friends.Find(world, player.id).Where(friend => Friends.HaveAccounts(player, friend));
}
