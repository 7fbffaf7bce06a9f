namespace Rimvale.Match;

/// <summary>The victim's points go to the card. Who misses loses them.</summary>
[CardKind(CARD_TYPE.STREAK_ONLY)]
public sealed class StreakOnlyFx : CardFx
{
    public override bool CollectsPoints => true;

    public override bool CasterSettles => false;
}

/// <summary>The owner's points go to the card, and each basket adds to what they are multiplied by. A miss melts them.</summary>
[CardKind(CARD_TYPE.STREAK_MULTIPLIER)]
public sealed class StreakMultiplierFx : CardFx
{
    public override bool CollectsPoints => true;

    public override int NextFactor(int factor, bool hasScored) => hasScored ? factor + 1 : 0;
}
