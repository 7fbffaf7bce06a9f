namespace Rimvale.Shared;

public static class HelperUtils
{
    /// <summary>At this time scale or below, delays are counted in real seconds, because game time hardly moves.</summary>
    const float SlowMotion = 0.2f;

    /// <summary>
    /// Calls a method once after a delay in game seconds, or in real seconds if the game nearly stands still when the delay begins.
    /// </summary>
    public static Routine CallAfter(this Component owner, float seconds, Action callback)
    {
        return owner.Run(Steps(owner.Clock.Scale.Value <= SlowMotion ? Wait.RealSeconds(seconds) : Wait.Seconds(seconds)));

        IEnumerator<Wait> Steps(Wait pause)
        {
            yield return pause;
            callback();
        }
    }
}
