/*
 * Drives a PhysicsWorld by hand and checks where a ball ends up after bounces, in free flight and
 * near a hoop. The constructor puts the world under the persistent root, and the tests throw balls
 * with Throw. They advance time either by calling the world's Step directly, or through Frame,
 * which turns frames of a chosen length into fixed steps and keeps the remainder in _unstepped.
 * That remainder is carried from one call of Frame to the next, so a test that compares throws has
 * to reset it.
 */
namespace Rimvale.Engine.Tests;

/// <summary>Tests of the physics on which the flight of a thrown ball depends.</summary>
public sealed class FlightTests : IDisposable
{
    const float Step = 0.0167f;

    readonly Host _host = new(new HostOptions { ThrowErrors = true });
    readonly PhysicsWorld _world;
    /// <summary>
    /// Host time that no physics step has covered yet. After Frame it is at least 0 and less than
    /// Step.
    /// </summary>
    float _unstepped;

    public FlightTests() => _world = Root.Add(new PhysicsWorld { Gravity = new(0, -15) });

    SceneObject Root => _host.Scenes.Persistent.Root;

    public void Dispose() => _host.Dispose();

    public static TheoryData<float, float, float, bool> FastThrows()
    {
        // Gives 3 * 2 * 3 * 2 = 36 cases. At speed 70 a ball moves 70 * 0.0167 = 1.17 units in a
        // step, far more than the 0.02 of the board, so a check of the end positions alone would
        // miss the hit.
        var throws = new TheoryData<float, float, float, bool>();
        foreach (var frame in new[] { 1 / 30f, 1 / 60f, 1 / 144f })
            foreach (var radius in new[] { 0.35f, 0.05f })
                foreach (var speed in new[] { 40f, 55, 70 })
                {
                    throws.Add(frame, radius, speed, true);
                    throws.Add(frame, radius, speed, false);
                }
        return throws;
    }

    [Theory]
    [MemberData(nameof(FastThrows))]
    public void A_fast_ball_never_passes_through_a_thin_board_or_a_rim_edge(float frame, float radius, float speed, bool isBoard)
    {
        // Without gravity the ball stays on the line y = 0 and meets the middle of the target at x
        // = 0.
        _world.Gravity = default;
        var target = Root.Add("Target");
        if (isBoard) target.Add(new BoxCollider { Size = new(0.02f, 4), Bounce = 0.5f });
        else target.Add(new CircleCollider { Radius = 0.05f, Bounce = 0.5f });

        // Throw from many distances, so that physics steps end before, in and behind the target.
        for (var start = 3f; start < 4.5f; start += 0.11f)
        {
            var ball = Throw(new(-start, 0), new(speed, 0), radius);
            for (var time = 0f; time < 0.5f; time += frame)
            {
                Frame(frame);
                Assert.True(ball.Object.Position.X < 0, $"The ball passed through the target from {start}.");
            }
            // With a bounce of 0.5 the ball should return at about half its speed. The limit of a
            // third leaves some tolerance, but still fails if the ball merely stops at the target
            // or creeps back.
            Assert.True(ball.Velocity.X < -speed / 3);
            ball.Object.DestroyNow();
        }
    }

    [Fact]
    public void A_ball_in_free_flight_follows_the_ballistic_formula()
    {
        var (from, velocity) = (new Vector2(2, -1), new Vector2(-6, 12));
        var ball = Throw(from, velocity);
        for (var steps = 1; steps <= 120; steps++)
        {
            _world.Step(Step);
            var time = steps * Step;
            // Each step changes the velocity before the position, so after n steps gravity has
            // added g * Step² * n(n + 1) / 2, which equals g * time * (time + Step) / 2. After the
            // first step that is a full g * Step², not half of it as in the continuous formula.
            var expected = from + velocity * time + _world.Gravity * (time * (time + Step) / 2);
            Assert.True(Vector2.Distance(expected, ball.Object.Position) < 0.001f);
        }
    }

