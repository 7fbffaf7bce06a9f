using System.Text.Json.Serialization;

namespace Rimvale.Server;

/// <summary>
/// What belongs to no single player, such as a group of a league. Each kind is a record of its own, and has a line here with the name by which it is
/// stored.
/// </summary>
[JsonDerivedType(typeof(LeagueGroup), "leagueGroup")]
[JsonDerivedType(typeof(TournamentField), "tournamentField")]
[JsonDerivedType(typeof(Team), "team")]
abstract record SharedRecord
{
    /// <summary>What it is found by among those of its kind.</summary>
    public required string key { get; init; }

    /// <summary>When something happens to it by itself next, in seconds since 1970.</summary>
    public long due { get; set; } = long.MaxValue;

    /// <summary>
    /// Lets happen what has come due, to it and to its players. It is also called when the server starts and when its clock was set back: then there may be
    /// nothing to do, or <see cref="due"/> is too far away.
    /// </summary>
    public abstract void ApplyDue(RequestContext context);
}

[JsonSerializable(typeof(SharedRecord))]
sealed partial class SharedRecordFormat : JsonSerializerContext;
