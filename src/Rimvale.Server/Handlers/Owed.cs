namespace Rimvale.Server;

/// <summary>Gives players what waited for them.</summary>
static class Owed
{
    [GameStateQuery]
    static OwedTaken Take(World world, Player player, TakeOwedRequest request)
    {
        var rewards = player.owed.prizes.ConvertAll(prize => player.Unpack(world.Game, prize.reward, Challenges.GetMode(world.Game, prize)));
        player.owed.prizes = [];
        foreach (var reward in rewards) reward.GiveTo(player);
        return new(Answer.JsonText(rewards));
    }
}
