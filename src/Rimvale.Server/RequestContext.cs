namespace Rimvale.Server;

/// <summary>What a request works with: the players, the game's configuration with all its prices and rules, and the time.</summary>
sealed class RequestContext(
    Players players, Secrets secrets, GameConfiguration configuration, DateTimeOffset now, ServerOptions options,
    Matchmaker matchmaker, LiveOutcomes outcomes)
{
    public Players Players => players;

    public SharedRecords SharedRecords => players.SharedRecords;

    public Secrets Secrets => secrets;

    public GameConfiguration Configuration => configuration;

    public RG_VDDataHolder Game => configuration.Game;

    /// <summary>The time where the server is, which also tells when weekends begin.</summary>
    public DateTimeOffset Now => now;

    public Matchmaker Matchmaker => matchmaker;

    public LiveOutcomes Outcomes => outcomes;

    public ServerOptions Options => options;
}
