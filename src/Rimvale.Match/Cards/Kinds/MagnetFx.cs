/*
 * Pulls falling balls towards the hoop with one push each, and shows a magnet with a helmet and a
 * spoon stuck to it. Attract runs after physics steps and does the pulling, while Begin and End
 * switch the rim's magnet mode and let the things fly in or drop. Pushes on _rattle come from
 * balls, baskets and landing things, and OnLateFrame shows them as a shaking of the helmet and the
 * spoon.
 */
namespace Rimvale.Match;

/// <summary>
/// The card that puts a magnet below its owner's rim. It pulls nearby falling balls towards the hoop, and iron things out of the crowd.
/// </summary>
[CardKind(CARD_TYPE.MAGNET)]
public sealed class MagnetFx : CardFx
{
    /// <summary>How far the magnet reaches if the card's value is 1, in world units.</summary>
    const float Reach = 1.1f;

    /// <summary>The strength of the single push that a ball gets, in world units per game second.</summary>
    const float Force = 1.3f;

    /// <summary>
    /// The balls that have had their push. They stay in the list, so a ball that remains in reach
    /// isn't pushed at each step.
    /// </summary>
    readonly List<RGBall> _bent = [];
    readonly Swing _rattle = new(stiffness: 420, damping: 6);
    SceneObject _magnet = null!;
    SceneObject _helmet = null!;
    SceneObject _spoon = null!;

    protected override void Build()
    {
        _magnet = AddTo(Post.BeforeBoard, "Magnet");
        Add("effects/magnet", 398, 390, 1.15f, 0);
        _helmet = Add("effects/magnet-helmet", 534, 462, 0.95f, -62);
        _spoon = Add("effects/magnet-spoon", 482, 552, 0.95f, 72);
        _magnet.IsOn = false;
        // The listener is there from Build on, so Attract itself checks whether the card is
        // active.
        Listen(Game.physicsManager.Stepped, Attract);

        SceneObject Add(string picture, float x, float y, float size, float rotation)
        {
            var it = DrawOn(_magnet, picture, x, y).Object;
            // OnLateFrame puts the parent at the middle of the hoop, so the parts must be placed
            // relative to that point.
            it.Position -= new Vector2(HoopGroup.RimMiddle, 0);
            (it.Scale, it.Rotation) = (new(size), rotation);
            return it;
        }
    }

    protected override void Begin(CardContextData? context)
    {
        Post.SetHoopEdgesMagnetMode(true);
        _magnet.IsOn = true;
        _magnet.Scale = new(1.7f);
        _magnet.TweenScale(1, FromMatchSeconds(0.2f)).Ease(Easing.InQuad);
        Play(HoopSounds.Hum);
        // With 0.3 for the flight, the helmet lands after 0.75 match seconds and the spoon after
        // 1.05.
        Stick(_helmet, new(3.5f, -3), 0.45f);
        Stick(_spoon, new(2, -4.5f), 0.75f);
    }

    protected override float End()
    {
        Post.SetHoopEdgesMagnetMode(false);
        Drop(_helmet, 140);
        Drop(_spoon, -260);
        // The first child is the magnet's own picture, because Build adds it before the helmet and
        // the spoon. Keep that order.
        _magnet.Children[0].TweenScale(0, FromMatchSeconds(0.25f)).Ease(Easing.InBack);
        After(FromMatchSeconds(0.55f), () => Play(HoopSounds.Clatter));
        return 0.8f;
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        _rattle.Push(420);
        Play(HoopSounds.Clatter, 0.6f);
    }

    protected override void OnLateFrame()
    {
        _magnet.WorldPosition = Post.GetHoopMiddlePosition();
        var angle = _rattle.Advance(Clock.Delta);
        // Once the card ends, Drop turns the two things, and setting their rotation here would
        // undo that. The angles −62 and 72 are those from Build; a rattle of 10 gives −52 and 56.
        if (IsFxActive) (_helmet.Rotation, _spoon.Rotation) = (-62 + angle, 72 - 1.6f * angle);
    }

    /// <summary>Pushes each falling ball near the hoop towards it, once.</summary>
    void Attract()
    {
        if (!IsFxActive) return;
        var target = Post.GetHoopMiddlePosition() + new Vector2(0, 0.1f);
        foreach (var ball in Side.Court.balls)
        {
            // Leaves out balls that are not thrown yet, already resolved, still rising or already
            // pushed.
            if (!ball.isThrown || ball.ballPhysicallyResolved || ball.rigidBody.Velocity.Y > 0 || _bent.Contains(ball)) continue;
            var way = target - ball.Object.WorldPosition;
            // A positive Y means that the ball is already below the target. The reach grows with
            // the card's value: 2 gives 2.2 units.
            if (way.Y > 0 || way.Length() > Reach * Value) continue;
            _bent.Add(ball);
            ball.rigidBody.Push(Vector2.Normalize(way) * Force);
            _rattle.Push(160);
            Flash("effects/magnet-spark", ball.Object.WorldPosition + way * 0.3f + new Vector2(0, 0.35f), 0.9f);
            Play(HoopSounds.Crackle, 0.8f);
        }
    }

    void Stick(SceneObject it, Vector2 from, float after)
    {
        // The place from Build is the goal, so read it before moving the thing away.
        var place = it.Position;
        it.Position += from;
        it.TweenPosition(place, FromMatchSeconds(0.3f)).Delay(FromMatchSeconds(after)).Ease(Easing.InQuad).Then(() =>
        {
            _rattle.Push(260);
            Play(HoopSounds.Clank);
        });
    }

    static void Drop(SceneObject it, float spin)
    {
        // A thing that is still flying in would otherwise be drawn back to its place while it
        // falls.
        it.StopTweens();
        it.TweenPosition(it.Position - new Vector2(-0.5f, 6.5f), FromMatchSeconds(0.6f)).Ease(Easing.InQuad);
        it.TweenRotation(it.Rotation + spin, FromMatchSeconds(0.6f));
    }
}
