/*
 * Draws a six-coloured trail behind each thrown ball that the card acts on, and answers the ball's
 * result with stars or dripping colours. BallThrown creates a Rainbow component, which then
 * follows its ball by itself in OnLateFrame, and the result methods look it up through Find. The
 * scene objects hang on the parent, so they can outlive the card. This class handles pictures and
 * sounds only and changes no score.
 */
namespace Rimvale.Match;

/// <summary>The card that draws a rainbow behind its owner's balls. Their baskets score extra points.</summary>
[CardKind(CARD_TYPE.RAINBOWS)]
public sealed class RainbowFx : CardFx
{
    readonly List<Rainbow> _rainbows = [];

    public override void BallThrown(RGBall ball)
    {
        if (!ActsOn(ball)) return;
        // Rainbows destroy themselves and stay in the list until the next throw, which is why Find
        // checks IsDestroyed too.
        _rainbows.RemoveAll(static rainbow => rainbow.IsDestroyed);
        // The rainbow isn't a child of this object, because it stays as long as its ball, even if the card ends before.
        var it = Object.Parent!.Add("Rainbow");
        (it.Layer, it.Depth) = (Object.Layer, 0.5f);
        _rainbows.Add(it.Add(new Rainbow { Ball = ball }));
        Play(EffectSounds.Harp, 0.8f);
        Play(EffectSounds.Bleat, 0.5f);
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        // A ball thrown before the card began has no rainbow and so gets no stars.
        if (Find(ball) is null) return;
        var stars = Object.Parent!.Add("Stars");
        stars.Layer = Object.Layer;
        stars.WorldPosition = Post.GetHoopMiddlePosition() - new Vector2(0, 0.6f);
        stars.Add(new Particles
        {
            Pictures = [Shown("match/spark")], Bursts = [(0, 18)], Radius = 0.4f, Speed = (1.5f, 4.5f), Gravity = new(0, -4), Drag = 1,
            Life = (0.6f, 1.2f), Size = (0.7f, 1.5f),
            Sizes = new Curve((0, 0.4f), (0.2f, 1), (1, 0)),
        });
        // The tween serves as a timer. The particles live for 1.2 seconds at most, so they are
        // gone when the object is destroyed after 2.
        stars.TweenScale(1, 2).Then(stars.Destroy);
    }

    public override void BasketNotScored(RGBall ball, BallThrowResult result) => Find(ball)?.Drip();

    protected override float End()
    {
        Play(EffectSounds.Bleat, 0.8f);
        return 0;
    }

    Rainbow? Find(RGBall ball) => _rainbows.Find(rainbow => !rainbow.IsDestroyed && rainbow.Ball == ball);

    /// <summary>The rainbow behind one ball, and the sheep at its beginning.</summary>
    sealed class Rainbow : Component
    {
        const float BandWidth = 10.1f * DesignSheet.UnitsPerPoint;
        const float Step = 0.12f;

        /// <summary>The maximum number of points, which is more than ordinary throws need. A rainbow ends there.</summary>
        const int Room = 256;

        static readonly Color[] Colors =
        [
            Color.FromHex("#EF476F"), Color.FromHex("#FF9A1F"), Color.FromHex("#FFE14D"), Color.FromHex("#3DCB6C"),
            Color.FromHex("#3A8BF2"), Color.FromHex("#9B5DE5"),
        ];

        readonly Line[] _bands = new Line[Colors.Length];
        SceneObject _sheep = null!;
        /// <summary>
        /// The ball's position when the bands last grew. It stays fixed once they stop growing, and
        /// the fall in OnLateFrame is measured from it.
        /// </summary>
        Vector2 _last;
        bool _isLeaving;

        public required RGBall Ball { get; init; }

        /// <summary>Makes the colours run down and disappear.</summary>
        public void Drip()
        {
            // The remainder gives the bands uneven drops: 0.6, 1.1, 1.6, 2.1, 0.6 and 1.1 units
            // for i from 0 to 5.
            for (var i = 0; i < _bands.Length; i++)
                _bands[i].Object.TweenPosition(new(0, -0.6f - 0.5f * (i * 5 % 4)), 1.2f).Ease(Easing.InQuad);
            Leave(1.1f);
        }

        protected override void OnCreated()
        {
            _last = Ball.Object.WorldPosition;
            // The bands lie one BandWidth apart but are 8% wider than that, so neighbours overlap
            // and leave no gaps.
            for (var i = 0; i < Colors.Length; i++)
                _bands[i] = Object.Add("Band").Add(new Line
                {
                    Width = BandWidth * 1.08f, Points = new(Room), Color = Ball.Side.ApplyLook(Colors[i]),
                    HasRoundEnds = false, Alpha = 0.94f
                });
            // There is no earlier point yet, so the velocity gives the direction of the first one.
            AddPoints(_last, Ball.rigidBody.Velocity);
            _sheep = Object.Add("Sheep");
            _sheep.Position = _last;
            _sheep.Depth = -0.3f;
            _sheep.Scale = Vector2.Zero;
            _sheep.Add(new Sprite { Picture = Ball.Side.ApplyLook(Host.Art["effects/cloud-sheep"]), IsMirrored = Ball.enemyBall });
            _sheep.TweenScale(1.25f, 0.4f).Ease(Easing.OutBack);
        }

        protected override void OnLateFrame()
        {
            if (_isLeaving) return;
            _sheep.Rotation = 3 * MathF.Sin((float)Clock.Now * 4);
            // IsDestroyed comes first, so the position of a destroyed ball isn't read. A living
            // ball must have reported its end and fallen more than 1.6 units below the last point.
            if (Ball.IsDestroyed || Ball.didSendBallConcludeMessage && Ball.Object.WorldPosition.Y < _last.Y - 1.6f)
            {
                Leave(0.5f);
                return;
            }
            var (here, way) = (Ball.Object.WorldPosition, Ball.Object.WorldPosition - _last);
            // The rainbow ends where the ball's outcome was decided.
            if (Ball.ballPhysicallyResolved || way.LengthSquared() < Step * Step || _bands[0].Points.Count == Room) return;
            // Each call adds one point to every band, so the count of the first band speaks for
            // all of them.
            AddPoints(here, way);
            _last = here;
        }

        void AddPoints(Vector2 place, Vector2 way)
        {
            // This is the direction of flight turned clockwise by 90 degrees, so it must not be
            // given a zero vector. For a flight to the right it points down, and band 0 with its
            // factor of -2.5 lies on top. The flipped sign for enemy balls keeps band 0 on top in
            // a flight to the left.
            var across = Vector2.Normalize(new Vector2(way.Y, -way.X)) * (Ball.enemyBall ? -BandWidth : BandWidth);
            for (var i = 0; i < _bands.Length; i++) _bands[i].Points.Add(place + across * (i - (Colors.Length - 1) / 2f));
        }

        void Leave(float seconds)
        {
            // Drip and OnLateFrame can both ask for the end. The first call sets the fading time
            // and later ones do nothing.
            if (_isLeaving) return;
            _isLeaving = true;
            foreach (var band in _bands) band.TweenAlpha(0, seconds);
            _sheep.TweenScale(0, seconds).Ease(Easing.InBack).Then(Object.Destroy);
        }
    }
}
