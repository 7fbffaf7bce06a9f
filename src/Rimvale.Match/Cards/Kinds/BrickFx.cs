namespace Rimvale.Match;

/// <summary>A wall stands in the way of the victim's low shots.</summary>
[CardKind(CARD_TYPE.BRICK_WALL)]
public sealed class BrickFx : CardFx
{
    public override void Advise(ref ShotAdvice advice) => advice.ExtraHeight += 1;
}
