namespace Rimvale.Match.Tests;

public class AimTests
{
    static readonly Vector2 From = new(1100, 500);
    static readonly Vector2 Drag = new(100, -180);

    [Theory]
    [InlineData(1920, 1080, 60)]
    [InlineData(640, 360, 144)]
    [InlineData(1000, 1000, 30)]
    public void The_same_drag_makes_the_same_throw_at_every_window_size_and_frame_rate(int width, int height, int frameRate)
    {
        using var match = Begin(frameRate);
        match.Host.View.Fit(width, height);
        var velocity = Vector2.Zero;
        match.Driver.gameEventManager.OnBallThrown.Add(ball => velocity = ball.enemyBall ? velocity : ball.rigidBody.Velocity);
        var input = Pull(match, Drag);
        input.Release();
        match.RunFor(0.1f);

        // The ball flies opposite to the pull. The longer the pull, the faster the ball.
        var perPoint = RGDevice.GetDragNormalizerMult() * 0.042f;
        var expected = -Drag * perPoint + match.Driver.physicsManager.GetLaunchCorrection(1);
        Assert.Equal(0, Vector2.Distance(expected, velocity), tolerance: 1e-3);
    }

    [Fact]
    public void The_end_of_the_power_bar_stays_under_the_finger_that_pulls_the_ball()
    {
        using var match = Begin();
        var driver = match.Driver;
        var ball = driver.worldSimulation.ball!.Object.WorldPosition;
        var camera = driver.cameraController.camera;
        var input = new SimulatedInput(match.Host);
        input.Press(camera.ToScreen(ball));
        match.RunFor(0.05f);
        foreach (var drag in (Vector2[])[new(60, -90), Drag, new(200, 0), new(-80, -150)])
        {
            input.Move(camera.ToScreen(ball) + drag);
            match.RunFor(0.3f);
            Assert.Equal(0, Vector2.Distance(camera.ToWorld(input.Position), driver.powerBar.endBall.WorldPosition), tolerance: 0.02);
            // The aiming line is hidden when the ball would fly away from the hoop.
            Assert.Equal(drag.X > 0, driver.lineDotter.VisibleDots.Any());
        }
    }

    [Fact]
    public void The_ball_flies_along_the_dots_of_the_aiming_line()
    {
        using var match = Begin();
        Pull(match, Drag);
        match.Host.View.Fit(700, 900);
        match.RunFor(2);
        var dots = match.Driver.lineDotter.VisibleDots.Select(static dot => dot.Place).ToList();
        Assert.True(dots.Count > 15, $"Only {dots.Count} dots.");

        var ball = match.Driver.worldSimulation.ball!;
        new SimulatedInput(match.Host).Release();
        List<Vector2> flight = [ball.Object.WorldPosition];
        match.Driver.physicsManager.Stepped.Add(() => flight.Add(ball.Object.WorldPosition));
        match.RunUntil(() => ball.ballPhysicallyResolved || ball.didTouchPost);

        foreach (var dot in dots) Assert.InRange(DistanceToFlight(dot), 0, 0.02f);

        float DistanceToFlight(Vector2 dot) => flight.Zip(flight.Skip(1), (a, b) =>
        {
            var part = Math.Clamp(Vector2.Dot(dot - a, b - a) / Math.Max((b - a).LengthSquared(), 1e-9f), 0, 1);
            return Vector2.Distance(dot, Vector2.Lerp(a, b, part));
        }).Min();
    }

    [Fact]
    public void A_slip_of_the_finger_on_release_does_not_change_the_throw_and_a_tap_throws_nothing()
    {
        using var match = Begin();
        new SimulatedInput(match.Host).Tap(From);
        match.RunFor(0.5f);
        Assert.NotNull(match.Driver.worldSimulation.ball);

        var input = Pull(match, Drag);
        var ball = match.Driver.worldSimulation.ball!;
        match.Host.Input.Release(0, input.Position + new Vector2(60, 60));
        match.RunUntil(() => ball.isThrown);
        var aimed = match.Driver.trajectoryHelper.CalculateVelocityFromDrag(towardsGround: false, Drag);
        Assert.Equal(aimed.X, ball.rigidBody.Velocity.X, tolerance: 1e-3);
    }

    [Fact]
    public void Aiming_itself_allocates_no_memory()
    {
        const int Frames = 200;
        using var match = Begin();
        Pull(match, Drag);
        // A few frames may allocate memory, because the opponent throws a ball during the test.
        Assert.InRange(match.CountAllocatingFrames(Frames), 0, Frames / 10);
    }

    static SimulatedMatch Begin(int frameRate = 60)
    {
        var match = new SimulatedMatch(frameRate: frameRate);
        match.Begin();
        match.RunUntil(() => match.State.ballState == BallState.Ready);
        return match;
    }

    static SimulatedInput Pull(SimulatedMatch match, Vector2 drag)
    {
        var input = new SimulatedInput(match.Host);
        input.Press(From);
        match.RunFor(0.05f);
        input.Move(From + drag);
        match.RunFor(0.3f);
        return input;
    }
}
