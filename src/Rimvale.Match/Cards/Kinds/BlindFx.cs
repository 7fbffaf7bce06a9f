namespace Rimvale.Match;

/// <summary>
/// The card that hides the opponent's hoop behind a sleeping cloud with a bubble at its nose. The cloud doesn't stop balls.
/// </summary>
[CardKind(CARD_TYPE.BLIND_TEST)]
public sealed class BlindFx : CardFx
{
    /// <summary>How long a breath of the cloud takes, in game seconds.</summary>
    const float Breath = 3.2f;

    /// <summary>How near the cloud's middle a ball must pass to burst the bubble, in world units. For a cloud with scale 1.</summary>
    const float Near = 1.1f;

    SceneObject _cloud = null!;
    SceneObject _cap = null!;
    SceneObject _bubble = null!;
    float _time;
    bool _hasBubble = true;
    float _size;

    public override void Advise(ref ShotAdvice advice) => advice.Blur += 0.4f * Value;

    protected override void Build()
    {
        _size = Value;
        _cloud = Object.Add("Cloud");
        _cloud.Position = DesignSheet.At(438, 430);
        // In front of the rim.
        _cloud.Depth = -1.8f;
        AddPart(_cloud, "effects/blind-cloud", 0, 0, 1.25f);
        _cap = AddPart(_cloud, "effects/cloud-night-cap", -28, -58, depth: -0.01f);
        _cap.Rotation = 10;
        _bubble = AddPart(_cloud, "effects/snore-bubble", 2, 44, 0.9f, -0.02f);
    }

    protected override void Begin(CardContextData? context)
    {
        _cloud.Scale = new(_size);
        Arrive(_cloud, new(1.5f, 4));
        Loop(EffectSounds.Snore, 0.6f);
    }

    protected override float End()
    {
        _cloud.StopTweens();
        _cloud.TweenScale(_size * 1.25f, FromMatchSeconds(0.2f)).Ease(Easing.OutQuad);
        foreach (var part in _cloud.Children) part.Get<Sprite>().TweenAlpha(0, FromMatchSeconds(0.2f));
        var puff = Object.Add("Puff");
        puff.Position = _cloud.Position;
        puff.Depth = -1.9f;
        puff.Add(new Particles
        {
            Pictures = [Shown("effects/puff")], Bursts = [(0, 14)], Radius = 0.8f, Speed = (1, 3), Drag = 2, Life = (0.4f, 0.9f),
            Size = (0.6f, 1.2f), Sizes = PuffSizes,
        });
        Play(EffectSounds.SoftPuff);
        return 0.8f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        var breath = 0.5f - 0.5f * MathF.Cos(_time / Breath * MathF.Tau);
        _cloud.Scale = new Vector2(1 + 0.05f * breath, 1 - 0.03f + 0.06f * breath) * _size;
        _cap.Rotation = 10 + 5 * breath;
        if (_hasBubble) _bubble.Scale = new(0.35f + 0.8f * breath);
        // A new bubble begins with the next breath.
        else if (breath < 0.05f) _hasBubble = true;
        if (!_hasBubble) return;
        foreach (var ball in Side.Court.balls)
            if (ball.isThrown && Vector2.Distance(ball.Object.WorldPosition, _cloud.WorldPosition) < Near * _size)
            {
                Burst();
                return;
            }
    }

    void Burst()
    {
        _hasBubble = false;
        _bubble.Scale = Vector2.Zero;
        _cloud.PunchPosition(new(0, 0.12f), FromMatchSeconds(0.4f), swings: 2);
        Play(EffectSounds.BubblePop);
    }
}
