/*
 * Makes one side's balls bounce less from Begin until End, and gives each ball it pricks a Squash
 * component for the flattened look. Begin handles the ball that is already waiting, BallGenerated
 * those that come later. The bounce itself comes from the physics manager; Squash only changes how
 * the ball looks, by feeding the speed of its contacts into a small spring.
 */
namespace Rimvale.Match;

/// <summary>The card that lets air out of its owner's balls, so that they hardly bounce off the hoop and the board.</summary>
[CardKind(CARD_TYPE.DEFLATE_BALL)]
public sealed class DeflateFx : CardFx
{
    SceneObject _marmot = null!;
    Squash? _last;

    protected override void Build()
    {
        _marmot = Draw("effects/flat-marmot", 214, 272).Object;
        SitOnArm(_marmot, 72);
    }

    protected override void Begin(CardContextData? context)
    {
        Arrive(_marmot, new(0, -1.2f));
        var physics = Game.physicsManager;
        // Value is the share of bounce that is taken away: 0.7 leaves a bounciness of 0.3. End
        // must revert the same side that is set here.
        if (!Side.IsOwn) physics.SetEnemyBallBounciness(1 - Value);
        else physics.SetLocalBallBounciness(1 - Value);
        // The post's materials are refreshed after the bounciness has changed, here and in End, so
        // keep this order.
        Post.UpdatePhysicsMaterials();
        if (WaitingBall is { } ball) Prick(ball);
    }

    protected override float End()
    {
        var physics = Game.physicsManager;
        if (!Side.IsOwn) physics.RevertEnemyBallToDefaultBounciness();
        else physics.RevertLocalBallToDefaultBounciness();
        Post.UpdatePhysicsMaterials();
        Play(EffectSounds.Pump);
        // Only the ball pricked last is pumped up, and only if it still waits. A thrown ball keeps
        // its flat look.
        if (_last.IfAlive() is { Ball.isThrown: false } flat) flat.Pump();
        Leave(_marmot, new(0, -1.5f));
        return 0.6f;
    }

    public override void BallGenerated(RGBall ball)
    {
        if (ActsOn(ball)) Prick(ball);
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (ActsOn(ball)) Play(EffectSounds.Slurp, 0.8f);
    }

    void Prick(RGBall ball)
    {
        _last = ball.Tint.Object.Add("Plaster").Add(new Squash { Ball = ball });
        _marmot.PunchRotation(14, FromMatchSeconds(0.4f), swings: 1);
        Play(EffectSounds.Pfft, 0.7f);
    }

    /// <summary>The look of a ball that has lost air: it leaks more air, and is squashed when it hits something.</summary>
    sealed class Squash : Component
    {
        const float Flattest = 0.34f;

        /// <summary>
        /// 0 is round, above 0 is flattened, below 0 is stretched upwards.
        /// </summary>
        float _flatness;
        float _speed;

        public required RGBall Ball { get; init; }

        public void Pump()
        {
            Ball.Tint.Object.PunchScale(new(0.15f), 0.6f, swings: 2);
            Object.Destroy();
        }

        protected override void OnCreated()
        {
            Object.Depth = -0.05f;
            Object.Add(new Sprite { Picture = Ball.Side.ApplyLook(Host.Art["effects/flat-ball"]) });
            Ball.ActorCollider.ContactBegan += Touch;
            var air = Object.Add("Air");
            air.Depth = 0.2f;
            air.Add(new Particles
            {
                Pictures = [Ball.Side.ApplyLook(Host.Art["effects/puff"])], Loops = true, Rate = 7, Life = 0.5f,
                Size = (0.15f, 0.35f), Sizes = PuffSizes,
            });
            _speed = 5;
        }

        /// <summary>
        /// Unsubscribe, or the collider would go on calling a destroyed component.
        /// </summary>
        protected override void OnDestroyed() => Ball.ActorCollider.ContactBegan -= Touch;

        protected override void OnLateFrame()
        {
            // Move the flattened shape like a weak spring.
            var seconds = Math.Min(Clock.Delta, 0.03f);
            // The first term pulls the ball back to round, the second brakes it, weakly enough
            // that it wobbles a few times. The capped time step keeps a slow frame from throwing
            // the spring far off. At the flattest, 0.34, the ball is drawn 1.306 times as wide and
            // 0.66 times as high.
            _speed += (-160 * _flatness - 9 * _speed) * seconds;
            _flatness = Math.Clamp(_flatness + _speed * seconds, -0.12f, Flattest);
            if (Ball.isThrown)
                Ball.Tint.Object.Scale = new Vector2(1 + 0.9f * _flatness, 1 - _flatness) / RimvaleGameConstants.defaultBallScale;
        }

        void Touch(Contact contact)
        {
            // Triggers aren't solid, so they don't squash the ball. The cap limits how much one
            // hard hit can add.
            if (!contact.Other.IsTrigger) _speed += Math.Min(contact.Speed, 9);
        }
    }
}
