namespace Rimvale.Game.Tests;

public class WholeMatchTests
{
    [Theory]
    [InlineData(30)]
    [InlineData(60)]
    [InlineData(144)]
    public void A_match_lasts_its_time_and_ends_with_a_winner(int frameRate)
    {
        using var match = new PlayedMatch(seed: 3, duration: 60, frameRate) { Clumsiness = 0.05f };
        match.Begin();
        var begin = match.Host.Clock.RealNow;
        match.RunUntil(match.State.IsTimeUp, atMost: 70);
        Assert.Equal(60, match.State.GetPlayTime(), 0.05f);
        Assert.Equal(60, match.Host.Clock.RealNow - begin, 0.1);

        match.RunUntilDecided();
        var (local, enemy) = (match.State.LocalPlayerState.score, match.State.EnemyPlayerState.score);
        Assert.Equal(local > enemy ? GameResult.Won : GameResult.Lost, match.State.gameResult);
        Assert.NotEqual(local, enemy);
    }

    [Fact]
    public void Every_match_ends()
    {
        Parallel.For(0, 24, seed =>
        {
            using var match = new PlayedMatch(seed, duration: 20) { Clumsiness = seed % 3 == 0 ? null : 0.02f * (seed % 7) };
            match.Begin();
            match.RunUntilDecided();
        });
    }
}
