namespace Rimvale.Engine;

/// <summary>
/// The check whether the program stood still between two frames, so that the player was away: the computer slept, or Windows stopped the
/// game while the player held the title bar. Frames can also take long because the computer is slow. Then time must go on.
/// </summary>
sealed class StallDetector
{
    /// <summary>The maximum time between two frames that never counts as a stall.</summary>
    public static readonly TimeSpan LongestFrame = TimeSpan.FromSeconds(1);

    /// <summary>
    /// The minimum of <see cref="_usual"/>. Windows' clock advances in steps of about this length, so a shorter frame can seem to take no
    /// time at all.
    /// </summary>
    static readonly TimeSpan ShortestFrame = TimeSpan.FromMilliseconds(16);

    /// <summary>How many times longer than usual the time between two frames must be to count as a stall.</summary>
    const int Factor = 4;

    /// <summary>
    /// The time that a frame takes at the moment. It grows by at most <see cref="Factor"/> per frame, so a stall hardly changes it, while
    /// a few slow frames in a row do.
    /// </summary>
    TimeSpan _usual = ShortestFrame;

    /// <summary>Returns whether the program stood still before this frame. Call this once per frame.</summary>
    public bool IsStall(TimeSpan sinceLastFrame)
    {
        var longest = Factor * _usual;
        _usual = TimeSpan.FromTicks(Math.Clamp(sinceLastFrame.Ticks, ShortestFrame.Ticks, longest.Ticks));
        return sinceLastFrame > LongestFrame && sinceLastFrame > longest;
    }
}
