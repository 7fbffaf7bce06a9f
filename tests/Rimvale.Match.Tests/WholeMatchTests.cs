namespace Rimvale.Match.Tests;

public class WholeMatchTests
{
    [Theory]
    [InlineData(30)]
    [InlineData(60)]
    [InlineData(144)]
    public void A_match_lasts_its_full_duration_and_ends_with_a_winner(int frameRate)
    {
        using var match = new SimulatedMatch(seed: 3, duration: 60, frameRate) { Clumsiness = 0.05f };
        match.Begin();
        var begin = match.Host.Clock.RealNow;
        match.RunUntil(match.State.IsGameEnding, atMost: 70);
        Assert.Equal(60, match.State.GetPlayTime(), 0.05f);
        Assert.Equal(60, match.Host.Clock.RealNow - begin, 0.1);

        match.RunUntilDecided();
        var (local, enemy) = (match.State.LocalPlayerState.score, match.State.EnemyPlayerState.score);
        Assert.Equal(local > enemy ? GameResult.Won : GameResult.Lost, match.State.gameResult);
        Assert.NotEqual(local, enemy);
    }

    [Fact]
    public void Every_match_ends_with_the_bots_score_within_its_limits()
    {
        Parallel.For(0, 40, seed =>
        {
            // Some players miss a lot, and some don't play at all.
            using var match = new SimulatedMatch(seed, duration: 30) { Clumsiness = seed % 4 == 0 ? null : 0.03f * (seed % 4) };
            match.Begin();
            var bot = match.Driver.botPlayer!.botScoreTargeter;
            var (lowest, highest) = (bot.minScore, bot.maxScore);
            match.RunUntil(() =>
            {
                // The limits fall against a weak player, and rise against a very good one.
                (lowest, highest) = (MathF.Min(lowest, bot.minScore), MathF.Max(highest, bot.maxScore));
                return match.State.IsGameEnding() && match.State.EnemyPlayerState.numBallsInTheAir == 0;
            }, atMost: 60);
            Assert.InRange(match.State.EnemyPlayerState.score, lowest, highest);
            match.RunUntilDecided();
        });
    }

    [Fact]
    public void The_bot_varies_its_pauses_and_misses_some_throws()
    {
        using var match = new SimulatedMatch(seed: 5, duration: 90);
        match.SimulatedPlayer = new(match.Driver, Skill.Ordinary, new(5));
        List<float> throws = [];
        List<bool> hits = [];
        match.Driver.gameEventManager.OnBallThrown.Add(ball =>
        {
            if (ball.enemyBall) throws.Add(match.State.GetPlayTime());
        });
        match.Driver.gameEventManager.OnBallResolved.Add((ball, result) =>
        {
            if (ball.enemyBall) hits.Add(result.didScore);
        });
        match.RunUntilDecided();

        var pauses = throws.Zip(throws.Skip(1), (one, next) => next - one).Where(pause => pause > 0).ToList();
        Assert.InRange(pauses.Min(), 1, 2.4f);
        Assert.InRange(pauses.Max(), 2.6f, 5);
        Assert.InRange(hits.Count(static hit => hit), hits.Count * 0.2, hits.Count * 0.8);
    }
}
