/*
 * Obstacle cards take up part of a court here, and the tests check that waiting balls remain
 * playable. One test draws spots for new balls with the cards in place and searches for a scoring
 * throw from each; the other puts a ball where a wall is about to stand. Both cover either side,
 * with the cards played by the other one.
 */
namespace Rimvale.Match.Tests;

/// <summary>
/// Balls must never wait where nobody could throw them into the hoop. The benchmark "spots" checks all cards, courts and levels.
/// </summary>
public sealed class ObstacleTests
{
    [Theory]
    [InlineData("meadow", true, CARD_TYPE.BRICK_WALL)]
    [InlineData("station", false, CARD_TYPE.BRICK_WALL)]
    [InlineData("harbour", true, CARD_TYPE.BRICK_WALL, CARD_TYPE.WINDY)]
    [InlineData("meadow", true, CARD_TYPE.BRICK_WALL, CARD_TYPE.BOUNCE_SHOT)]
    [InlineData("summit", true, CARD_TYPE.BRICK_WALL, CARD_TYPE.PONG)]
    [InlineData("quarry", false, CARD_TYPE.BRICK_WALL, CARD_TYPE.UFO)]
    public void Every_waiting_ball_can_be_thrown_past_the_obstacles(string court, bool isOwn, params CARD_TYPE[] kinds)
    {
        using var match = ThrowSearch.Begin(ShippedCards.Configuration.coursInfo.Find(it => it.assetBundleName == court)!);
        var side = isOwn ? match.Driver.Own : match.Driver.Opponent;
        // The number of upgrades is passed as the level, so each card plays at its highest.
        // Without their timers, the cards can't end during the search.
        foreach (var kind in kinds)
            match.PlayCard(kind, byOpponent: isOwn,
                ShippedCards.Configuration.cardModelInfo.Find(card => card.type == kind)!.cardUpgradeModels.Count).RemoveTimer();
        match.RunFor(1);
        // The array forces all 20 spots to be drawn before the first search begins.
        Assert.All(Enumerable.Range(0, 20).Select(_ => match.DrawSpot(side)).ToArray(), spot =>
            Assert.True(match.CanScoreFrom(spot, side)));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_ball_where_a_wall_appears_is_replaced_by_a_ball_elsewhere(bool isOwn)
    {
        using var match = new SimulatedMatch();
        match.Begin();
        var side = isOwn ? match.Driver.Own : match.Driver.Opponent;
        match.RunUntil(() => side.Court.ball is not null);
        // A low spot, right behind the wall that the card builds.
        var spot = side.Mirror(new(-2.6f, -1));
        // The ball is placed by hand because a random spot would rarely be the one that the wall
        // covers.
        var ball = match.Driver.ballHelper.ActualAddBall(1, side, spot);
        match.PlayCard(CARD_TYPE.BRICK_WALL, byOpponent: isOwn);
        match.RunFor(0.1f);
        Assert.True(ball.IsDestroyed);
        match.RunUntil(() => side.Court.ball is not null);
        Assert.True(Vector2.Distance(spot, side.Court.ball!.Object.WorldPosition) > 0.4f);
    }
}
