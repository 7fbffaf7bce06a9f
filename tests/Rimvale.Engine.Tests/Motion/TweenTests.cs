/*
 * Drives tweens, sequences, timelines and curves through a real host and checks positions, angles
 * and callbacks at chosen moments. xUnit creates a new instance for each test case, so the host,
 * the object `_it` and the list `_calls` start fresh and `Dispose` ends the host afterwards. A
 * typical test starts a motion, lets time pass with `Frames`, and compares `_it` and `_calls` with
 * values worked out by hand. Time moves only through `Host.Frame`, so the results don't depend on
 * the real clock.
 */
namespace Rimvale.Engine.Tests;

public sealed class TweenTests : IDisposable
{
    readonly Host _host = new(new HostOptions { ThrowErrors = true });
    readonly SceneObject _it;
    readonly List<string> _calls = [];

    public TweenTests() => _it = _host.Scenes.Persistent.Root.Add("It");

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData(nameof(Easing.Linear))]
    [InlineData(nameof(Easing.InOutQuad))]
    [InlineData(nameof(Easing.OutCubic))]
    [InlineData(nameof(Easing.InCircular))]
    [InlineData(nameof(Easing.OutBack))]
    [InlineData(nameof(Easing.InOutBack))]
    [InlineData(nameof(Easing.OutBounce))]
    [InlineData(nameof(Easing.InOutBounce))]
    [InlineData(nameof(Easing.OutElastic))]
    [InlineData(nameof(Easing.InOutElastic))]
    public void Easings_go_from_0_to_1_without_jumps(string name)
    {
        // The method is looked up by name because attribute arguments can't be delegates. A
        // renamed easing still compiles thanks to `nameof`.
        var easing = typeof(Easing).GetMethod(name)!.CreateDelegate<Func<float, float>>();
        Assert.Equal(0, easing(0), 3);
        Assert.Equal(1, easing(1), 3);
        // A circular curve 1 - sqrt(1 - t²) rises by about 0.045 in its last step of 0.001, so a
        // limit much below 0.05 would reject steep but continuous easings. `Abs` is needed because
        // some easings swing back.
        for (var t = 0.001f; t <= 1; t += 0.001f)
            Assert.InRange(MathF.Abs(easing(t) - easing(t - 0.001f)), 0, 0.05f);
    }

    [Fact]
    public void A_tween_waits_for_its_delay_then_moves_and_calls_back_once()
    {
        _it.TweenPosition(new(10, 0), 1).Delay(0.5f).Then(() => _calls.Add("done"));
        // The tween starts at the position that the object has when the delay is over.
        _it.Position = new(2, 0);
        Frames(4);
        Assert.Equal(2, _it.Position.X, 3);
        // Now 1 s has passed, 0.5 s of it after the delay. The tween is halfway between 2 and 10,
        // which is 6.
        Frames(6);
        Assert.Equal(6, _it.Position.X, 3);
        Assert.Empty(_calls);
        Frames(9);
        Assert.Equal(10, _it.Position.X, 3);
        Assert.Equal(["done"], _calls);
    }

    [Fact]
    public void An_endless_tween_stays_precise_for_days()
    {
        const int FramesOfADay = (int)(86_400 / Clock.LongestFrame);
        _it.TweenRotation(90, 1).Loop();
        // The frames add up to whole rounds of 1 s, so the last 0.01 s alone decides the angle: 90
        // × 0.01 = 0.9. A running time summed up in a float would be too coarse for this after
        // four days.
        for (var i = 0; i < 4 * FramesOfADay; i++) _host.Frame(Clock.LongestFrame);
        _host.Frame(0.01f);
        Assert.Equal(0.9f, _it.Rotation, 0.01f);
    }

    [Fact]
    public void Tweens_can_go_back_and_forth_and_punches_end_where_they_began()
    {
        _it.TweenRotation(90, 0.4f).BackAndForth(2);
        _it.PunchPosition(new(5, 5), 0.6f);
        _it.ShakePosition(new(5, 5), 0.6f);
        // One direction takes 0.4 s, so the angle peaks now and is back at 0 after 0.8 s. The
        // punch and the shake overlap on the same position and are both over after 0.6 s.
        Frames(4);
        Assert.Equal(90, _it.Rotation, 3);
        Frames(5);
        Assert.Equal(0, _it.Rotation, 3);
        Assert.True(_it.Position.Length() < 1e-4f);
    }

    [Fact]
    public void An_object_that_is_punched_twice_returns_to_its_original_size()
    {
        _it.PunchScale(new(0.3f), 0.6f, swings: 2);
        Frames(2);
        Assert.NotEqual(1, _it.Scale.X, 3);
        // The second punch begins while the first still distorts the scale. If it took the current
        // scale as its base, the object would end at a wrong size.
        _it.PunchScale(new(0.3f), 0.6f, swings: 2);
        Frames(8);
        Assert.Equal(1, _it.Scale.X, 3);
    }

    [Fact]
    public void A_sequence_runs_its_steps_in_order_and_can_be_looped()
    {
        _it.Sequence()
            .Add(_it.TweenPosition(new(1, 0), 0.2f))
            .With(_it.TweenRotation(45, 0.1f).Then(() => _calls.Add("turned")))
            .Pause(0.2f)
            .Call(() => _calls.Add("called"))
            .Add(_it.TweenPosition(new(1, 1), 0.2f).Then(() => _calls.Add("arrived")))
            .Loop(2)
            .Then(() => _calls.Add("done"));

        // One round lasts 0.6 s: 0.2 s for the move with the turn beside it, 0.2 s of pause, then
        // 0.2 s for the second move. At 0.3 s the sequence is in the pause.
        Frames(3);
        Assert.Equal(new Vector2(1, 0), _it.Position);
        Assert.Equal(["turned"], _calls);
        Frames(2);
        Assert.Equal(new Vector2(1, 0.5f), Near(_it.Position));
        Assert.Equal(["turned", "called"], _calls);
        // At 0.7 s the second round is 0.1 s old. The first move replays from (0, 0), where it
        // began in the first round, and not from (1, 1), where that round ended.
        Frames(2);
        Assert.Equal(new Vector2(0.5f, 0), Near(_it.Position));
        Assert.Equal(["turned", "called", "arrived", "turned"], _calls);
        Frames(6);
        Assert.Equal(["turned", "called", "arrived", "turned", "called", "arrived", "done"], _calls);
    }

    [Fact]
    public void A_skipped_tween_calls_back_even_if_the_callback_is_added_afterwards()
    {
        var skipped = _it.TweenPosition(new(1, 0), 1);
        skipped.Finish();
        skipped.Then(() => _calls.Add("skipped"));
        var stopped = _it.TweenPosition(new(2, 0), 1);
        stopped.Stop();
        stopped.Then(() => _calls.Add("stopped"));
        Frames(20);
        Assert.Equal(["skipped"], _calls);
    }

    [Fact]
    public void Tweens_end_when_their_object_is_destroyed_but_not_when_it_is_switched_off()
    {
        _it.TweenPosition(new(1, 0), 0.1f).Then(() => _calls.Add("moved"));
        _it.IsOn = false;
        Frames(2);
        Assert.Equal(["moved"], _calls);

        _it.TweenPosition(new(2, 0), 0.1f).Then(() => _calls.Add("never"));
        // The sequence belongs to the root, which lives on, but its tween belongs to `_it`.
        // Destroying `_it` must silence that tween too.
        _host.Scenes.Persistent.Root.Sequence().Add(_it.TweenRotation(90, 0.1f).Then(() => _calls.Add("never in a sequence")));
        _it.DestroyNow();
        Frames(3);
        Assert.Equal(["moved"], _calls);
    }

    [Fact]
    public void A_timeline_makes_all_its_calls_in_a_long_frame_and_while_its_object_is_switched_off()
    {
        var timelines = _it.Add(new Timelines()).Add("open", new Timeline(1)
            .Rotation(_it, (0, 0), (0.5f, 90), (1, 0))
            .Call(0, () => _calls.Add("begin"))
            .Call(0.7f, () => _calls.Add("creak"))
            .Call(1, () => _calls.Add("bang")));

        timelines.Play("open");
        Frames(5);
        Assert.Equal(90, _it.Rotation, 2);
        Assert.Equal(["begin"], _calls);
        _it.IsOn = false;
        _host.Clock.Scale.Base = 4;
        // With a scale of 4, this frame lasts 1 s of game time and leads from 0.5 to beyond the
        // end at 1. Both remaining calls fall into it and must come in order.
        Frames(1, 0.25f);
        Assert.Equal(["begin", "creak", "bang"], _calls);
        Assert.Null(timelines.Playing);
    }

    [Fact]
    public void A_curve_passes_through_its_points_and_stays_between_them()
    {
        var curve = new Curve((0, 0), (0.2f, 1), (0.6f, 1), (1, 0.5f));
        Assert.Equal(1, curve.At(0.2f), 4);
        Assert.Equal(0.5f, curve.At(2), 4);
        // The two neighbouring points of height 1 would tempt a smooth curve to overshoot between
        // them. The extra 0.0001 allows for rounding.
        for (var t = 0f; t < 1; t += 0.01f) Assert.InRange(curve.At(t), 0, 1.0001f);
    }

    void Frames(int count, float seconds = 0.1f)
    {
        for (var i = 0; i < count; i++) _host.Frame(seconds);
    }

    /// <summary>
    /// Rounds to three decimals so that vectors can be compared exactly despite small float errors.
    /// </summary>
    static Vector2 Near(Vector2 it) => new(MathF.Round(it.X, 3), MathF.Round(it.Y, 3));
}
