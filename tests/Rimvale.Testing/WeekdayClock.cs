using System.Diagnostics;

namespace Rimvale.Testing;

/// <summary>
/// A clock that runs at normal speed, but starts at noon on a Tuesday. So no day, week or month ends during a test, and weekend quests
/// never appear.
/// </summary>
public sealed class WeekdayClock : TimeProvider
{
    static readonly DateTimeOffset Noon = new(2027, 1, 5, 12, 0, 0, TimeSpan.Zero);

    readonly long _start = Stopwatch.GetTimestamp();

    WeekdayClock()
    {
    }

    /// <summary>The clock that all tests share, so that it runs on while a server restarts.</summary>
    public static WeekdayClock Running { get; } = new();

    public override DateTimeOffset GetUtcNow() => Noon + Stopwatch.GetElapsedTime(_start);
}
