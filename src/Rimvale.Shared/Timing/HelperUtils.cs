namespace Rimvale.Shared;

public static class HelperUtils
{
    /// <summary>How slow game time may run for a short pause still to be counted in it.</summary>
    const float SlowMotion = 0.2f;

    /// <summary>Calls back once after some seconds: of game time, unless the game nearly stands still.</summary>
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
