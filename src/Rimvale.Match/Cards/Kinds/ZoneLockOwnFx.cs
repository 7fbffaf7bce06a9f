/*
 * Furnishes the seat from SeatFx with a single leg, a plush chair and popcorn, and lets the
 * popcorn react to balls that the card acts on. Build sets up one particle system that stays still
 * at first. A basket plays its burst of nine flakes with a sound, while a miss throws up a single
 * flake silently.
 */
namespace Rimvale.Match;

/// <summary>The card that makes all balls of its owner wait on a plush seat in one zone, with popcorn.</summary>
[CardKind(CARD_TYPE.ZONE_LOCK_OWN)]
public sealed class ZoneLockOwnFx : SeatFx
{
    Particles _flakes = null!;

    protected override ClipVariations RiseSound => EffectSounds.Pop;

    protected override void Build()
    {
        base.Build();
        AddLeg("effects/front-seat-post", "effects/front-seat-foot", -4, 104);
        AddPart(Seat, "effects/front-seat", 0, 0, 1.1f);
        var popcorn = AddPart(Seat, "effects/popcorn", 150, 44, 0.9f, depth: -0.1f);
        // The flakes hang below the popcorn in the object tree, so they start from it wherever the
        // seat moves.
        var flakes = popcorn.Add("Flakes");
        flakes.Position = new(0, 0.9f);
        _flakes = flakes.Add(new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/popcorn-flake")], Bursts = [(0, 9)], EmitterSize = new(0.4f, 0.1f),
            Direction = (60, 120), Speed = (3, 5.5f),
            Gravity = new(0, -10), Life = (0.7f, 1.1f), Size = (0.5f, 0.8f), Spin = (-300, 300),
        });
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        _flakes.Play();
        Play(EffectSounds.PopPop);
    }

    public override void BasketNotScored(RGBall ball, BallThrowResult result)
    {
        if (ActsOn(ball)) _flakes.Burst(1);
    }
}
