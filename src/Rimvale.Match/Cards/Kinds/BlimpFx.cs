namespace Rimvale.Match;

/// <summary>Airships drift through the victim's shots.</summary>
[CardKind(CARD_TYPE.BLIMP)]
public sealed class BlimpFx : CardFx
{
    public override void Advise(ref ShotAdvice advice) => advice.ExtraHeight += 3;
}
