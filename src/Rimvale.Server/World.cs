namespace Rimvale.Server;

/// <summary>What a request works with: the players, the game's configuration with all its prices and rules, and the time.</summary>
sealed class World(DataFile file, Players players, GameConfiguration configuration, DateTimeOffset now)
{
    public DataFile File => file;

    public Players Players => players;

    public GameConfiguration Configuration => configuration;

    public RG_VDDataHolder Game => configuration.Game;

    public DateTimeOffset Now => now;
}
