namespace Rimvale.Game;

/// <summary>The figures of a finished match, which the results screens show.</summary>
public sealed record GameEndParameters
{
    /// <summary>Match seconds, all rounds together.</summary>
    public float totalGameDuration { get; set; }

    // In a tug of war these are the bar's scores.
    public int localPlayerScore { get; set; }
    public int enemyPlayerScore { get; set; }
}
