/*
 * Puts wings and a launch track on a ball that is about to take off, and shows the local player a
 * hand that demonstrates the swipe. BallGenerated starts the wait for a ball, UpdateWithDelta
 * lights the track's steps as that wait goes on, and BallThrown clears `_waiting` and hides the
 * track. Swiped ends the demonstration. The wings run on their own: a Wings component hangs on its
 * ball and watches that ball's state, so End leaves them alone.
 */
namespace Rimvale.Match;

/// <summary>
/// The card that makes the opponent's balls take off by themselves, with wings. The opponent must swipe them into the hoop.
/// </summary>
[CardKind(CARD_TYPE.SLAM_DUNK)]
public sealed class SlamDunkFx : CardFx
{
    static readonly Vector2 HandPlace = DesignSheet.At(560, 420);

    SceneObject _hand = null!;
    SceneObject _track = null!;
    readonly SceneObject[] _steps = new SceneObject[3];
    RGBall? _waiting;
    float _waited;
    float _time;
    bool _hasSwiped;

    /// <summary>
    /// A Value of 0 or less counts as 1, so the result is never null and always positive: 0 gives
    /// 1, and 1.5 gives 1.5.
    /// </summary>
    public override float? AutoThrow => Value > 0 ? Value : 1;

    public override string Prompt => "swipe_slamdunk";

    protected override void Build()
    {
        _track = Object.Add("Launch");
        _track.Depth = -0.5f;
        _track.Add(new Sprite { Picture = Shown("effects/launch-track") });
        for (var i = 0; i < _steps.Length; i++)
        {
            _steps[i] = _track.Add("Step");
            _steps[i].Depth = -0.01f;
            _steps[i].Add(new Sprite { Picture = Shown($"effects/launch-step-{i + 1}") });
        }
        _track.IsOn = false;
        // The hand shows the local player how to swipe.
        _hand = Object.Add("Hand");
        _hand.Depth = -2;
        _hand.Add(new Sprite { Picture = Host.Art["match/hand-pressed"] });
        var trail = _hand.Add("Swipe");
        trail.Rotation = -138;
        trail.Scale = new(0.6f);
        trail.Depth = 0.1f;
        trail.Add(new Sprite { Picture = Host.Art["effects/swipe-trail"] });
        _hand.IsOn = false;
    }

    /// <summary>
    /// A ball that already waits when the card begins is passed to BallGenerated by hand, so that
    /// it gets the same setup as later ones.
    /// </summary>
    protected override void Begin(CardContextData? context)
    {
        Listen(Game.gameEventManager.OnBallSwiped, Swiped);
        // A ball that the player is already aiming doesn't take off.
        if (WaitingBall is { didStartDragging: false } ball) BallGenerated(ball);
    }

    protected override float End()
    {
        _hand.IsOn = _track.IsOn = false;
        return 0;
    }

    public override void BallGenerated(RGBall ball)
    {
        if (!ActsOn(ball)) return;
        (_waiting, _waited) = (ball, 0);
        ball.Tint.Object.Add("Wings").Add(new Wings { Ball = ball });
        var way = OnCourt(ball.Object.WorldPosition);
        _track.Position = way;
        // Up and towards the hoop.
        _track.Rotation = 142;
        _track.IsOn = true;
        // The steps may still be lit from the ball before.
        foreach (var step in _steps) step.IsOn = false;
    }

    public override void BallThrown(RGBall ball)
    {
        if (!ActsOn(ball)) return;
        (_waiting, _track.IsOn) = (null, false);
        Play(EffectSounds.Flap);
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        _waited += gameSeconds;
        // The steps come on after 0.23, 0.395 and 0.56 match seconds. Without a waiting ball the
        // track is hidden, and its child steps with it, so they need no update.
        if (_waiting is not null)
            for (var i = 0; i < _steps.Length; i++)
                _steps[i].IsOn = _waited > FromMatchSeconds(0.23f + 0.165f * i);
        // The comparison with true also covers the null before any ball has been thrown, which
        // keeps the hand hidden.
        _hand.IsOn = !_hasSwiped && Side.IsOwn && Game.worldSimulation.GetLastThrownBall()?.CanSlam() == true;
        // The remainder runs from 0 to 1 in about 0.9 seconds, so the hand glides 1.2 units left
        // and 0.9 up, then jumps back.
        _hand.Position = HandPlace + new Vector2(-1.2f, 0.9f) * (_time * 1.1f % 1);
    }

    void Swiped(RGBall ball)
    {
        if (!ActsOn(ball)) return;
        _hasSwiped = true;
        Play(EffectSounds.Whoosh);
    }

    /// <summary>The wings of one ball. They flap until the ball has been swiped or its flight is decided.</summary>
    sealed class Wings : Component
    {
        readonly SceneObject[] _wings = new SceneObject[2];

        public required RGBall Ball { get; init; }

        protected override void OnCreated()
        {
            Object.Depth = 0.1f;
            for (var i = 0; i < _wings.Length; i++)
            {
                var wing = _wings[i] = Object.Add("Wing");
                wing.Position = new Vector2(i == 0 ? 22 : -22, 8) * DesignSheet.UnitsPerPoint;
                // The negative width mirrors the second wing.
                wing.Scale = new(i == 0 ? 0.8f : -0.8f, 0.8f);
                wing.Add(new Sprite { Picture = Ball.Side.ApplyLook(Host.Art["effects/ball-wing"]) });
            }
        }

        protected override void OnLateFrame()
        {
            // Cancels the ball's spin, so that the wings stay upright.
            Object.WorldRotation = 0;
            if (Ball.isThrown && !Ball.CanSlam())
            {
                // The wings fall off.
                Object.SetParent(Ball.Object.Parent!);
                // The new parent frees the fall from the ball's motion. Only this component is
                // destroyed at once, so that the next frame doesn't start the fall again. Its
                // object lives until the tween ends.
                Object.TweenPosition(Object.Position - new Vector2(0, 3), 0.8f).Ease(Easing.InQuad).Then(Object.Destroy);
                Destroy();
                return;
            }
            // On a waiting ball the wings swing 8 degrees either way, on a thrown one 34 degrees
            // and almost three times as fast.
            var angle = (Ball.isThrown ? 34 : 8) * MathF.Sin((float)Clock.Now * (Ball.isThrown ? 24 : 9));
            (_wings[0].Rotation, _wings[1].Rotation) = (angle, -angle);
        }
    }
}
