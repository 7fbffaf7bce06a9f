using System.Diagnostics;

namespace Rimvale.Engine.Tests;

public class SystemTimeTests
{
    [Fact]
    public void Timestamps_measure_real_time()
    {
        // Windows updates this clock only 64 times per second.
        const double Tolerance = 0.02;
        var (time, watch) = (new SystemTime(), Stopwatch.StartNew());
        var start = time.GetTimestamp();
        Thread.Sleep(100);
        Assert.InRange(time.GetElapsedTime(start).TotalSeconds, 0.1 - Tolerance, watch.Elapsed.TotalSeconds + Tolerance);
    }
}
