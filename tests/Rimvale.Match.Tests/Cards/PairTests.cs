/*
 * Pairs of cards share a match here, and the tests check that the rules of scoring survive the
 * combination. One test lets CardAudit play chosen pairs and expects no complaints. The other
 * pairs each kind with those after it in Kinds and counts the baskets of a simulated expert. Fixed
 * seeds drive the matches and the players.
 */
namespace Rimvale.Match.Tests;

/// <summary>The rules that hold for all pairs of cards that work at the same time.</summary>
public sealed class PairTests
{
    /// <summary>The kinds of cards that affect how the victim's balls fly, or which of them count.</summary>
    static readonly CARD_TYPE[] Kinds =
    [
        .. ShippedCards.Obstacles,
        CARD_TYPE.DR_DIET, CARD_TYPE.BACKBOARD_GONE, CARD_TYPE.GRAVITY, CARD_TYPE.WINDY, CARD_TYPE.MOVING_HOOPS,
        CARD_TYPE.HOOP_TILT_UP, CARD_TYPE.HOOP_TILT_DOWN, CARD_TYPE.RUBBER_RING, CARD_TYPE.ZONE_LOCK, CARD_TYPE.SLAM_DUNK,
        CARD_TYPE.KIDS_HOOP, CARD_TYPE.ONLY_BANK_SHOT, CARD_TYPE.CLEAN_SHOTS_ONLY, CARD_TYPE.BOUNCE_SHOT,
    ];

    /// <summary>
    /// Each kind becomes one test case. The last one has no partners left and passes without
    /// playing a card.
    /// </summary>
    public static TheoryData<CARD_TYPE> First => [.. Kinds];

    /// <summary>The pairs of cards that are most likely to fail. The benchmark "pairs" plays all pairs.</summary>
    [Theory]
    [InlineData(CARD_TYPE.SAME_SPOT, false, CARD_TYPE.ZONE_LOCK_OWN, false)]
    [InlineData(CARD_TYPE.ZONE_LOCK, true, CARD_TYPE.SAME_SPOT, false)]
    [InlineData(CARD_TYPE.ON_FIRE, true, CARD_TYPE.SAME_SPOT, true)]
    [InlineData(CARD_TYPE.STREAK_ONLY, true, CARD_TYPE.ATTACK_COUNTER, false)]
    [InlineData(CARD_TYPE.ATTACK_COUNTER, true, CARD_TYPE.STREAK_ONLY, false)]
    public void Balls_count_for_the_zone_they_wait_in_and_no_points_get_lost(
        CARD_TYPE first, bool isFirstOpponents, CARD_TYPE second, bool isSecondOpponents)
    {
        using var match = ThrowSearch.Begin(ShippedCards.Configuration.coursInfo[0], seed: 2, hasBalls: true);
        match.SimulatedPlayer = new(match.Driver, Skill.Expert, new(2));
        using var audit = new CardAudit(match);
        // All three rounds use the same match, so anything that a round leaves behind can show up
        // in the next.
        for (var i = 0; i < 3; i++) Assert.Empty(audit.PlayPair((first, isFirstOpponents), (second, isSecondOpponents)));
    }

    [Theory]
    [MemberData(nameof(First))]
    public void No_two_cards_together_prevent_every_basket(CARD_TYPE first)
    {
        const int Throws = 25;
        const int Enough = 2;
        using var match = new SimulatedMatch(seed: 3, duration: 5000);
        match.SimulatedPlayer = new(match.Driver, Skill.Expert, new(3));
        match.Begin();
        List<CARD_TYPE> impossible = [];
        // Only kinds after the first are taken, so each pair is played once: with A, B and C, the
        // case A plays AB and AC, and B plays BC.
        foreach (var second in Kinds.SkipWhile(kind => kind != first).Skip(1))
        {
            Card[] cards = [Play(first), Play(second)];
            var (throws, hits) = (0, 0);
            // The handler is removed at the end of each pair, and a pair ends early once it has
            // two hits.
            using (match.Driver.gameEventManager.OnBallResolved.Add((ball, result) =>
            {
                // Intermediary results are left out so that only a ball's final result counts as a
                // throw.
                if (!ball.enemyBall && !result.intermediaryResult) (throws, hits) = (throws + 1, hits + (result.didScore ? 1 : 0));
            }))
                match.RunUntil(() => throws >= Throws || hits >= Enough, atMost: 400);
            // Failures are collected, so that the test names every impossible partner and not just
            // the first.
            if (hits < Enough) impossible.Add(second);
            foreach (var card in cards) card.ForceDispose();
            // The effects of this pair need time to disappear before the next pair is judged.
            match.RunFor(1.5f);
        }
        Assert.Empty(impossible);

        Card Play(CARD_TYPE kind)
        {
            var card = ShippedCards.Configuration.cardModelInfo.First(card => card.type == kind);
            // Only the highest level is kept, in a copy of the card, so the shared configuration
            // stays unchanged for other tests.
            var highest = card.cardUpgradeModels[^1];
            // Make the cards last for the whole test.
            card = card with
            {
                cardUpgradeModels =
                    [highest with { propertyData = [.. highest.propertyData, new() { key = CUKeys.duration, value = "1000" }] }]
            };
            return match.Driver.cardSetup!.PlaySinglePlayerEventCard(card, 0, match.Driver.Opponent);
        }
    }
}
