namespace Rimvale.Match;

/// <summary>The victim plays on a toy hoop.</summary>
[CardKind(CARD_TYPE.KIDS_HOOP)]
public sealed class KidsHoopFx : CardFx
{
    protected override void Begin(CardContextData? context) => Post.ApplyWorldMod(new RGHoopScaleMod(Value, Card));

    protected override float End()
    {
        Post.RemoveModForCard(Card);
        return 0;
    }
}
