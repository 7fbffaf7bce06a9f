namespace Rimvale.Match.Tests;

/// <summary>Cards without a match: they only tell what they are.</summary>
static class TestCard
{
    public static Card Make(CARD_TYPE type, bool isEnemy = false, float value = 0, MultiplayerCardData? record = null) => new()
    {
        gameManager = null!,
        cardBehaviour = Cardbehaviour.None,
        isEnemyCard = isEnemy,
        cardData = (record ?? new()) with { cCID = type.ToString(), uCID = type.ToString(), cT = type, cV = value },
    };
}
