namespace Rimvale.Match;

/// <summary>The owner's balls all wait in one zone.</summary>
[CardKind(CARD_TYPE.ZONE_LOCK_OWN)]
public sealed class ZoneLockOwnFx : CardFx
{
    public override int? BallZone => (int)Value is >= 1 and <= 3 and var zone ? zone : null;
}
