namespace Rimvale.Match;

/// <summary>
/// The card that makes the opponent's balls count only if they bounce off the floor first. A spring appears where they hit the floor.
/// </summary>
[CardKind(CARD_TYPE.BOUNCE_SHOT)]
public sealed class BounceShotFx : CardFx
{
    SceneObject _spring = null!;
    Sprite _mark = null!;
    SceneObject _animal = null!;
    Vector2 _perch;
    float _excitement;

    public override string Prompt => "bounce_only";

    public override float? FloorThrow(int zone) => Card.cardData.cVL is { } values && zone <= values.Count ? values[zone - 1] : Value;

    protected override void Build()
    {
        _mark = Draw("effects/bounce-mark", 850, CourtPack.GroundOnSheet);
        _mark.Object.IsOn = false;
        _spring = Draw("effects/floor-spring", 850, CourtPack.GroundOnSheet).Object;
        _spring.Depth = 0.2f;
        _spring.Scale = new(1, 0);
        _animal = DrawAnimal(1046, WallTop + 4, 0.86f);
        _perch = _animal.Position;
        _animal.Depth = 3;
    }

    protected override void Begin(CardContextData? context)
    {
        PopUp(_animal);
        Ripple();
        Play(EffectSounds.Boing, 0.6f);
        foreach (var ball in Side.Court.balls) Watch(ball);
    }

    public override void BallGenerated(RGBall ball)
    {
        if (ActsOn(ball)) Watch(ball);
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        // A green mark shows where the aimed ball will hit the floor.
        var x = 0f;
        _mark.Object.IsOn = Side.IsOwn && Game.inputHelper.ShouldBounceTargetBeOnGround(out x);
        if (_mark.Object.IsOn) _mark.Object.Position = new(x, CourtPack.GroundY);
        // The animal hops, and higher just after a ball has hit the floor.
        _excitement = MathF.Max(0, _excitement - gameSeconds);
        _animal.Position = _perch + new Vector2(0, (0.14f + 0.5f * _excitement) * MathF.Abs(MathF.Sin((float)Clock.Now * 4)));
    }

    protected override float End()
    {
        _mark.Object.IsOn = false;
        DuckDown(_animal);
        Play(EffectSounds.Squeak);
        return 0.6f;
    }

    /// <summary>Shows rings on the floor, zone by zone, to draw attention to it.</summary>
    void Ripple()
    {
        for (var zone = 0; zone < 3; zone++)
        {
            var ring = Draw("effects/bounce-mark", 560 + 280 * zone, CourtPack.GroundOnSheet + 40);
            ring.Object.Depth = 0.3f;
            ring.Object.Scale = Vector2.Zero;
            ring.Object.TweenScale(2.4f, FromMatchSeconds(0.5f)).Ease(Easing.OutQuad).Delay(FromMatchSeconds(0.15f * zone));
            ring.TweenAlpha(0, FromMatchSeconds(0.25f)).Delay(FromMatchSeconds(0.15f * zone + 0.3f)).Then(ring.Object.Destroy);
        }
    }

    void Watch(RGBall ball) => ball.ActorCollider.ContactBegan += contact =>
    {
        if (contact.Other.Tag == RGBall.GroundTag && IsFxActive && ball.isThrown && !ball.ballPhysicallyResolved)
            Spring(OnCourt(ball.Object.WorldPosition).X);
    };

    void Spring(float x)
    {
        _excitement = 1;
        _spring.StopTweens();
        _spring.Position = new(x, CourtPack.GroundY);
        _spring.Scale = new(1, 0.15f);
        _spring.Sequence()
            .Add(_spring.TweenScale(new Vector2(1, 1.1f), FromMatchSeconds(0.12f)).Ease(Easing.OutBack))
            .Pause(FromMatchSeconds(0.35f))
            .Add(_spring.TweenScale(new Vector2(1, 0), FromMatchSeconds(0.2f)).Ease(Easing.InBack));
        Play(EffectSounds.Boing);
    }
}
