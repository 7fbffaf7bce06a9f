namespace Rimvale.Rules.Tests.Rooms;

public sealed class MatchScoresTests
{
    [Fact]
    public void Match_scores_can_be_logged_and_swapped()
    {
        var scores = new MatchScores(1, 7, 5);
        Assert.Equal("MatchScores { Match = 1, Own = 7, Other = 5 }", $"{scores}");
        Assert.Equal(new(1, 5, 7), scores.GetReversed());
    }
}
