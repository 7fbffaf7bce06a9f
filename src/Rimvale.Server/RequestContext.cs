namespace Rimvale.Server;

/// <summary>
/// The data and services with which a request works: the players, the game's configuration with all its prices and rules, the time and
/// more.
/// </summary>
sealed class RequestContext(
    Players players, Secrets secrets, GameConfiguration configuration, DateTimeOffset now, ServerOptions options,
    Matchmaker matchmaker, LiveOutcomes outcomes)
{
    public Players Players => players;

    public SharedRecords SharedRecords => players.SharedRecords;

    public Secrets Secrets => secrets;

    public GameConfiguration Configuration => configuration;

    public RG_VDDataHolder Game => configuration.Game;

    /// <summary>The server's local time. Quests use its UTC offset for players whose time zone is unknown.</summary>
    public DateTimeOffset Now => now;

    public Matchmaker Matchmaker => matchmaker;

    public LiveOutcomes Outcomes => outcomes;

    public ServerOptions Options => options;
}