    [Fact]
    public void The_same_throw_takes_the_same_path_at_every_frame_rate()
    {
        var paths = new List<Vector2[]>();
        // 1/60 occurs twice, to show that a throw also repeats exactly at an unchanged rate.
        foreach (var frame in new[] { 1 / 30f, 1 / 60f, 1 / 60f, 1 / 144f })
        {
            var hoop = AddHoop(Root);
            var ball = Throw(new(0, -1), new(-6.3f, 11.6f));
            ball.Spin = 170;
            // Positions are taken right after a step, before Interpolate, since interpolated
            // places depend on the frame rate. A frame of 1/30 s can run two steps and overshoot
            // 300 entries, hence the Take below.
            var path = new List<Vector2>();
            while (path.Count < 300) Frame(frame, () => path.Add(ball.Object.Position));
            paths.Add([.. path.Take(300)]);
            ball.Object.DestroyNow();
            hoop.DestroyNow();
            // The next throw must begin with no time left over, or its steps would fall into other
            // frames.
            _unstepped = 0;
        }
        Assert.All(paths, path => Assert.Equal(paths[0], path));
        // Equal paths would prove little if the ball missed the hoop, so one place must be close
        // to the front edge at x = -7.2 + 1.53 = -5.67.
        Assert.Contains(paths[0], place => place.X < -4.5f && place.Y > 1.5f);
    }

    [Fact]
    public void A_flight_past_the_hoop_allocates_nothing()
    {
        AddHoop(Root);
        var ball = Throw(new(0, -1), new(-3, 12));
        // The first steps may allocate while things are set up, so they run before the
        // measurement.
        for (var i = 0; i < 20; i++) _world.Step(Step);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 60; i++)
        {
            _world.Step(Step);
            _world.Interpolate(0.5f);
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        // After 80 steps the ball has moved only 3 * 80 * 0.0167 = 4 units to the left, so it is
        // still short of the rim.
        Assert.Empty(ball.Object.Get<Collider>().Touching);
    }

    /// <summary>Adds a board, a rim with two edges and a floor, like those of a match.</summary>
    static SceneObject AddHoop(SceneObject parent)
    {
        var hoop = parent.Add("Hoop");
        hoop.Position = new(-7.2f, 1.75f);
        var back = hoop.Add("Back");
        back.Rotation = 13.63f;
        back.Add(new BoxCollider { Size = new(0.14f, 0.13f), Bounce = 0.5f });
        var front = hoop.Add("Front");
        front.Position = new(1.53f, 0);
        front.Add(new CircleCollider { Radius = 0.05f, Bounce = 0.5f });
        hoop.Add("Board").Add(new BoxCollider { Size = new(0.1f, 2), Offset = new(-0.3f, 0.8f), Bounce = 0.5f });
        var floor = hoop.Add("Floor");
        // Relative to the hoop: 7.2 cancels the hoop's x, and the top of the floor is at 1.75 - 6
        // + 0.5 = -3.75.
        floor.Position = new(7.2f, -6);
        floor.Add(new BoxCollider { Size = new(30, 1) });
        return hoop;
    }

    Body Throw(Vector2 from, Vector2 velocity, float radius = 0.35f)
    {
        var ball = Root.Add("Ball");
        ball.Position = from;
        ball.Add(new CircleCollider { Radius = radius });
        return ball.Add(new Body { Velocity = velocity });
    }

    /// <summary>
    /// Runs a frame and the physics steps that are due in it. The world doesn't step by itself, because OwnStep isn't set.
    /// </summary>
    void Frame(float seconds, Action? afterStep = null)
    {
        _host.Frame(seconds);
        // A frame of 1/144 s often runs no step: the first one is due in the third frame, when
        // 0.0208 s have added up.
        for (_unstepped += _host.Clock.Delta; _unstepped >= Step; _unstepped -= Step)
        {
            _world.Step(Step);
            afterStep?.Invoke();
        }
        _world.Interpolate(_unstepped / Step);
    }
}
