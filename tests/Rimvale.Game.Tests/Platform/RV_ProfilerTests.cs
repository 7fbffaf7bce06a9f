namespace Rimvale.Game.Tests;

public sealed class RV_ProfilerTests
{
    [Fact]
    public void The_frame_rate_is_measured_over_the_last_second()
    {
        using var host = new Host(HostOptions.Headless);
        var profiler = host.Scenes.Persistent.Root.Add<RV_Profiler>();
        host.FrameRate = 50;
        host.RunFor(0.9f);
        Assert.Equal(0, profiler.CurrentFPS);
        host.RunFor(1);
        Assert.Equal(50, profiler.CurrentFPS, 0.1f);
        host.FrameRate = 20;
        host.RunFor(3);
        Assert.Equal(20, profiler.CurrentFPS, 0.1f);
    }
}
