namespace Rimvale.Rules.Tests.Matches;

public class ChallengeRunsTests
{
    [Theory]
    [InlineData("announced", 0, 740_800)]
    [InlineData("begins", 740_800, 1_000_000)]
    [InlineData("ends", 1_000_000, 2_000_000)]
    [InlineData("never changes again", 2_000_000, 0)]
    public void Games_learn_when_a_challenge_changes_next(string what, long now, long next)
    {
        var game = new RG_VDDataHolder { challengeMainConfigDetails = [new() { starttime = 1_000_000, endtime = 2_000_000 }] };
        Assert.True(next == ChallengeRuns.GetNextChange(game, now), what);
    }
}
