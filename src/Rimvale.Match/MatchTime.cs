namespace Rimvale.Match;

public static class MatchTime
{
    /// <summary>Converts match seconds to game seconds, the unit of animations and waits.</summary>
    public static float FromMatchSeconds(float matchSeconds) => matchSeconds * RimvaleConstants.timeScaleCorrection;
}
