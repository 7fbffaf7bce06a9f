namespace Rimvale.Server;

/// <summary>
/// The coins that friends can give each other once a day, if both have a social account. The last gift is saved with the friendship.
/// </summary>
static class Gifts
{
    [GameStateQuery]
    static UpdateResult Send(RequestContext context, Player player, SendGiftRequest request)
    {
        if (FindFriends(context, player).FirstOrDefault(friend => friend.player.facebook_id == request.friendsFBIds) is not { } friend)
            return UpdateResult.Refused;
        Give(context, player, friend);
        return new();
    }

    [GameStateQuery]
    static Granted Accept(RequestContext context, Player player, AcceptGiftsRequest request)
    {
        var now = context.Now.ToUnixTimeSeconds();
        var givers = request.friendsFBIds.ToHashSet();
        // Skip gifts that have waited too long or were already taken in another window.
        var waiting = FindFriends(context, player)
            .Where(friend => givers.Contains(friend.player.facebook_id) && GiftRules.IsRecent(friend.giftReceived, now)).ToList();
        foreach (var friend in waiting)
        {
            context.Players.File.Execute("UPDATE friends SET is_gift_taken = 1 WHERE player = $0 AND friend = $1",
                friend.player.id, player.id);
            Give(context, player, friend);
        }
        return waiting is []
            ? new("")
            : Rewards.Grant(player, player.Unpack(context.Game, string.Join(',', waiting.Select(_ => GiftRules.GetContent(context.Game)))));
    }

    /// <summary>
    /// Moves the last gift of a friendship that is merged into another one. If the receiver hasn't taken the gift yet, the coins are added
    /// to the prizes that the receiver is owed. The remaining friendship counts the gift as given. Otherwise, an account that moves back
    /// and forth between two saved games could give a gift after each move.
    /// </summary>
    /// <param name="given">When the gift was given, in seconds since 1970.</param>
    public static void HandOver(RequestContext context, string giver, string receiver, long given, bool isTaken)
    {
        var now = context.Now.ToUnixTimeSeconds();
        if (!GiftRules.IsRecent(given, now)) return;
        // If the remaining friendship has a recent gift of its own, the receiver can still take that gift, so don't mark it as taken.
        context.Players.File.Execute(
            "UPDATE friends SET gift = max(gift, $2), is_gift_taken = is_gift_taken OR abs($3 - gift) >= $4 WHERE player = $0 AND friend = $1",
            giver, receiver, given, now, GiftRules.Period);
        if (!isTaken) context.Players.Find(receiver)?.owed.Add(OwedFor.FriendsGift, GiftRules.GetContent(context.Game));
    }

    static void Give(RequestContext context, Player player, Friendship friend)
    {
        var now = context.Now.ToUnixTimeSeconds();
        if (GiftRules.IsRecent(friend.giftSent, now)) return;
        context.Players.File.Execute("UPDATE friends SET gift = $2, is_gift_taken = 0 WHERE player = $0 AND friend = $1",
            player.id, friend.player.id, now);
        context.Players.File.AfterCommit.Add(() => context.Players.Public.Teams.NotifyPlayer?.Invoke(friend.player.id));
    }

    static IEnumerable<Friendship> FindFriends(RequestContext context, Player player) =>
        Friends.Find(context, player.id).Where(friend => Friends.HaveAccounts(player, friend));
}
