namespace Rimvale.Engine.Tests;

public sealed class TimeScaleTests
{
    [Fact]
    public void The_other_freezes_and_time_factors_stay_in_effect_when_one_ends()
    {
        var scale = new TimeScale { Base = 1.5f };
        var slow = scale.Multiply(0.5f);
        var freeze = scale.Freeze();
        scale.Base = 2;
        Assert.Equal(0, scale.Value);

        freeze.Dispose();
        freeze.Dispose();
        Assert.Equal(1, scale.Value);
        slow.Dispose();
        Assert.Equal(2, scale.Value);
    }

    [Fact]
    public void A_very_long_frame_counts_fully_for_real_time_but_hardly_for_game_time()
    {
        using var host = new Host();
        host.Clock.Scale.Base = 2;
        host.Frame(10);
        Assert.Equal(10, host.Clock.RealNow);
        Assert.Equal(2 * Clock.LongestFrame, host.Clock.Now);
    }
}
