namespace Rimvale.Engine.Tests;

public class StallDetectorTests
{
    [Theory]
    [InlineData(new[] { 0.02, 0.02, 0.9, 0.02 }, new double[0])]
    [InlineData(new[] { 0.02, 0.02, 30, 0.02, 20, 0.02 }, new double[] { 30, 20 })]
    // On a very slow computer, time goes on after a few frames. A pause is still recognised.
    [InlineData(new[] { 1.5, 1.5, 1.5, 1.5, 1.5, 1.5, 600, 1.5, 1.5 }, new[] { 1.5, 1.5, 1.5, 600 })]
    // Windows' clock advances in steps that are longer than a short frame.
    [InlineData(new[] { 0, 0, 0.016, 0, 1.5, 1.5, 1.5, 1.5, 1.5, 1.5 }, new[] { 1.5, 1.5, 1.5 })]
    public void The_player_was_away_if_a_frame_takes_much_longer_than_those_before(double[] frames, double[] stalls)
    {
        var detector = new StallDetector();
        Assert.Equal(stalls, frames.Where(seconds => detector.IsStall(TimeSpan.FromSeconds(seconds))));
    }
}
