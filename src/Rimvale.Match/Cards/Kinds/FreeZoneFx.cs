namespace Rimvale.Match;

/// <summary>The owner's baskets count as if thrown from the far zone.</summary>
[CardKind(CARD_TYPE.FREE_ZONE)]
public sealed class FreeZoneFx : CardFx
{
    public override int BasketZone(int zone) => 3;
}
