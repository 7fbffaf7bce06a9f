namespace Rimvale.Match;

/// <summary>A ball that will be made at a spot of the court.</summary>
public sealed class ScheduledBall
{
    /// <summary>Whether a card adds seconds to the wait, so that the loading ring has another colour.</summary>
    public bool requiresLoadingAnimation { get; set; }

    public required MatchSide Side { get; init; }

    /// <summary>The zone: 1, 2 or 3.</summary>
    public int pointArea { get; set; }

    public Vector2 areaPos { get; set; }

    /// <summary>Match seconds until the ball is made.</summary>
    public float secondsToMake { get; set; }

    public bool isFulfilled { get; set; }
    public bool cancelled { get; set; }

    public void UpdateWithDelta(float gameSeconds) => secondsToMake -= gameSeconds / RimvaleConstants.timeScaleCorrection;

    /// <summary>Returns true once, when it is time to make the ball.</summary>
    public bool ShouldFulfilSchedule()
    {
        if (!IsStillScheduled() || secondsToMake > 0) return false;
        isFulfilled = true;
        return true;
    }

    public bool IsStillScheduled() => !isFulfilled && !cancelled;
}
