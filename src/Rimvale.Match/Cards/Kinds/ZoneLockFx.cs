namespace Rimvale.Match;

/// <summary>The victim's balls all wait in one zone.</summary>
[CardKind(CARD_TYPE.ZONE_LOCK)]
public sealed class ZoneLockFx : CardFx
{
    public override int? BallZone => (int)Value is >= 1 and <= 3 and var zone ? zone : null;
}
