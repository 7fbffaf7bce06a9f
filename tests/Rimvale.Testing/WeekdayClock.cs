using System.Diagnostics;

namespace Rimvale.Testing;

/// <summary>
/// Runs as the real clock does, but from noon of a Tuesday on. So no day, week or month ends during a test, and quests that come only at weekends never do.
/// </summary>
public sealed class WeekdayClock : TimeProvider
{
    static readonly DateTimeOffset Noon = new(2027, 1, 5, 12, 0, 0, TimeSpan.Zero);

    readonly long _start = Stopwatch.GetTimestamp();

    WeekdayClock()
    {
    }

    /// <summary>The one of all tests, which goes on when a server starts again.</summary>
    public static WeekdayClock Running { get; } = new();

    public override DateTimeOffset GetUtcNow() => Noon + Stopwatch.GetElapsedTime(_start);
}
