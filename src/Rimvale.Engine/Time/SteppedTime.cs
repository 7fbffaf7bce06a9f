namespace Rimvale.Engine;

/// <summary>A time provider that stands still until <see cref="Advance"/> is called, so that a test always runs on the same day.</summary>
public sealed class SteppedTime(DateTimeOffset now) : TimeProvider
{
    DateTimeOffset _now = now.ToUniversalTime();

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public override DateTimeOffset GetUtcNow() => _now;

    public void Advance(TimeSpan time) => _now += time;
}
