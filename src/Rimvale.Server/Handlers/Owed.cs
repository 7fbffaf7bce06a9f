namespace Rimvale.Server;

/// <summary>Gives players what waited for them.</summary>
static class Owed
{
    [GameStateQuery]
    static Granted Take(World world, Player player, TakeOwedRequest request)
    {
        var rewards = player.Unpack(world.Game, player.owed.rewards);
        player.owed = new();
        return Rewards.Grant(player, rewards);
    }
}
