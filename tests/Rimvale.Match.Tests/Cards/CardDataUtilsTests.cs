namespace Rimvale.Match.Tests;

public class CardDataUtilsTests
{
    public static TheoryData<string, string, Func<MultiplayerCardData, object?>, object?> Values => new()
    {
        { "duration", "7.5", card => card.cD, 7.5f },
        { "effectiveness", "1.5", card => (card.cV, card.cVL is null), (1.5f, true) },
        { "effectiveness", "3,0.5", card => (card.cV, card.cVL![1]), (3f, 0.5f) },
        { "effectiveness", "much", card => card.cV, 0f },
        { "OppPointDrain", "-3", card => card.pointDrain, 3 },
        { "CasterPointMod", "1.5", card => card.pointModifier, 0 },
        { "CasterScoreMulti", "0", card => card.scoreMultiplier, 1 },
        { "CasterBallSpnSpeedMod", "-2", card => card.respawnSpeedMultOwn, 1f },
        { "CasterBallSpnLocMod", "0.5,half,0.2", card => (card.ownLocMod1, card.ownLocMod2, card.ownLocMod3), (0.5f, 0.334f, 0.2f) },
        { "OppBallSpnLocMod", "0.5,0.5", card => card.oppLocMod1, -1f },
        { "CardBreakerSec", "soon", card => card.cBS, 0f },
        { "cardbreakersec", "9", card => card.cBS, 2f },
    };

    [Theory]
    [MemberData(nameof(Values))]
    public void The_values_of_a_card_are_read_from_text(string key, string text, Func<MultiplayerCardData, object?> value, object? expected)
    {
        var card = new MultiplayerCardData();
        CUKeys.PopulateValues(card, [new Properties { key = key, value = text }]);
        Assert.Equal(expected, value(card));
    }

    [Fact]
    public void The_values_of_a_card_depend_on_its_level()
    {
        var model = new CardModel
        {
            CardID = "o50",
            index = 9,
            cardBreakerSeconds = 3,
            cardUpgradeModels = [.. "468".Select(seconds => new CardUpgradeModel
            {
                propertyData = [new() { key = "duration", value = $"{seconds}" }],
            })],
        };
        var card = CardDataUtils.GetMultiplayerCardData(model, upgradeIndex: 2, uniqueCardID: 5);
        Assert.Equal(("o50", "5", 3, 8f, 3f), (card.cCID, card.uCID, card.cL, card.cD, card.cBS));
        Assert.Equal(500, CardDataUtils.GetScoreNeededToUnlock(card));
        Assert.Equal(1200, CardDataUtils.GetScoreNeededToUnlock(card with { uP = 1200 }));

        var first = CardDataUtils.GetMultiplayerCardData(model, 0, uniqueCardID: -1);
        var second = CardDataUtils.GetMultiplayerCardData(model, 0, uniqueCardID: -1);
        Assert.NotEqual(first.uCID, second.uCID);
    }

    [Fact]
    public void The_properties_of_a_ball_come_from_the_catalogue()
    {
        var model = new BallModel
        {
            BallID = "o85",
            onePointerChance = 50,
            twoPointerChance = 30,
            threePointerChance = 20,
            propertyList = [new() { key = "Spawn_Speed", value = "0.8" }, new() { key = "Arch_Draw_Length", value = "long" }],
        };
        var ball = CardDataUtils.GetMultiplayerBallData(model, 4);
        Assert.Equal(("o85", 4), (ball.bID, ball.bL));
        Assert.Equal(
            new BallPropertyData { onePointerChance = 0.5f, twoPointerChance = 0.3f, threePointerChance = 0.2f, respawnTime = 0.8f },
            ball.bPD);
    }
}
