namespace Rimvale.Match;

/// <summary>
/// The card that sets its owner's next balls on fire, so that their baskets score more points. It lasts for a few throws, but ends with a
/// miss.
/// </summary>
[CardKind(CARD_TYPE.ON_FIRE)]
public sealed class OnFireFx : CardFx
{
    SceneObject _raven = null!;
    SceneObject _bucket = null!;
    BallFire? _lastFire;

    public override int Attempts => Math.Max(1, (int)Value);

    /// <summary>
    /// The middle zone, as long as the card has throws left. With balls from the far zone, the card would either end before it is of any
    /// use, or decide the whole match.
    /// </summary>
    public override int? BallZone => Card.numAttempts > 0 ? 2 : null;

    public override bool GoesWithBall => true;

    public override bool EndsWithMiss => true;

    protected override void Build()
    {
        _raven = Draw("effects/fire-raven", 196, 273).Object;
        _bucket = Draw("effects/bucket", 250, 212).Object;
        SitOnArm(_raven, 84);
        SitOnArm(_bucket, 84);
        _bucket.Scale = new(0.62f);
        _bucket.Rotation = 8;
    }

    protected override void Begin(CardContextData? context)
    {
        Arrive(_raven, new(-3, 1.5f));
        Arrive(_bucket, new(-3, 1.5f));
        Play(EffectSounds.Caw, 0.7f);
        if (WaitingBall is { } ball) Ignite(ball);
    }

    protected override float End()
    {
        // Water from the bucket puts the fire out.
        _bucket.TweenRotation(-115, FromMatchSeconds(0.25f)).Ease(Easing.OutBack);
        var water = _bucket.Parent!.Add("Water");
        water.Position = _bucket.Position + new Vector2(0.35f, -0.2f);
        water.Add(new Particles
        {
            Pictures = [Shown("effects/drop")], Rate = 46, Duration = 0.5f, EmitterSize = new(0.5f, 0.1f), Direction = (-70, -20),
            Speed = (1, 2.5f), Gravity = new(0, -14),
            Life = (0.5f, 0.8f), Size = (0.6f, 1),
        });
        Play(EffectSounds.Hiss, 0.9f);
        if (_lastFire.IfAlive() is { Ball.isThrown: false } fire) fire.PutOut();
        After(FromMatchSeconds(0.9f), () =>
        {
            Leave(_raven, new(-3, 2));
            Leave(_bucket, new(-3, 2));
        });
        return 1.5f;
    }

    public override void BallGenerated(RGBall ball)
    {
        if (ActsOn(ball)) Ignite(ball);
    }

    public override void BallThrown(RGBall ball)
    {
        if (ActsOn(ball)) Play(EffectSounds.Ignite, 0.5f);
    }

    void Ignite(RGBall ball)
    {
        _lastFire = ball.Tint.Object.Add("Fire").Add(new BallFire { Ball = ball });
        Play(EffectSounds.Ignite, 0.8f);
    }

    /// <summary>The flames on one ball. Once the ball is thrown, they burn until it is removed, even if the card ends before.</summary>
    sealed class BallFire : Component
    {
        static readonly Curve Fading = new((0, 0.3f), (0.2f, 1), (1, 0));

        SceneObject _flames = null!;
        SceneObject _tail = null!;
        SceneObject _embers = null!;
        float _time;

        public required RGBall Ball { get; init; }

        public void PutOut()
        {
            Ball.IsBurning = false;
            _embers.Get<Particles>().Stop();
            _flames.TweenScale(0, 0.2f).Then(Object.Destroy);
        }

        protected override void OnCreated()
        {
            Ball.IsBurning = true;
            _flames = Draw("effects/flames", 0.15f);
            _flames.Position = new(0, 0.1f);
            _tail = Draw("effects/fire-tail", 0.15f);
            _tail.Scale = new(0.9f);
            _tail.IsOn = false;
            _embers = Object.Add("Embers");
            _embers.Depth = 0.1f;
            _embers.Add(new Particles
            {
                Pictures = [Picture("effects/ember")], Loops = true, Rate = 16, Radius = RGBall.Radius * 0.8f, Direction = (60, 120),
                Speed = (0.5f, 1.8f), Gravity = new(0, -2),
                Life = (0.4f, 0.9f), Size = (0.5f, 0.9f), Sizes = Fading, Rotation = (-30, 30),
            });
        }

        protected override void OnLateFrame()
        {
            _time += Clock.Delta;
            var flicker = 0.07f * MathF.Sin(_time * 19) + 0.05f * MathF.Sin(_time * 31);
            _flames.IsOn = !Ball.isThrown;
            _tail.IsOn = Ball.isThrown;
            if (_flames.IsOn)
            {
                _flames.WorldRotation = 6 * MathF.Sin(_time * 5);
                _flames.Scale = new(1.45f + flicker, 1.55f - flicker);
                return;
            }
            var velocity = Ball.rigidBody.Velocity;
            if (velocity.LengthSquared() > 1) _tail.WorldRotation = float.RadiansToDegrees(MathF.Atan2(velocity.Y, velocity.X));
            // A slow ball has a short tail.
            _tail.Scale = new Vector2(Math.Clamp(velocity.Length() / 11, 0.35f, 0.95f), 0.85f) * (1 + flicker);
        }

        Picture Picture(string name) => Ball.Side.ApplyLook(Host.Art[name]);

        SceneObject Draw(string picture, float depth)
        {
            var it = Object.Add(picture);
            it.Depth = depth;
            it.Add(new Sprite { Picture = Picture(picture) });
            return it;
        }
    }
}
