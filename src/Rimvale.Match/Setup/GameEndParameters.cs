namespace Rimvale.Match;

/// <summary>The duration and the scores of a match, for the results screens and the list of past matches.</summary>
public sealed record GameEndParameters
{
    /// <summary>The duration of all rounds together, in match seconds.</summary>
    public float totalGameDuration { get; set; }

    // The points of both sides.
    public int playerScore { get; set; }
    public int enemyScore { get; set; }

    // The scores that the match displayed: in a tug of war, those of the bar.
    public int localPlayerScore { get; set; }
    public int enemyPlayerScore { get; set; }
}
