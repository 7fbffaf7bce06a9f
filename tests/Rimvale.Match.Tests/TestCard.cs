namespace Rimvale.Match.Tests;

/// <summary>A card that only tells what it is, and notes its end.</summary>
sealed class TestCard : Card
{
    readonly MultiplayerCardData _record;

    public TestCard(CARD_TYPE type, bool isEnemy = false, float value = 0, MultiplayerCardData? record = null)
    {
        (cardType, isEnemyCard, cardvalue) = (type, isEnemy, value);
        _record = (record ?? new()) with { cCID = type.ToString(), uCID = type.ToString(), cT = type };
    }

    public string End { get; private set; } = "";

    public override string GetUniqueCardId() => _record.uCID!;

    public override string GetCannonicalCardId() => _record.cCID!;

    public override MultiplayerCardData GetMultiplayerCardData() => _record;

    public override bool IsAttackCard() => false;

    public override bool IsNetworkResolved() => false;

    public override GameMessageSender? GetResolverMessageSender() => null;

    public override void UpdateWithDelta(float gameSeconds) { }

    public override void BallThrown(RGBall ball) { }

    public override void BasketScored(bool isEnemyBall, BallThrowResult result, RGBall ball) { }

    public override void BasketNotScored(bool isEnemyBall, BallThrowResult result, RGBall ball) { }

    public override void TargetedUserChangedCardScore(int newScore, int resultType) => cardScore = newScore;

    public override void DisposableCardEvaluated() { }

    public override int GetResolvedCardScore() => cardScore;

    public override CardResults? GetAlreadyComputedResultIfExists() => null;

    public override void CardResultReceived(CardResults results) { }

    public override void BotPlayCard() { }

    public override void ForceDispose() => End += "disposed ";

    public override void DisintegrateCard() => End += "disintegrated ";

    public override void Deactivate() { }

    public override void PlayRemoveAnimationAndDestroy() { }
}
