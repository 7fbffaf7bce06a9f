namespace Rimvale.Server;

/// <summary>The prizes that players are owed, for example because they didn't claim them in time.</summary>
static class Owed
{
    /// <summary>
    /// The maximum length of the rewards in a response, as JSON text. The response contains this text as a JSON string, which can be up to
    /// twice as long.
    /// </summary>
    const int LongestText = ResponseCache.Longest / 2;

    /// <summary>Gives the player as many of the prizes as fit into the response, the oldest first.</summary>
    [GameStateQuery]
    static OwedTaken Take(RequestContext context, Player player, TakeOwedRequest request)
    {
        var (rewards, length) = (new List<MatchRewards>(), 0);
        foreach (var prize in player.owed.prizes)
        {
            var reward = player.Unpack(context.Game, prize.reward, Challenges.GetMode(context.Game, prize));
            length += Answer.JsonText(reward).Length + 1;
            if (rewards is not [] && length > LongestText) break;
            rewards.Add(reward);
        }
        player.owed.prizes.RemoveRange(0, rewards.Count);
        foreach (var reward in rewards) reward.GiveTo(player);
        return new(Answer.JsonText(rewards));
    }
}
