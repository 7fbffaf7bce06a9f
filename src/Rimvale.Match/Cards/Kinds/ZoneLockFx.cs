namespace Rimvale.Match;

/// <summary>The card that makes all balls of the opponent wait on a bench in one zone, next to the court's animal.</summary>
[CardKind(CARD_TYPE.ZONE_LOCK)]
public sealed class ZoneLockFx : SeatFx
{
    SceneObject _animal = null!;

    /// <summary>
    /// Baskets from the far zone count only as much as those from the middle zone. With the usual three points, they would make up for the
    /// additional misses, and the attack would do no harm.
    /// </summary>
    public override int BasketZone(int zone) => Math.Min(zone, 2);

    protected override ClipVariations RiseSound => EffectSounds.Ratchet;

    protected override void Build()
    {
        base.Build();
        AddLeg("effects/bench-leg", "effects/bench-foot", -176, 90);
        AddLeg("effects/bench-leg", "effects/bench-foot", 66, 90);
        AddPart(Seat, "effects/bench", 0, 0);
        _animal = DrawAnimal(0, 0);
        _animal.SetParent(Seat, keepPlace: false);
        _animal.Position = new Vector2(-138, -66) * DesignSheet.UnitsPerPoint;
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (ActsOn(ball)) _animal.PunchPosition(new(0, 0.2f), FromMatchSeconds(0.4f), swings: 2);
    }

    public override void BasketNotScored(RGBall ball, BallThrowResult result)
    {
        if (ActsOn(ball)) _animal.PunchRotation(-12, FromMatchSeconds(0.8f), swings: 1);
    }
}
