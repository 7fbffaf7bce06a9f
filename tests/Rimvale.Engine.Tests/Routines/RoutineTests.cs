/*
 * Checks when routines go on after a wait and how they end. The tests start iterators on an owner
 * object, advance the host frame by frame and read the order of events from _log, to which the
 * iterators write. The shared host throws errors, so the test of a failing wait makes a host of
 * its own.
 */
namespace Rimvale.Engine.Tests;

public sealed class RoutineTests : IDisposable
{
    readonly Host _host = new(new HostOptions { ThrowErrors = true });
    readonly List<string> _log = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Each_kind_of_wait_in_a_routine_has_the_right_duration()
    {
        _host.Clock.Scale.Base = 0.5f;
        var owner = _host.Scenes.Persistent.Root;
        _host.Routines.Start(owner, Steps());
        // Start runs the routine up to its first wait at once, before any frame.
        Assert.Equal(["begun"], _log);

        var frames = new List<long>();
        for (var i = 0; i < 12; i++)
        {
            var known = _log.Count;
            _host.Frame(0.1f);
            // Notes the number of a frame in which the routine got further.
            if (_log.Count > known) frames.Add(_host.Clock.Frame);
        }
        Assert.Equal(["begun", "next", "game time", "real time", "other"], _log);
        // 0.2 game seconds are four frames of 0.1 s at half speed, 0.2 real seconds are two.
        Assert.Equal([1, 5, 7, 10], frames);

        IEnumerator<Wait> Steps()
        {
            _log.Add("begun");
            yield return Wait.NextFrame;
            _log.Add("next");
            // Slightly below 0.2, so that rounding in the sum of four times 0.05 can't cost a
            // fifth frame.
            yield return Wait.Seconds(0.199f);
            _log.Add("game time");
            yield return Wait.RealSeconds(0.199f);
            _log.Add("real time");
            // The inner routine starts in frame 7, passes its two waits in frames 8 and 9 and ends
            // with frame 9, so this one goes on in frame 10.
            yield return Wait.For(_host.Routines.Start(owner, Other()));
            _log.Add("other");
        }

        static IEnumerator<Wait> Other()
        {
            yield return Wait.NextFrame;
            yield return Wait.NextFrame;
            yield return Wait.FrameEnd;
        }
    }

    [Fact]
    public void A_wait_that_fails_only_ends_its_own_routine()
    {
        // ThrowErrors isn't set here, so the exception ends the failing routine without leaving
        // Frame.
        using var host = new Host(new HostOptions());
        var failing = host.Routines.Start(host.Scenes.Persistent.Root, Steps(() => throw new InvalidOperationException("on purpose")));
        var other = host.Routines.Start(host.Scenes.Persistent.Root, Steps(() => true));
        host.Frame(0.1f);
        Assert.True(failing.IsDone);
        Assert.True(other.IsDone);
        Assert.Equal(["went on"], _log);

        IEnumerator<Wait> Steps(Func<bool> condition)
        {
            yield return Wait.Until(condition);
            _log.Add("went on");
        }
    }

    [Theory]
    [InlineData("destroyed")]
    [InlineData("switched off and on")]
    [InlineData("stopped")]
    public void A_routine_ends_silently_with_its_owner(string how)
    {
        var owner = _host.Scenes.Persistent.Root.Add("Owner");
        var routine = _host.Routines.Start(owner, Steps());
        switch (how)
        {
            case "destroyed":
                owner.DestroyNow();
                break;
            case "stopped":
                routine.Stop();
                break;
            default:
                // No frame runs in between: switching the owner off is enough to end the routine,
                // and switching it on doesn't revive it.
                owner.IsOn = false;
                owner.IsOn = true;
                break;
        }
        // Gives the routine the chance to go on wrongly, which would add "went on" to the log.
        _host.Frame(0.1f);
        _host.Frame(0.1f);

        Assert.True(routine.IsDone);
        Assert.Equal(["left"], _log);

        IEnumerator<Wait> Steps()
        {
            try
            {
                yield return Wait.NextFrame;
                _log.Add("went on");
            }
            finally
            {
                // Also runs when the routine is ended at its wait, because disposing of an
                // iterator runs its finally blocks. The log must hold this entry exactly once.
                _log.Add("left");
            }
        }
    }
}
