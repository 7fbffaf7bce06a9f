namespace Rimvale.Rules;

/// <summary>The matches that ended without the player, because their game or its line broke off. They wait until the player has heard of them.</summary>
[SessionPart("getMissedMatches")]
public sealed record MissedMatches
{
    /// <summary>So many are kept.</summary>
    const int Most = 10;

    public List<MissedMatch> matches { get; set; } = [];

    public void Add(MissedMatch match) => matches = [.. matches.TakeLast(Most - 1), match];
}

/// <param name="opponent">The opponent's name.</param>
/// <param name="face">The file with the opponent's face.</param>
/// <param name="coins">What was booked: what the player has more since, or less.</param>
/// <param name="trophies">The same.</param>
public sealed record MissedMatch(string match_id, string opponent, string face, MissedEnd end, long coins = 0, long trophies = 0);

/// <summary>How a match ended. The numbers are kept with the players.</summary>
public enum MissedEnd
{
    Lost = 0,
    Won = 1,

    /// <summary>It counts for nobody.</summary>
    Void = 2,
}

/// <summary>The player knows how a match ended.</summary>
[Update("seeMissedMatch")]
public sealed record SeeMissedMatchRequest(string match_id) : UpdateRequest;
