namespace Rimvale.Match;

/// <summary>The figures of a finished match, which the results screens show.</summary>
public sealed record GameEndParameters
{
    /// <summary>Match seconds, all rounds together.</summary>
    public float totalGameDuration { get; set; }

    /// <summary>The points of both sides.</summary>
    public int playerScore { get; set; }
    public int enemyScore { get; set; }

    // The same as the match showed it; in a tug of war, the bar's scores.
    public int localPlayerScore { get; set; }
    public int enemyPlayerScore { get; set; }
}
