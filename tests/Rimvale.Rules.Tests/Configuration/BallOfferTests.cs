/*
 * Checks the offer of a seasonal ball, and whether it counts as out of season, against a clock in
 * seconds.
 */
namespace Rimvale.Rules.Tests;

public sealed class BallOfferTests
{
    [Theory]
    [InlineData(900, QUEST_TIME.START_TIME, 100, true)]
    [InlineData(1000, QUEST_TIME.END_TIME, 500, false)]
    [InlineData(1500, QUEST_TIME.END_TIME, 0, false)]
    [InlineData(1501, QUEST_TIME.END_TIME, BallOffer.Over, true)]
    public void A_seasonal_ball_is_available_only_during_its_season(long now, QUEST_TIME type, long seconds, bool isAway)
    {
        // The season includes both ends: 900 leaves 100 seconds to the start, 1500 is the last
        // second with 0 left, and 1501 gives BallOffer.Over.
        var ball = new BallModel { iseventball = true, startTime = 1000, endTime = 1500 };
        Assert.Equal(new BallOffer(type, seconds), BallOffer.Of(ball, now));
        Assert.Equal(isAway, BallOffer.IsOutOfSeason(ball, now));
        Assert.False(BallOffer.IsOutOfSeason(ball with { iseventball = false, isitemonsale = true }, now));
        Assert.Null(BallOffer.Of(new(), now));
    }
}
