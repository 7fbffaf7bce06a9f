namespace Rimvale.Match;

/// <summary>The card that makes its owner's clean shots score more points. The hoop sleeps, and clean shots don't wake it.</summary>
[CardKind(CARD_TYPE.CLEAN_SHOT)]
public sealed class CleanShotFx : CardFx
{
    /// <summary>How long a breath of the hoop takes, in game seconds.</summary>
    const float Breath = 3.2f;

    SceneObject _cap = null!;
    SceneObject _eyes = null!;
    SceneObject _bubble = null!;
    Particles _bubbles = null!;
    float _time;

    protected override void Build()
    {
        _eyes = DrawOn(Post.OnBoard, "effects/sleepy-eyes", 318, 238).Object;
        _cap = DrawOn(Post.OnBoard, "effects/night-cap", 310, 194).Object;
        _bubble = DrawOn(Post.OnBoard, "effects/soap-bubble", 344, 254).Object;
        _bubble.Depth = -0.1f;
        // The bubble grows out of the hoop's nose.
        _bubble.Get<Sprite>().Pivot = new(0.1f, 0.6f);
        _eyes.IsOn = _cap.IsOn = _bubble.IsOn = false;
        var bubbles = Object.Add("Bubbles");
        bubbles.Depth = BasketPost.FrontDepth - 0.1f;
        _bubbles = bubbles.Add(new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/soap-bubble")], Bursts = [(0, 9)], Radius = 0.5f, Direction = (-30, 80),
            Speed = (0.8f, 3), Drag = 1.8f, Gravity = new(0, 0.8f),
            Life = (0.9f, 1.9f), Size = (0.3f, 0.8f), Sizes = new Curve((0, 0.3f), (0.2f, 1), (0.95f, 1.1f), (1, 0)),
        });
        Listen(Post.RimHit, _ => Pop());
    }

    protected override void Begin(CardContextData? context)
    {
        _eyes.IsOn = _cap.IsOn = _bubble.IsOn = true;
        Arrive(_cap, new(0, 2.5f));
        _eyes.Scale = new(1, 0);
        _eyes.TweenScale(1, FromMatchSeconds(0.3f)).Delay(FromMatchSeconds(0.3f));
        Play(HoopSounds.Yawn, 0.7f);
    }

    protected override float End()
    {
        Pop();
        _bubble.IsOn = false;
        _eyes.TweenScale(new Vector2(1, 0), FromMatchSeconds(0.2f));
        Leave(_cap, new(-0.6f, 3));
        Play(HoopSounds.Yawn);
        return 0.5f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        var before = _time;
        _time += gameSeconds;
        if (before < 0) return;
        if ((int)(before / Breath) != (int)(_time / Breath) || before == 0) Play(HoopSounds.Snore, 0.7f);
        _bubble.Scale = new(0.25f + 0.75f * (0.5f - 0.5f * MathF.Cos(MathF.Tau * _time / Breath)));
        _cap.Rotation = 3 * MathF.Sin(MathF.Tau * _time / Breath);
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball) || !result.isCleanShot) return;
        _bubbles.Object.WorldPosition = Post.GetHoopMiddlePosition() - new Vector2(0, 0.6f);
        _bubbles.Play();
        Play(EffectSounds.Ping, 0.7f);
    }

    /// <summary>Bursts the bubble at the sleeping hoop's nose, as if the hoop woke up. After a moment it falls asleep again.</summary>
    void Pop()
    {
        if (_time < 0 || !_bubble.IsActiveInHierarchy) return;
        _time = -1.2f;
        Flash("effects/burst", _bubble.WorldPosition + new Vector2(0.1f, 0), 0.35f);
        _bubble.Scale = Vector2.Zero;
        _cap.PunchPosition(new(0, 0.3f), FromMatchSeconds(0.4f), swings: 1);
        Play(HoopSounds.Pop);
    }
}
