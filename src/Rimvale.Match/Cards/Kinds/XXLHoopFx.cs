namespace Rimvale.Match;

/// <summary>The owner's hoop is larger.</summary>
[CardKind(CARD_TYPE.BASKET_LARGE)]
public sealed class XXLHoopFx : CardFx
{
    protected override void Begin(CardContextData? context) => Post.ApplyWorldMod(new RGHoopScaleMod(Value, Card));

    protected override float End()
    {
        Post.RemoveModForCard(Card);
        return 0;
    }
}
