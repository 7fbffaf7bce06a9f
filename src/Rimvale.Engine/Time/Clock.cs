namespace Rimvale.Engine;

/// <summary>The time of the running game. Game time follows <see cref="Scale"/>, real time doesn't.</summary>
public sealed class Clock(TimeProvider wallClock)
{
    /// <summary>Game time never moves further than this in one frame, so that a stall doesn't throw the game forward.</summary>
    public const float LongestFrame = 1 / 4f;

    public TimeScale Scale { get; } = new();

    /// <summary>Game seconds since the last frame.</summary>
    public float Delta { get; private set; }

    /// <summary>Real seconds since the last frame.</summary>
    public float RealDelta { get; private set; }

    /// <summary>Game seconds since the start.</summary>
    public double Now { get; private set; }

    /// <summary>Real seconds since the start.</summary>
    public double RealNow { get; private set; }

    public long Frame { get; private set; }

    /// <summary>The date and time outside of the game.</summary>
    public DateTimeOffset UtcNow => wallClock.GetUtcNow();

    internal void Advance(float realSeconds)
    {
        RealDelta = realSeconds;
        Delta = Math.Min(realSeconds, LongestFrame) * Scale.Value;
        RealNow += RealDelta;
        Now += Delta;
        Frame++;
    }
}
