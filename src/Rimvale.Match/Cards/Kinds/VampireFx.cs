namespace Rimvale.Match;

/// <summary>Each basket of the owner takes a bite out of the other score.</summary>
[CardKind(CARD_TYPE.VAMPIRE_BUCKETS)]
public sealed class VampireFx : CardFx
{
    public override int TakenPoints => RimvaleGameConstants.vampireScore;
}
