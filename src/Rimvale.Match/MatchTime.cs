namespace Rimvale.Match;

public static class MatchTime
{
    /// <summary>Match seconds as game seconds, in which motions and waits count.</summary>
    public static float FromMatchSeconds(float matchSeconds) => matchSeconds * RimvaleConstants.timeScaleCorrection;
}
