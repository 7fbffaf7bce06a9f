namespace Rimvale.Match.Tests;

public class GameManagerScoringHelperTests
{
    static readonly MultiplayerCardData Plain = new();

    /// <summary>
    /// Balls that touched nothing, with the cards in play, the expected changes of both scores and the steps of the score animation.
    /// </summary>
    public static TheoryData<string, int, bool, TestCardOf[], int, int, string> Balls => new()
    {
        { "clean", 2, true, [], 3, 0, "+1" },
        { "additions come before factors", 2, true, [Own(Plain with { scoreMultiplier = 2 }), Own(Plain with { pointModifier = 1 })],
            8, 0, "+1 +1 x2" },
        { "every zone counts three", 1, true, [Own(Plain, CARD_TYPE.FREE_ZONE)], 4, 0, "+1" },
        { "the opponent pays", 3, true, [Own(Plain, CARD_TYPE.VAMPIRE_BUCKETS)], 4, -1, "+1" },
        { "a miss", 3, false, [], 0, 0, "" },
        { "a miss that costs", 3, false, [Others(Plain with { pointSubtract = 1 }), Others(Plain with { pointDrain = 2 })], -3, 2, "-1" },
        { "a streak collects", 2, true, [Own(Plain, CARD_TYPE.STREAK_MULTIPLIER)], 0, 0, "+1" },
    };

    [Theory]
    [MemberData(nameof(Balls))]
    public void Cards_change_how_many_points_a_ball_brings(string what, int zone, bool didScore, TestCardOf[] cards,
        int local, int enemy, string steps)
    {
        using var match = new SimulatedMatch();
        match.Begin();
        foreach (var (isOwn, type, wanted) in cards)
        {
            var record = match.PlayCard(type, byOpponent: !isOwn).cardData;
            (record.cleanShotMod, record.bankShotMod, record.pointModifier) =
                (wanted.cleanShotMod, wanted.bankShotMod, wanted.pointModifier);
            (record.scoreMultiplier, record.pointDrain, record.pointSubtract) =
                (wanted.scoreMultiplier, wanted.pointDrain, wanted.pointSubtract);
        }
        var ball = match.Driver.ballHelper.ActualAddBall(zone, match.Driver.Own, new(2, 0));
        var result = didScore ? match.Driver.scoringHelper.BasketScored(ball)! : match.Driver.scoringHelper.BasketNotScored(ball)!;

        Assert.Equal((what, local, enemy), (what, match.State.LocalPlayerState.score, match.State.EnemyPlayerState.score));
        Assert.Equal(steps,
            string.Join(' ', result.scoreAnimSteps.Select(static step => step.isMult ? $"x{step.amount}" : $"{step.amount:+0;-0}")));
        if (result.localTargetCards.Count > 0) Assert.Equal(3, match.State.LocalPlayerState.activeCards[0].cardScore);
        Assert.Equal((result.deltaEnemyScore, result.deltaLocalScore),
            (result.GetReversed().deltaLocalScore, result.GetReversed().deltaEnemyScore));
    }

    static TestCardOf Own(MultiplayerCardData record, CARD_TYPE type = CARD_TYPE.CLEAN_SHOT) => new(true, type, record);

    static TestCardOf Others(MultiplayerCardData record) => new(false, CARD_TYPE.FART_CLOUD, record);

    public sealed record TestCardOf(bool IsOwn, CARD_TYPE Type, MultiplayerCardData Record);
}
