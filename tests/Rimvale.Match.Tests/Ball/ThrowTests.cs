namespace Rimvale.Match.Tests;

public class ThrowTests
{
    static readonly Vector2 Spot = new(2, 0.5f);

    [Theory]
    [InlineData(30)]
    [InlineData(144)]
    public void A_throw_has_the_same_result_at_every_frame_rate(int frameRate)
    {
        var usual = ThrowMany(60);
        Assert.Contains(usual, static end => end.Result is "clean");
        Assert.Contains(usual, static end => end.Result is "in");
        Assert.Contains(usual, static end => end.Result is "missed");
        Assert.Equal(usual, ThrowMany(frameRate));

        // Throws from the same spot with more and more strength. Some balls miss, some go in off the rim or the board, and some are clean.
        static List<(string Result, Vector2 Place)> ThrowMany(int frameRate)
        {
            using var match = BeginWithoutBalls(frameRate);
            List<(string, Vector2)> ends = [];
            match.Driver.gameEventManager.OnBallResolved.Add((ball, result) =>
                ends.Add((!result.didScore ? "missed" : result.isCleanShot ? "clean" : "in", ball.Object.WorldPosition)));
            var way = match.Driver.worldSimulation.basketPost.GetHoopMiddlePosition() - Spot;
            for (var strength = 0.9f; strength < 1.12f; strength += 0.005f)
            {
                var count = ends.Count;
                var ball = match.Driver.ballHelper.ActualAddBall(zone: 3, match.Driver.Own, Spot);
                ball.ThrowBall(GameManager.CalculateIdealVelocity(2, way) * strength, angularVelocity: 150);
                match.RunUntil(() => ends.Count > count);
            }
            return ends;
        }
    }

    [Fact]
    public void A_ball_flies_on_the_parabola_of_its_throw()
    {
        using var match = BeginWithoutBalls();
        var ball = match.Driver.ballHelper.ActualAddBall(zone: 3, match.Driver.Own, Spot);
        var velocity = new Vector2(-6, 9);
        ball.ThrowBall(velocity);
        var steps = 0;
        match.Driver.physicsManager.Stepped.Add(() =>
        {
            var time = ++steps * PhysicsManager.StepTime;
            var expected = Spot + velocity * time + new Vector2(0, -RimvaleGameConstants.gravity / 2 * time * time);
            Assert.Equal(0, Vector2.Distance(expected, ball.Object.WorldPosition), tolerance: 1e-3);
        });
        match.RunUntil(() => steps > 60);
    }

    static SimulatedMatch BeginWithoutBalls(int frameRate = 60)
    {
        var match = new SimulatedMatch(frameRate: frameRate);
        match.Begin();
        match.Driver.ballHelper.StopBallGeneration();
        return match;
    }
}
