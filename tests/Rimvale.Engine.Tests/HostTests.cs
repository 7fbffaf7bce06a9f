/*
 * Checks the life cycle of a host: which components hear that the game pauses, resumes and quits,
 * and how time passes without a window. Two witnesses write to one shared list, so a single
 * comparison covers the order, the repeated calls and the component that is off.
 */
namespace Rimvale.Engine.Tests;

public sealed class HostTests : IDisposable
{
    readonly SteppedTime _wall = new(DateTimeOffset.UnixEpoch);
    readonly Host _host;
    readonly List<string> _heard = [];

    public HostTests()
    {
        _host = new Host(HostOptions.Headless with { WallClock = _wall });
        _host.Scenes.Persistent.Root.Add("On").Add(new Witness(_heard, "on"));
        _host.Scenes.Persistent.Root.Add("Off").Add(new Witness(_heard, "off")).IsOn = false;
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Active_components_are_notified_when_the_game_pauses_resumes_and_ends()
    {
        _host.Pause();
        _wall.Advance(TimeSpan.FromSeconds(25));
        // The system corrects its clock in the meantime.
        _wall.Set(DateTimeOffset.UnixEpoch.AddDays(1));
        // A repeated pause must neither notify again nor restart the measured absence. The result
        // is 25 seconds and not the 86,400 between the two clock readings.
        _host.Pause();
        _host.Resume();
        _host.Resume();
        _host.Quit();
        _host.Quit();
        Assert.Equal(["on paused", "on resumed after 25", "on quitting"], _heard);
    }

    [Fact]
    public void A_host_without_a_window_follows_the_frame_rate_and_times_out()
    {
        _host.FrameRate = 30;
        _host.RunFor(2);
        Assert.Equal(60, _host.Clock.Frame);
        Assert.Equal(2, _host.Clock.Now, 1e-3);
        Assert.Equal(2, (_host.Clock.UtcNow - DateTimeOffset.UnixEpoch).TotalSeconds, 1e-3);

        // Now stands still at 2, so the condition can't come true. The limit must therefore count
        // time that the scale doesn't stop.
        _host.Clock.Scale.Base = 0;
        Assert.Throws<TimeoutException>(() => _host.RunUntil(() => _host.Clock.Now > 3, atMost: 5));
    }

    sealed class Witness(List<string> heard, string name) : Component
    {
        protected override void OnPaused() => heard.Add($"{name} paused");

        protected override void OnResumed(TimeSpan away) => heard.Add($"{name} resumed after {away.TotalSeconds}");

        protected override void OnQuitting() => heard.Add($"{name} quitting");
    }
}
