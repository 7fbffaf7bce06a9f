namespace Rimvale.Match;

/// <summary>A low ceiling hangs over the victim's court.</summary>
[CardKind(CARD_TYPE.CEILING)]
public sealed class CeilingFx : CardFx
{
    public override void Advise(ref ShotAdvice advice) => advice.IsLow = true;
}
