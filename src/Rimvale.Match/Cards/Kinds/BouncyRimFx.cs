namespace Rimvale.Match;

/// <summary>The victim's rim is a swim ring: the first touch flings a ball away.</summary>
[CardKind(CARD_TYPE.RUBBER_RING)]
public sealed class BouncyRimFx : CardFx
{
    public override bool MayPause => true;

    public override float? RimBounce => Value > 0 ? Value : 1;

    public override void Suppress() => Game.ChangeBasketPostRubberStatus(toRubber: false, targetSideIsEnemy);

    public override void Unsuppress() => Game.ChangeBasketPostRubberStatus(toRubber: true, targetSideIsEnemy);

    protected override void Begin(CardContextData? context) => Unsuppress();

    protected override float End()
    {
        Suppress();
        return 0;
    }
}
