/*
 * Tests which scores reported by the opponent's game are accepted, given the cards in play and the
 * seconds played. Tell sends a ball result and Settle a card result to the same validator, which
 * remembers earlier balls, so the order of calls matters within a test. In these messages the
 * local score is the sender's, that is, the opponent's.
 */
using Rimvale.Testing;
using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match.Tests;

public class RemoteScoreValidatorTests
{
    readonly RemoteScoreValidator _points = new();

    [Theory]
    [InlineData("a clean shot from the far zone", 4, 0, true, false, true)]
    [InlineData("more than that", 5, 0, true, false, false)]
    [InlineData("more than that, with cards", 5, 0, true, true, true)]
    [InlineData("more than any cards allow", 9999, 0, true, true, false)]
    [InlineData("a vampire's bite", 4, -1, true, false, true)]
    [InlineData("all of the opponent's points", 4, -9999, true, false, false)]
    [InlineData("a miss that costs points", -3, 2, false, false, true)]
    [InlineData("a miss that scores", 3, 0, false, false, false)]
    public void Only_ball_results_that_are_possible_are_accepted_from_the_opponents_game(
        string what, int own, int others, bool didScore, bool hasCards, bool isAllowed) =>
        Assert.True(isAllowed == Tell(new() { deltaLocalScore = own, deltaEnemyScore = others, didScore = didScore }, hasCards), what);

    [Fact]
    public void Results_of_more_balls_than_there_was_time_for_are_rejected()
    {
        // Both this limit and Tell use 10 seconds. The loop uses up the whole allowance, so
        // exactly one more ball must be refused, although its single point is harmless.
        for (var i = 0; i < MatchLimits.GetMostBalls(10); i++) Assert.True(Tell(new() { deltaLocalScore = 1, didScore = true }));
        Assert.False(Tell(new() { deltaLocalScore = 1, didScore = true }));
    }

    [Fact]
    public void A_card_cannot_score_more_than_its_collected_baskets_allow()
    {
        // Without any collected basket, even one point is too much for the card.
        Assert.False(Settle(1));
        // Two baskets of 4 points make 8 for card "7". The card may then add up to twice that, so
        // 16 passes and 17 doesn't.
        for (var i = 0; i < 2; i++) Tell(new() { deltaLocalScore = 4, didScore = true, localTargetCards = [new() { uniqueCardId = "7" }] });
        Assert.True(Settle(16));
        Assert.False(Settle(17));
        // A ball that resets the card's score clears what was collected, so the limit is back to
        // zero.
        Tell(new() { localTargetCards = [new() { uniqueCardId = "7", resetCardScore = true }] });
        Assert.False(Settle(1));

        bool Settle(int points) =>
            _points.TryAccept(new(CardResolved) { sP = true, cR = new() { uCardId = "7", deltaLocalScore = points } }, [], seconds: 10);
    }

    /// <summary>
    /// With cards, the validator gets every shipped card at its highest upgrade, which is the most
    /// generous case. Otherwise it gets an empty list.
    /// </summary>
    bool Tell(BallThrowResult result, bool hasCards = false) => _points.TryAccept(
        new(BallResolved) { bR = result },
        hasCards
            ? [.. ShippedCards.Configuration.cardModelInfo.Select(static (card, i) =>
                CardDataUtils.GetMultiplayerCardData(card, card.cardUpgradeModels.Count - 1, i))]
            : [],
        seconds: 10);
}
