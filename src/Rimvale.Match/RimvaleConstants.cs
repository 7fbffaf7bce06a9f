namespace Rimvale.Match;

public static class RimvaleConstants
{
    /// <summary>
    /// How much faster than real time a match runs: game seconds in a match second. A match second is a real second while nothing
    /// slows or hurries the match.
    /// </summary>
    public const float timeScaleCorrection = 1.5f;
}
