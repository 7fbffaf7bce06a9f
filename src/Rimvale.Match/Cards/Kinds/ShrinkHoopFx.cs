namespace Rimvale.Match;

/// <summary>The victim's hoop is smaller.</summary>
[CardKind(CARD_TYPE.DR_DIET)]
public sealed class ShrinkHoopFx : CardFx
{
    protected override void Begin(CardContextData? context) => Post.ApplyWorldMod(new RGHoopScaleMod(Value, Card));

    protected override float End()
    {
        Post.RemoveModForCard(Card);
        return 0;
    }
}
