/*
 * Shortens the wait for a ball and shows an engine where the next one will appear. UpdateWithDelta
 * notices a newly scheduled ball and lets the engine grow there, BallGenerated replaces the engine
 * with steam, and BallThrown gives the ball a trail of puffs. The engine's IsOn flag links these
 * steps: BallGenerated and End animate it only while it is set.
 */
namespace Rimvale.Match;

/// <summary>The card that makes its owner's next balls appear sooner. A steam engine brings them.</summary>
[CardKind(CARD_TYPE.PISTONS)]
public sealed class RapidFireFx : CardFx
{
    /// <summary>
    /// The scheduled ball that the engine was last started for, so that repeated updates don't
    /// restart the growth.
    /// </summary>
    ScheduledBall? _awaited;
    SceneObject _engine = null!;
    Particles _steam = null!;

    /// <summary>
    /// The sign of the value doesn't matter: a wait of 3 becomes 2 with either 1 or -1.
    /// </summary>
    public override float BallWait(float wait) => wait - MathF.Abs(Value);

    protected override void Build()
    {
        _engine = Draw("effects/engine-front", 0, 0).Object;
        _engine.Depth = -0.8f;
        _engine.IsOn = false;
        var steam = Object.Add("Steam");
        steam.Depth = -1.2f;
        _steam = steam.Add(new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/puff")], Bursts = [(0, 12)], Radius = 0.4f, Speed = (1.5f, 4), Drag = 2.5f,
            Gravity = new(0, 1.5f), Life = (0.5f, 1.1f),
            Size = (0.5f, 1.1f), Sizes = PuffSizes, Rotation = (0, 360),
        });
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        if (Side.Balls.Scheduled is not { } next || next == _awaited || !next.IsStillScheduled()) return;
        _awaited = next;
        // Hide the usual loading ring, because the engine takes its place.
        Side.Court.ballRingLoading?.Hide();
        // The engine may still be shrinking after the previous ball, and that tween would work
        // against the new growth.
        _engine.StopTweens();
        _engine.IsOn = true;
        _engine.Position = OnCourt(next.areaPos);
        _engine.Scale = new(0.2f);
        // The growth lasts as long as the ball takes to be made, but at least 0.12, so that it
        // stays visible for a nearly finished ball.
        _engine.TweenScale(1, Math.Max(0.12f, FromMatchSeconds(next.secondsToMake))).Ease(Easing.OutBack);
        _engine.Rotation = 0;
        Play(EffectSounds.Toot, 0.5f);
    }

    public override void BallGenerated(RGBall ball)
    {
        if (!ActsOn(ball) || !_engine.IsOn) return;
        _steam.Object.Position = _engine.Position;
        _steam.Play();
        _engine.StopTweens();
        _engine.TweenScale(0, FromMatchSeconds(0.15f)).Ease(Easing.InBack).Then(() => _engine.IsOn = false);
        Play(EffectSounds.Steam, 0.6f);
    }

    public override void BallThrown(RGBall ball)
    {
        if (!ActsOn(ball)) return;
        // The puffs hang on the ball's own object, so they travel with it and End doesn't stop
        // them.
        var puffs = ball.Tint.Object.Add("Puffs");
        puffs.Depth = 0.3f;
        puffs.Add(new Particles
        {
            Pictures = [Shown("effects/puff")], Loops = true, Rate = 17, Life = (0.4f, 0.6f), Size = (0.45f, 0.75f), Sizes = PuffSizes,
            Rotation = (0, 360),
        });
    }

    protected override float End()
    {
        Play(EffectSounds.Whistle, 0.7f);
        if (!_engine.IsOn) return 0;
        _steam.Object.Position = _engine.Position;
        _steam.Play();
        _engine.StopTweens();
        _engine.TweenScale(0, FromMatchSeconds(0.2f)).Ease(Easing.InBack);
        return 1;
    }
}
