namespace Rimvale.Match;

/// <summary>Visitors take the victim's balls out of the air.</summary>
[CardKind(CARD_TYPE.UFO)]
public sealed class UfoFx : CardFx
{
    protected override bool targetSideIsOpponent => true;

    public override void Advise(ref ShotAdvice advice) => advice.ExtraHeight += 3;
}
