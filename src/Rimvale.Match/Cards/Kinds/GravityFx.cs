/*
 * Reports extra gravity through ExtraGravity and shows it as a weight on each thrown ball the card
 * acts on. BallThrown creates a Weight, which from then on runs by itself: it follows the ball
 * every late frame, whistles when the ball falls and leaves a dent at the first touch of the
 * ground. End only pops off the weights that still exist.
 */
namespace Rimvale.Match;

/// <summary>The card that makes the opponent's balls heavier. A weight sits on each ball that is thrown.</summary>
[CardKind(CARD_TYPE.GRAVITY)]
public sealed class GravityFx : CardFx
{
    /// <summary>
    /// May hold weights that are already destroyed, until the next throw clears them out. That is
    /// why End checks each one.
    /// </summary>
    readonly List<Weight> _weights = [];

    public override float ExtraGravity => Value;

    public override bool MayPause => true;

    protected override void Begin(CardContextData? context) => Play(EffectSounds.WeightOn);

    protected override float End()
    {
        foreach (var weight in _weights) weight.IfAlive()?.PopOff();
        Play(EffectSounds.WeightOff, 0.8f);
        return 0;
    }

    public override void BallThrown(RGBall ball)
    {
        // A suppressed card puts no weight on the ball.
        if (!ActsOn(ball) || Card.suppresed) return;
        ShowFlight(ball);
        _weights.RemoveAll(static weight => weight.IsDestroyed);
        var it = ball.Tint.Object.Add("Weight");
        it.Depth = -0.1f;
        _weights.Add(it.Add(new Weight { Ball = ball, Game = Game }));
        Play(EffectSounds.WeightOn, 0.6f);
    }

    /// <summary>The weight on one ball. It stays on top, however the ball turns.</summary>
    sealed class Weight : Component
    {
        const float Above = 62 * DesignSheet.UnitsPerPoint;
        const float DentTime = 1;

        /// <summary>
        /// Once set, OnLateFrame no longer places the weight, so the tweens in PopOff can move it.
        /// </summary>
        bool _isOff;
        bool _hasFallen;
        bool _hasLanded;

        public required RGBall Ball { get; init; }

        public required GameManager Game { get; init; }

        public void PopOff()
        {
            if (_isOff) return;
            _isOff = true;
            Object.TweenPosition(Object.Position + new Vector2(0.5f, 1.6f), 0.4f).Ease(Easing.OutQuad);
            Object.TweenRotation(160, 0.4f);
            // The object goes only after the shrinking, and OnDestroyed then unsubscribes from the
            // ball.
            Object.TweenScale(0, 0.4f).Ease(Easing.InBack).Then(Object.Destroy);
        }

        protected override void OnCreated()
        {
            Object.Add(new Sprite { Picture = Picture("effects/weight") });
            Object.Scale = Vector2.Zero;
            Object.TweenScale(1.1f, 0.25f).Ease(Easing.OutBack);
            Ball.ActorCollider.ContactBegan += Touch;
            // Place the weight at once, so that it needn't wait for the next late frame to sit on
            // top.
            OnLateFrame();
        }

        protected override void OnLateFrame()
        {
            if (_isOff) return;
            // World values keep the ball's spin from turning the weight. It tilts against the
            // sideways motion, 3 degrees for each unit of speed: 2 to the right gives -6, and from
            // about 4.7 on it stays at 14.
            Object.WorldRotation = Math.Clamp(-3 * Ball.rigidBody.Velocity.X, -14, 14);
            Object.WorldPosition = Ball.Object.WorldPosition + new Vector2(0, Above);
            // The whistle sounds once per weight, as soon as the ball falls faster than 1.
            if (_hasFallen || Ball.rigidBody.Velocity.Y > -1) return;
            _hasFallen = true;
            Play(EffectSounds.FallingWhistle, 0.35f);
        }

        protected override void OnDestroyed() => Ball.ActorCollider.ContactBegan -= Touch;

        void Touch(Contact contact)
        {
            // Only the first touch of the ground counts. Later bounces, and touches of anything
            // else, do nothing.
            if (_hasLanded || contact.Other.Tag != RGBall.GroundTag) return;
            _hasLanded = true;
            // Once its outcome is decided, the ball needn't bounce any more.
            if (Ball.ballPhysicallyResolved) Ball.rigidBody.Velocity *= 0.1f;
            AddDent(contact.Point.X);
            Play(EffectSounds.CannonThud, 0.9f);
            if (Ball.Side.IsOwn) Host.Find<Crowd>()?.Jolt(0.8f);
        }

        void AddDent(float x)
        {
            // The dent hangs on the ball's parent, so it stays where it is when the ball moves on.
            // The ball must therefore have a parent.
            var dent = Ball.Object.Parent!.Add("Dent");
            dent.Layer = Ball.Object.Layer;
            dent.Depth = 3;
            // The height comes from the design sheet, but x is already a world position and
            // replaces the converted one.
            dent.WorldPosition = DesignSheet.At(0, 918) with { X = x };
            dent.Add(new Sprite { Picture = Picture("effects/dent") });
            dent.Scale = new(0.4f, 0.2f);
            // The dent opens in 0.15 seconds, stays for DentTime, closes in 0.25 and then removes
            // itself, about 1.4 seconds in all. The dust lives for 1 second at most, so it isn't
            // cut off.
            dent.TweenScale(1.15f, 0.15f).Ease(Easing.OutBack)
                .Then(() => dent.TweenScale(new Vector2(1, 0), 0.25f).Ease(Easing.InBack).Delay(DentTime).Then(dent.Destroy));
            var dust = dent.Add("Dust");
            dust.Depth = -4.5f;
            dust.Add(new Particles
            {
                Pictures = [Picture("effects/puff")], Bursts = [(0, 10)], EmitterSize = new(1.6f, 0.1f), Direction = (10, 170),
                Speed = (1, 3), Drag = 2.5f, Life = (0.5f, 1), Size = (0.4f, 0.9f),
                Sizes = PuffSizes,
            });
        }

        Picture Picture(string name) => Ball.Side.ApplyLook(Host.Art[name]);

        /// <summary>
        /// Sounds of an enemy ball play at 0.3 of their volume: the thud drops from 0.9 to 0.27.
        /// </summary>
        void Play(ClipVariations sound, float volume) =>
            Game.audioManager.PlayOneShotSFXPannedToEnemySide(sound.Next, Ball.enemyBall, Ball.enemyBall ? 0.3f * volume : volume);
    }
}
