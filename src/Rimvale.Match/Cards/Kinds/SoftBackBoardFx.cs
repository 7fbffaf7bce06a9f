/*
 * Covers the board with a soft collision shape and a drawn pillow, which are separate objects: the
 * shape never deforms, only the picture does. Begin switches the shape on and End switches it off.
 * In between, a hard enough contact reaches Sink, which pushes `_dent`, and UpdateWithDelta turns
 * that swing into the pillow's squashed scale. The goose and the feathers only decorate this.
 */
namespace Rimvale.Match;

/// <summary>The card that puts a pillow on its owner's board, where balls sink in and drop. A goose watches them.</summary>
[CardKind(CARD_TYPE.SOFT_BACKBOARD)]
public sealed class SoftBackBoardFx : CardFx
{
    // The shape of the pillow for collisions, relative to the post. Its top slopes, so that no ball comes to rest there.
    static readonly Vector2[] Shape =
        [new(-0.6f, 0.08f), new(0.12f, 0.08f), new(0.16f, 0.4f), new(0.16f, 1.9f), new(0.04f, 2.25f), new(-0.25f, 2.5f), new(-0.6f, 2.2f)];

    readonly Swing _dent = new(stiffness: 90, damping: 9);
    SceneObject _pillow = null!;
    SceneObject _goose = null!;
    PolygonCollider _physics = null!;
    Particles _feathers = null!;
    float _untilPluck = 1.5f;

    protected override void Build()
    {
        // Off until Begin, so that the board keeps its usual bounce while the card is only built.
        _physics = AddTo(Post.OnBoard, "SoftBoard")
            .Add(new PolygonCollider { Points = Shape, Friction = 0.5f, Tag = BasketPost.SoftBoardTag, IsOn = false });
        _physics.ContactBegan += Sink;
        var pillow = DrawOn(Post.OnBoard, "effects/feather-board", 316, 309);
        pillow.Pivot = new(0.5f, 0.5f);
        _pillow = pillow.Object;
        _pillow.Scale = Vector2.Zero;
        _goose = Draw("effects/goose", 210, 292).Object;
        SitOnArm(_goose, 112);
        _goose.Depth = -0.01f;
        var feathers = Object.Add("Feathers");
        feathers.Depth = BasketPost.FrontDepth - 0.1f;
        // Waits for Sink to play it, once the emitter is at the point of contact.
        _feathers = feathers.Add(new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/feather")], Bursts = [(0, 7)], Radius = 0.25f, Direction = (-20, 110),
            Speed = (2, 5), Drag = 2.6f, Gravity = new(0, -1.6f),
            Life = (1.2f, 2.4f), Size = (0.55f, 1), Sizes = new Curve((0, 0.6f), (0.1f, 1), (0.8f, 1), (1, 0)),
            Rotation = (0, 360), Spin = (-140, 140),
        });
    }

    protected override void Begin(CardContextData? context)
    {
        _physics.IsOn = true;
        _pillow.TweenScale(1, FromMatchSeconds(0.4f)).Ease(Easing.OutBack);
        Arrive(_goose, new(-3, 1.2f));
        Play(HoopSounds.Puff);
        After(FromMatchSeconds(0.4f), () => Play(HoopSounds.Honk, 0.8f));
    }

    protected override float End()
    {
        _physics.IsOn = false;
        // The pillow may still be growing if the card ends early, and that tween would work
        // against the shrinking.
        _pillow.StopTweens();
        _pillow.TweenScale(0, FromMatchSeconds(0.35f)).Ease(Easing.InBack);
        _goose.StopTweens();
        Leave(_goose, new(-3, 1.5f));
        Play(HoopSounds.Puff, 0.7f);
        return 0.5f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        var dent = _dent.Advance(gameSeconds);
        // A dent of 0.2 gives a scale of 0.8 by 1.08. Near zero the scale is left alone, because
        // writing it each frame would override the tweens of Begin and End.
        if (MathF.Abs(dent) > 0.001f) _pillow.Scale = new(1 - dent, 1 + 0.4f * dent);
        if ((_untilPluck -= gameSeconds) > 0) return;
        // The next pluck comes 2 to 4 seconds later.
        _untilPluck = 2 + 2 * Random.Shared.NextSingle();
        _goose.PunchRotation(-9, FromMatchSeconds(0.5f), swings: 3);
    }

    void Sink(Contact contact)
    {
        // Triggers have no body that could sink in, and slow touches, as of a rolling ball, would
        // puff again and again.
        if (contact.Other.IsTrigger || contact.Speed < 0.5f) return;
        // The cap limits the push to 3.2, however fast the ball is. A speed of 5 gives 2.
        _dent.Push(0.4f * MathF.Min(contact.Speed, 8));
        _feathers.Object.WorldPosition = contact.Point;
        _feathers.Play();
        // The goose watches its feathers fly away.
        _goose.PunchRotation(16, FromMatchSeconds(0.8f), swings: 1);
        Play(HoopSounds.Puff);
    }
}
