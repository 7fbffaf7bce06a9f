namespace Rimvale.Server;

/// <summary>The prizes that players are owed, for example because they didn't claim them in time.</summary>
static class Owed
{
    [GameStateQuery]
    static OwedTaken Take(RequestContext context, Player player, TakeOwedRequest request)
    {
        var rewards = player.owed.prizes.ConvertAll(prize =>
            player.Unpack(context.Game, prize.reward, Challenges.GetMode(context.Game, prize)));
        player.owed.prizes = [];
        foreach (var reward in rewards) reward.GiveTo(player);
        return new(Answer.JsonText(rewards));
    }
}
