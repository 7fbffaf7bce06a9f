namespace Rimvale.Match.Tests;

public class BallPathTests
{
    [Fact]
    public void The_recorded_path_of_a_ball_keeps_its_last_moments_and_can_be_rebuilt_from_numbers()
    {
        var path = new RGBall.BallPath();
        for (var i = 0; i < 50; i++) path.Record(new(new(i, 2 * i), 3 * i, 0.1f * i));
        path.Conclude(new(new(50, 100), 150, 5), new(1, -2), 30);
        Assert.Equal((31, 20f, 50f), (path.snapShots.Count, path.snapShots[0].pos.X, path.snapShots[^1].pos.X));

        var copy = RGBall.BallPath.CreateFromRawFloats(path.GetXs(), path.GetYs(), path.GetRots(), path.GetTss(), 30, 1, -2);
        Assert.Equal(path.snapShots, copy.snapShots);
        copy.Reverse();
        Assert.Equal((-20f, -60f, -1f, -30f),
            (copy.snapShots[0].pos.X, copy.snapShots[0].rot, copy.finalVelocity.X, copy.finalAngularVelocity));

        // A message that was cut short gives a shorter path.
        Assert.Single(RGBall.BallPath.CreateFromRawFloats([1, 2], [1, 2], [1], [1, 2], 0, 0, 0).snapShots);
    }

    [Theory]
    [InlineData(3.2f, 0.3f)]
    [InlineData(-5, 0)]
    // Even if the ball is nearest to the path's end, part of the path is left to be shown.
    [InlineData(9, 0.7f)]
    public void The_replayed_part_of_a_ball_path_begins_near_the_ball(float x, float start)
    {
        var path = new RGBall.BallPath();
        for (var i = 0; i < 10; i++) path.Record(new(new(i, 0), 0, 0.1f * i));
        Assert.Equal(start, path.FindNearest(new(x, 1)).ts, 3);
    }
}
