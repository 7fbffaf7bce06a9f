namespace Rimvale.Rules;

/// <summary>
/// The matches that ended without the player, for example because their game was closed. Each is saved until the player has seen the
/// result.
/// </summary>
[SessionPart("getMissedMatches")]
public sealed record MissedMatches
{
    /// <summary>The maximum number of matches that are saved.</summary>
    const int Max = 10;

    public List<MissedMatch> matches { get; set; } = [];

    public void Add(MissedMatch match) => matches = [.. matches.TakeLast(Max - 1), match];
}

/// <param name="opponent">The opponent's name.</param>
/// <param name="face">The file name of the opponent's picture.</param>
/// <param name="coins">The coins that the player gained by the match. Negative if they lost some.</param>
/// <param name="trophies">The trophies that the player gained by the match. Negative if they lost some.</param>
public sealed record MissedMatch(string match_id, string opponent, string face, MissedEnd end, long coins = 0, long trophies = 0);

/// <summary>How a match ended. The numbers are saved with the players, so they must not change.</summary>
public enum MissedEnd
{
    Lost = 0,
    Won = 1,

    /// <summary>The match counts neither as won nor as lost.</summary>
    Void = 2,
}

/// <summary>A request that reports that the player has seen how a match ended.</summary>
[Update("seeMissedMatch")]
public sealed record SeeMissedMatchRequest(string match_id) : UpdateRequest;
