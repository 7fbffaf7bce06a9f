namespace Rimvale.Engine;

/// <summary>The time of the running game. Game time follows <see cref="Scale"/>, real time doesn't.</summary>
public sealed class Clock(TimeProvider wallClock)
{
    /// <summary>
    /// In game time, a longer frame only counts as this many seconds, so that the game doesn't jump ahead after a stall.
    /// </summary>
    public const float LongestFrame = 1 / 4f;

    public TimeScale Scale { get; } = new();

    /// <summary>Game seconds since the last frame.</summary>
    public float Delta { get; private set; }

    /// <summary>Real seconds since the last frame.</summary>
    public float RealDelta { get; private set; }

    /// <summary>Game seconds since the start.</summary>
    public double Now { get; private set; }

    /// <summary>Real seconds since the start, without those that the game spent in the background.</summary>
    public double RealNow { get; private set; }

    public long Frame { get; private set; }

    /// <summary>The real date and time.</summary>
    public DateTimeOffset UtcNow => wallClock.GetUtcNow();

    /// <summary>
    /// The time since a fixed moment, for measuring how long the player was away. It also counts the time that the game spends in the
    /// background and the computer's sleep. Unlike <see cref="UtcNow"/>, it doesn't jump when the system corrects its date and time.
    /// </summary>
    public TimeSpan MonotonicNow => wallClock.GetElapsedTime(0);

    internal void Advance(float realSeconds)
    {
        // In tests, time only passes with the frames.
        (wallClock as SteppedTime)?.Advance(TimeSpan.FromSeconds(RealNow + realSeconds) - TimeSpan.FromSeconds(RealNow));
        RealDelta = realSeconds;
        Delta = Math.Min(realSeconds, LongestFrame) * Scale.Value;
        RealNow += RealDelta;
        Now += Delta;
        Frame++;
    }
}
