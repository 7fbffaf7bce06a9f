namespace Rimvale.Match.Tests;

/// <summary>Cards without a match, for tests that only need their data.</summary>
static class TestCard
{
    public static Card Make(CARD_TYPE type, MatchSide? side = null, float value = 0, MultiplayerCardData? record = null) => new()
    {
        gameManager = null!,
        cardBehaviour = Cardbehaviour.None,
        Side = side ?? new(),
        cardData = (record ?? new()) with { cCID = type.ToString(), uCID = type.ToString(), cT = type, cV = value },
    };
}
