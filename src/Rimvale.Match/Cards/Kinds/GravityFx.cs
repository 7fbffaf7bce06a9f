namespace Rimvale.Match;

/// <summary>The victim's balls are heavier.</summary>
[CardKind(CARD_TYPE.GRAVITY)]
public sealed class GravityFx : CardFx
{
    public override float ExtraGravity => Value;

    public override bool MayPause => true;
}
