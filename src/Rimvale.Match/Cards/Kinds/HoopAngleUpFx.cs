/*
 * Puts a top hat on both boards while the base class turns the hoops up. Each hat has its own
 * spring in _tilts at the same index, 0 for the player's own hoop and 1 for the opponent's. Rim
 * hits, baskets and the end of the card only push the springs, and OnLateFrame turns them into the
 * hats' rotation.
 */
namespace Rimvale.Match;

/// <summary>The card that tilts both hoops up, as if they looked down on everybody. They wear top hats.</summary>
[CardKind(CARD_TYPE.HOOP_TILT_UP)]
public sealed class HoopAngleUpFx : HoopAngleFx
{
    readonly SceneObject[] _hats = new SceneObject[2];
    readonly Swing[] _tilts = [new(stiffness: 130, damping: 4), new(stiffness: 130, damping: 4)];

    protected override bool IsUp => true;

    protected override void Build()
    {
        for (var i = 0; i < 2; i++)
        {
            // The listener needs its own variable: it would see i after the loop, when it is 2 and
            // beyond the array.
            var tilt = _tilts[i];
            _hats[i] = DrawOn(Posts[i].OnBoard, "effects/top-hat", 312, 188).Object;
            _hats[i].IsOn = false;
            // A contact at speed 3 pushes with 75, and from speed 7 on the push stays at 175.
            Listen(Posts[i].RimHit, contact => tilt.Push(25 * MathF.Min(contact.Speed, 7)));
        }
    }

    protected override void Begin(CardContextData? context)
    {
        base.Begin(context);
        foreach (var hat in _hats)
        {
            // Build left the hat at its resting place, so remember that before lifting it by 4.
            var place = hat.Position;
            hat.IsOn = true;
            hat.Position += new Vector2(0, 4);
            hat.TweenPosition(place, FromMatchSeconds(0.45f)).Ease(Easing.OutBounce);
        }
        After(FromMatchSeconds(0.3f), () => Play(HoopSounds.Snooty));
    }

    protected override float End()
    {
        base.End();
        foreach (var hat in _hats)
        {
            hat.StopTweens();
            // The second part reads the position only when the first has ended, so the fall
            // continues from there.
            hat.TweenPosition(hat.Position + new Vector2(-1.2f, 0.9f), FromMatchSeconds(0.25f)).Ease(Easing.OutQuad)
                .Then(() => hat.TweenPosition(hat.Position + new Vector2(-1.6f, -9), FromMatchSeconds(0.6f)).Ease(Easing.InQuad));
        }
        foreach (var tilt in _tilts) tilt.Push(700);
        Play(HoopSounds.HatOff);
        return 0.9f;
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        var side = ball.enemyBall ? 1 : 0;
        // The hoop raises its hat to the shot.
        _hats[side].PunchPosition(new(0, 0.55f), FromMatchSeconds(0.6f), swings: 1);
        _tilts[side].Push(90);
        if (side == 0) Play(HoopSounds.Snooty, 0.6f);
    }

    protected override void OnLateFrame()
    {
        for (var i = 0; i < 2; i++) _hats[i].Rotation = _tilts[i].Advance(Clock.Delta);
    }
}
