using System.Globalization;

namespace Rimvale.Match;

/// <summary>The conversion of configured cards and balls to the data that a side brings into a match.</summary>
public static class CardDataUtils
{
    const int FirstAutomaticId = 21;

    const int TestCardLevels = 4;

    static int _currentCardID = FirstAutomaticId - 1;

    /// <param name="model">The card.</param>
    /// <param name="upgradeIndex">The card's level, from 0.</param>
    /// <param name="uniqueCardID">The card's id in the match, or less than 0 to assign a new one.</param>
    public static MultiplayerCardData GetMultiplayerCardData(CardModel model, int upgradeIndex, int uniqueCardID)
    {
        if (uniqueCardID < 0) uniqueCardID = Interlocked.Increment(ref _currentCardID);
        var card = new MultiplayerCardData
        {
            cCID = model.CardID,
            cN = model.cardNameForAnalytics,
            cT = model.type,
            cCL = model.cardCancelIds,
            minCeilingCardValue = model.minCeilingCardValue,
            maxSpawnY = model.maxSpawnY,
            indexForUnlockScore = model.index,
            uCID = uniqueCardID.ToString(CultureInfo.InvariantCulture),
            cBS = model.cardBreakerSeconds,
            uP = model.unlockPoints,
            cL = upgradeIndex + 1,
            rT = model.cardCattagoryType,
        };
        if (model.cardUpgradeModels.ElementAtOrDefault(upgradeIndex) is { } level) CUKeys.PopulateValues(card, level.propertyData);
        else Log.Warning($"Card {model.CardID} has no level {upgradeIndex + 1}.");
        return card;
    }

    /// <summary>Returns the points on the tug-of-war bar that a side must gain before the card unlocks, if cards unlock by score.</summary>
    public static int GetScoreNeededToUnlock(MultiplayerCardData card) => card.uP > 0 ? card.uP : card.indexForUnlockScore % 8 * 250 + 250;

    public static MultiplayerBallData GetMultiplayerBallData(BallModel model, int level) =>
        new() { bID = model.BallID, bL = level, bPD = GetBallPropertyData(model) };

    public static BallPropertyData GetBallPropertyData(BallModel model)
    {
        var values = new BallPropertyData();
        foreach (var property in model.propertyList)
        {
            // If a value isn't a number, keep the default.
            if (!float.TryParse(property.value, CultureInfo.InvariantCulture, out var value)) continue;
            switch (property.key)
            {
                case "Spawn_Speed": values.respawnTime = value; break;
                case "Arch_Draw_Length": values.maxArcLength = value; break;
                case "Arch_Draw_Speed": values.arcDrawSpeed = value; break;
                case "Card_Breaker_Seconds": values.cardBreakerSeconds = value; break;
            }
        }
        values.InitNewBallProperties(
            model.onePointerChance, model.twoPointerChance, model.threePointerChance,
            values.respawnTime, values.maxArcLength, values.arcDrawSpeed, values.cardBreakerSeconds);
        return values;
    }

    /// <summary>Creates a card for matches that run without the rest of the game.</summary>
    public static CardModel TestCardModel(
        string cardId, CARD_TYPE type, Cardbehaviour behaviour = Cardbehaviour.Booster, string rarity = VDConstants.CARD_EPIC) => new()
    {
        CardID = cardId,
        type = type,
        CardName = "Test Card",
        cardNameForAnalytics = type.ToString(),
        Description = "Test Card",
        cardbehaviour = behaviour,
        cardCattagoryType = rarity,
        cardBreakerSeconds = 2,
        cardUpgradeModels =
        [
            .. Enumerable.Repeat(new CardUpgradeModel
            {
                cardCount = 40,
            }, TestCardLevels),
        ],
    };
}
