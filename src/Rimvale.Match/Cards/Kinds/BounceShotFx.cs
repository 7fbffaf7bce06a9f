namespace Rimvale.Match;

/// <summary>The victim's balls must bounce off the floor before they count.</summary>
[CardKind(CARD_TYPE.BOUNCE_SHOT)]
public sealed class BounceShotFx : CardFx
{
    public override string Prompt => "bounce_only";

    public override float? FloorThrow(int zone) => Card.cardData.cVL is { } values && zone <= values.Count ? values[zone - 1] : Value;
}
