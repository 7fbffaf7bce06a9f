using System.Text.Json.Serialization;

namespace Rimvale.Server;

/// <summary>
/// A record that doesn't belong to a single player, such as a group of a league. Each kind is a type of its own, and needs an attribute
/// here with the name under which it is stored.
/// </summary>
[JsonDerivedType(typeof(LeagueGroup), "leagueGroup")]
[JsonDerivedType(typeof(TournamentField), "tournamentField")]
[JsonDerivedType(typeof(Team), "team")]
abstract record SharedRecord
{
    /// <summary>The key, which is unique among the records of the same kind.</summary>
    public required string key { get; init; }

    /// <summary>The time of the next change that happens without a request, in seconds since 1970.</summary>
    public long due { get; set; } = long.MaxValue;

    /// <summary>
    /// Applies all changes that are due to the record and its players. It is also called when the server starts and when the server's clock
    /// was set back. In these cases, there may be nothing to do, or <see cref="due"/> may be too late and must be corrected.
    /// </summary>
    public abstract void ApplyDue(RequestContext context);
}

[JsonSerializable(typeof(SharedRecord))]
sealed partial class SharedRecordFormat : JsonSerializerContext;
