/*
 * Shakes one side's hoop and blurs its shot advice while a mole sets off blasts. Build places the
 * scenery, Begin lets it grow, and UpdateWithDelta then runs two countdowns: a short one that
 * rattles the hoop and a long one for the blasts. Where Side.IsOwn holds, the camera shakes too,
 * and the display follows it each late frame until the effect is destroyed.
 */
namespace Rimvale.Match;

/// <summary>The card that makes the opponent's court shake, because a mole blasts the floor open.</summary>
[CardKind(CARD_TYPE.EARTHQUAKE)]
public sealed class EarthquakeFx : CardFx
{
    /// <summary>Game seconds between two blasts.</summary>
    const float Rhythm = 2.4f;

    SceneObject _rift = null!;
    SceneObject _mole = null!;
    SceneObject _plunger = null!;
    SceneObject _hill = null!;
    Particles _pebbles = null!;
    readonly Sprite[] _marks = new Sprite[2];
    /// <summary>
    /// The first blast comes after half a Rhythm, later ones after a whole one.
    /// </summary>
    float _untilBlast = 1.2f;
    /// <summary>
    /// Starting at 0 makes the hoop rattle on the first update.
    /// </summary>
    float _untilRattle;
    float _time;

    /// <summary>
    /// Added, not assigned, so that blur from other cards is kept.
    /// </summary>
    public override void Advise(ref ShotAdvice advice) => advice.Blur += Value;

    protected override void Build()
    {
        _rift = Add("effects/rift", 860, 918, 1.15f, 3);
        _mole = Add("results/guest-mole", 846, 896, 1.4f, 2.9f);
        _plunger = Add("effects/plunger", 946, 900, 1.15f, 2.8f);
        _plunger.Rotation = -6;
        _hill = Add("effects/molehill", 874, 924, 1.15f, 2.7f);
        for (var i = 0; i < _marks.Length; i++)
        {
            _marks[i] = Draw("effects/shake-mark", 548 + 58 * i, 430 + 10 * i);
            _marks[i].Object.Rotation = 10;
            _marks[i].Object.Scale = new(i == 0 ? 1 : 0.7f);
            // Hidden until UpdateWithDelta makes them flicker.
            _marks[i].Alpha = 0;
        }
        var pebbles = Object.Add("Pebbles");
        pebbles.Position = DesignSheet.At(870, 905);
        pebbles.Depth = -1.2f;
        // The pebbles come only from Burst: one with each rattle, nine with each blast.
        _pebbles = pebbles.Add(new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/pebble")], EmitterSize = new(5, 0.1f), Direction = (60, 120), Speed = (2.5f, 6),
            Gravity = new(0, -13), Life = (0.5f, 0.9f), Size = (0.6f, 1.15f),
            Rotation = (0, 360), Spin = (-300, 300),
        });

        SceneObject Add(string picture, float x, float y, float scale, float depth)
        {
            var it = Draw(picture, x, y).Object;
            (it.Scale, it.Depth) = (new(scale), depth);
            return it;
        }
    }

    protected override void Begin(CardContextData? context)
    {
        // Shake the camera only for the player who is attacked. The one who plays the card must still be able to aim.
        if (Side.IsOwn) Game.cameraController.ShakeCamera(Value * RimvaleGameConstants.earthquakeMagnitude);
        // The rift opens sideways, from no width at full height. End closes it the other way, by
        // its height.
        _rift.Scale = new(0, 1.15f);
        _rift.TweenScale(1.15f, FromMatchSeconds(0.3f)).Ease(Easing.OutBack);
        foreach (var it in new[] { _hill, _mole, _plunger })
        {
            // Remember the size that Build gave before setting it to zero, because the mole is
            // larger than the other two.
            var size = it.Scale;
            it.Scale = Vector2.Zero;
            it.TweenScale(size, FromMatchSeconds(0.3f)).Ease(Easing.OutBack).Delay(FromMatchSeconds(0.25f));
        }
        Loop(EffectSounds.Quake, 0.8f);
    }

    protected override float End()
    {
        if (Side.IsOwn) Game.cameraController.StopShake();
        foreach (var mark in _marks) mark.Alpha = 0;
        foreach (var it in new[] { _plunger, _mole, _hill })
        {
            // If the card ends early, the growth from Begin may still be running and would work
            // against the shrinking.
            it.StopTweens();
            it.TweenScale(0, FromMatchSeconds(0.25f)).Ease(Easing.InBack);
        }
        // The rift waits 0.25, just as long as the others take to shrink into it, and then closes.
        _rift.TweenScale(new Vector2(1.15f, 0), FromMatchSeconds(0.35f)).Ease(Easing.InBack).Delay(FromMatchSeconds(0.25f));
        Play(EffectSounds.CannonThud, 0.5f);
        return 0.8f;
    }

    protected override void OnLateFrame()
    {
        // Move the display with the camera, so that the scores stand still.
        if (Side.IsOwn) Game.hudManager.Object.Position = Game.cameraController.Object.Position;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // The last late frame may have left the display shifted with the camera, so put it back.
        if (Side.IsOwn) Game.hudManager.Object.Position = Vector2.Zero;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        // Each mark switches nine times a second, and i shifts the second one by a step, so that
        // one is on while the other is off. At 0.05 seconds the values are 0 and 1: the first mark
        // shows, the second doesn't.
        for (var i = 0; i < _marks.Length; i++) _marks[i].Alpha = (int)(_time * 9 + i) % 2 == 0 ? 1 : 0;
        _untilRattle -= gameSeconds;
        if (_untilRattle <= 0)
        {
            // The countdown is set anew and drops any remainder, so a long step gives one rattle,
            // not several. The blast below works the same way.
            _untilRattle = 0.16f;
            Post.hoopGroup.Shake(3, isFromAbove: (int)(_time * 11) % 2 == 0);
            _pebbles.Burst(1);
        }
        _untilBlast -= gameSeconds;
        // What follows runs only on a blast. Put anything that is needed on every update above
        // this line.
        if (_untilBlast > 0) return;
        _untilBlast = Rhythm;
        // The mole dips as the plunger is squeezed, so it seems to press it down.
        _mole.PunchPosition(new(0, -0.18f), 0.5f, swings: 1);
        _plunger.PunchScale(new(0, -0.35f), 0.5f, swings: 1);
        _pebbles.Burst(9);
        Play(EffectSounds.Blast, 0.8f);
        if (Side.IsOwn) Host.Find<Crowd>()?.Jolt(0.6f);
    }
}
