namespace Rimvale.Match;

public static class RimvaleConstants
{
    /// <summary>
    /// The number of game seconds in a match second. A match second is as long as a real second, unless something slows down or speeds up
    /// the match.
    /// </summary>
    public const float timeScaleCorrection = 1.5f;
}
