namespace Rimvale.Engine;

/// <summary>
/// A time provider for tests, so that they always run on the same day. Its time passes only with the host's frames and with
/// <see cref="Advance"/>.
/// </summary>
public sealed class SteppedTime(DateTimeOffset now) : TimeProvider
{
    DateTimeOffset _now = now.ToUniversalTime();
    TimeSpan _passed;

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override DateTimeOffset GetUtcNow() => _now;

    public override long GetTimestamp() => _passed.Ticks;

    public void Advance(TimeSpan time)
    {
        _now += time;
        _passed += time;
    }

    /// <summary>Sets the date and time, as when the system corrects its clock. No time passes.</summary>
    public void Set(DateTimeOffset now) => _now = now.ToUniversalTime();
}
