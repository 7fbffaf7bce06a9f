namespace Rimvale.Match.Tests;

public class RecentScoresTests
{
    [Fact]
    public void The_average_covers_the_scores_of_the_last_five_matches()
    {
        using var home = new Host(HostOptions.Headless);
        var scores = new RecentScores(home.Settings);
        Assert.Equal(0, scores.AverageRate);
        using (var match = new SimulatedMatch(duration: 20, connect: (_, parameters) =>
            new DummyMetaGameAdapter(parameters, scores: scores))
        {
            Clumsiness = 0
        })
        {
            match.RunUntilDecided();
            Assert.Equal(match.State.LocalPlayerState.score / match.State.GetTotalGameDuration(), scores.AverageRate, 0.001f);
        }

        // Only the last five matches count.
        for (var match = 0; match < 5; match++) scores.Add(score: 10 + match, matchSeconds: 10);
        Assert.Equal(1.2f, new RecentScores(home.Settings).AverageRate, 0.001f);
    }
}
