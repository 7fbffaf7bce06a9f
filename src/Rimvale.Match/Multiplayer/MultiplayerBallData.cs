namespace Rimvale.Match;

/// <summary>The ball that a side plays a match with. The short names are those of match messages and logs.</summary>
public sealed record MultiplayerBallData
{
    /// <summary>The ball's id in the catalogue.</summary>
    public string? bID { get; set; }

    /// <summary>The ball's level, from 1.</summary>
    public int bL { get; set; }

    public BallPropertyData? bPD { get; set; }
}
