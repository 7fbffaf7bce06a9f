/*
 * Builds a physics playground from one scene root, which holds the world, the obstacles and the
 * components that make or move balls. Rain and Thrower add balls over time and let Passing remove
 * them, while Drop reuses one ball for each plate. Hand turns presses into grabs, throws or gusts.
 * Balls are made by AddBall, which puts them on the layer that Hand searches. Shape draws a
 * polygon from the same points or size as the collider beside it.
 */
namespace Rimvale;

/// <summary>
/// A page where balls rain on obstacles that turn, move and stretch, while others are thrown at a hoop. The mouse can grab and throw
/// a ball. A press beside the balls blows them away.
/// </summary>
static class PhysicsPage
{
    const float Width = 22.4f;
    /// <summary>
    /// The world's step and the aim of Thrower both use this value, so throws stay on target when
    /// it changes.
    /// </summary>
    const float Step = 1 / 90f;
    const int BallLayer = 1;

    static readonly Color Ink = Color.FromHex("#14213D");
    static readonly Color Sky = Color.FromHex("#3AB4F2");
    static readonly Color Leaf = Color.FromHex("#3DCB6C");
    static readonly Color Berry = Color.FromHex("#EF476F");
    static readonly Color Mist = Color.FromHex("#A9B7D0");
    static readonly Vector2 Rim = new(-6.56f, 1.75f);

    public static void Build(Scene scene)
    {
        scene.Root.Add("Camera").Add(new Camera { Width = Width, Background = Color.FromHex("#4B2E83") });
        // Hand and Thrower look up the world on their own object, so they must be added to the
        // same object as it.
        scene.Root.Add(new PhysicsWorld { Gravity = new(0, -15), OwnStep = Step });
        scene.Root.Add(new Hand());
        scene.Root.Add(new Thrower());
        scene.Root.Add(new Rain());

        AddHoop(scene.Root);
        AddObstacles(scene.Root);
        for (var i = 0; i < 3; i++)
        {
            AddPlate(scene.Root, new(6.2f + 1.9f * i, 0.6f), bounce: 0.3f + 0.3f * i);
            AddLamp(scene.Root, new(6.2f + 1.9f * i, -4.6f));
        }
        // The floor is 4 units wider than the view, so it reaches 2 units past each side.
        AddBox(scene.Root, new(0, -6), new(Width + 4, 1), Ink).Bounce = 0.4f;

        Write(scene.Root, new(-10.6f, 5.7f), "Thrown at the rim's middle, and at its edges");
        Write(scene.Root, new(-1.6f, 5.7f), "Mirrored, turning, stretching, moving");
        Write(scene.Root, new(5.45f, -3.3f), "Triggers count the balls in them");
        Write(scene.Root, new(5.45f, 5.7f), "Bounce 0.3, 0.6 and 0.9");
        Write(scene.Root, new(-10.6f, -5.9f), "Drag a ball to throw it, or press beside the balls to blow them away");
    }

    static void AddHoop(SceneObject parent)
    {
        var hoop = parent.Add("Hoop");
        hoop.Position = Rim;
        foreach (var part in new[] { "pole", "backboard", "backboard-square", "net-back", "rim-back" })
            AddArt(hoop, $"match/{part}", order: -2);
        // Balls are drawn at order 1, between the back parts at -2 and these at 2, so they seem to
        // pass through the hoop.
        foreach (var part in new[] { "net", "rim-front" }) AddArt(hoop, $"match/{part}", order: 2);
        // The edges lie 0.77 to either side of the rim's middle. Thrower aims at the same offsets,
        // so change them together.
        hoop.Add("Back edge").Add(new CircleCollider { Radius = 0.06f, Offset = new(-0.77f, 0), Bounce = 0.5f });
        hoop.Add("Front edge").Add(new CircleCollider { Radius = 0.06f, Offset = new(0.77f, 0), Bounce = 0.5f });
        hoop.Add("Board").Add(new BoxCollider { Size = new(0.3f, 2.6f), Offset = new(-1.1f, 1), Bounce = 0.5f });
    }

    static void AddObstacles(SceneObject parent)
    {
        // One ramp, and its mirror image.
        for (var side = -1; side <= 1; side += 2)
        {
            var ramp = parent.Add("Ramp");
            ramp.Position = new(1.6f, 2.8f);
            // A scale of -1 flips the points around x = 1.6: one ramp spans 2.7 to 4.4, the other
            // -1.2 to 0.5.
            ramp.Scale = new(side, 1);
            AddShape(ramp, [new(1.1f, 0), new(2.8f, 0.9f), new(2.8f, 1.4f), new(1.1f, 0.4f)], Mist);
        }
        var stretch = parent.Add("Stretch");
        stretch.Position = new(1.6f, 0.4f);
        stretch.TweenScale(new Vector2(1.8f, 0.7f), 2).Ease(Easing.InOutQuad).BackAndForth();
        var cross = stretch.Add("Cross");
        // The cross turns inside a parent that stretches unevenly, so its arms change length and
        // slant as they go round.
        cross.Add(new Turn { DegreesPerSecond = 70 });
        AddShape(cross, [new(-1.1f, -0.12f), new(1.1f, -0.12f), new(1.1f, 0.12f), new(-1.1f, 0.12f)], Berry);
        AddShape(cross, [new(-0.12f, -1.1f), new(0.12f, -1.1f), new(0.12f, 1.1f), new(-0.12f, 1.1f)], Berry);

        var paddle = AddBox(parent, new(-1.2f, -4.2f), new(2.4f, 0.3f), Sky);
        paddle.Object.Rotation = -12;
        paddle.Object.TweenPosition(new(-1.2f, -2), 0.8f).Ease(Easing.InOutQuad).BackAndForth();
    }

    static void AddPlate(SceneObject parent, Vector2 position, float bounce)
    {
        AddBox(parent, position, new(1.5f, 0.3f), Mist).Bounce = bounce;
        var ball = AddBall(parent, position, "golden");
        // Drop moves the ball 4 units above the plate when it starts, so the position given to
        // AddBall doesn't last.
        ball.Object.Add(new Drop { From = position + new Vector2(0, 4) });
    }

    static void AddLamp(SceneObject parent, Vector2 position)
    {
        var lamp = AddBox(parent, position, new(1.5f, 1.6f), Mist);
        lamp.IsTrigger = true;
        var count = Write(lamp.Object, new(-0.1f, 0.45f), "0");
        lamp.ContactBegan += _ => Refresh();
        lamp.ContactEnded += _ => Refresh();
        // No contact has happened yet, so this first call gives the empty lamp its faint colour.
        Refresh();

        void Refresh()
        {
            // The number is read from Touching each time and not counted up and down, so it can't
            // drift from the real contacts.
            count.Text = $"{lamp.Touching.Count}";
            lamp.Object.Get<Shape>().Color = lamp.Touching.Count > 0 ? Leaf : Mist.WithAlpha(0.35f);
        }
    }

    static Body AddBall(SceneObject parent, Vector2 position, string picture)
    {
        var ball = parent.Add("Ball");
        ball.Layer = BallLayer;
        ball.Position = position;
        AddArt(ball, $"balls/{picture}", order: 1);
        ball.Add(new CircleCollider { Radius = 0.42f, Friction = 0.5f, Bounce = 0.3f });
        return ball.Add(new Body());
    }

    static BoxCollider AddBox(SceneObject parent, Vector2 position, Vector2 size, Color color)
    {
        var box = parent.Add("Box");
        box.Position = position;
        var half = size / 2;
        box.Add(new Shape { Points = [-half, new(half.X, -half.Y), half, new(-half.X, half.Y)], Color = color });
        return box.Add(new BoxCollider { Size = size, Bounce = 0.3f });
    }

    static void AddShape(SceneObject parent, Vector2[] points, Color color)
    {
        var shape = parent.Add("Shape");
        shape.Add(new Shape { Points = points, Color = color });
        shape.Add(new PolygonCollider { Points = points, Bounce = 0.3f });
    }

    static void AddArt(SceneObject parent, string picture, int order)
    {
        var art = parent.Add(picture);
        // Converts picture units to world units: a picture as wide as the view becomes 22.4 units
        // wide. The scale is on a child object, so the parent's collider keeps its size.
        art.Scale = new(Width / View.Size.X);
        art.Add(new Sprite { Picture = parent.Host.Art[picture], SortingOrder = order });
    }

    static Label Write(SceneObject parent, Vector2 position, string text)
    {
        var it = parent.Add("Text");
        it.Position = position;
        it.Scale = new(Width / View.Size.X);
        return it.Add(new Label { Text = text, Style = TextStyle.Plain with { Size = 24 }, Align = Align.Start, SortingOrder = 3 });
    }

    /// <summary>A polygon with an outline, drawn exactly where its collider is.</summary>
    sealed class Shape : Visual
    {
        const float Outline = 0.07f;

        /// <summary>
        /// The points must form a convex polygon and run counterclockwise with y up. Fill fans out
        /// from the first point, and Inward takes the left side of each edge as the inside.
        /// </summary>
        public required Vector2[] Points { get; init; }

        protected override void Paint(Painter painter)
        {
            // The whole polygon is painted in ink first, then a smaller one over it, which leaves
            // a rim of 0.07 as the outline.
            Fill(painter, 0, Ink.WithAlpha(Alpha));
            Fill(painter, Outline, Color);
        }

        void Fill(Painter painter, float inset, Color color)
        {
            // Four points give two triangles: 0, 1, 2 and 0, 2, 3.
            for (var i = 2; i < Points.Length; i++)
                painter.Triangle(Region.White, At(0), At(i - 1), At(i), Object.WorldMatrix);

            Corner At(int i)
            {
                // Adding the length before the remainder keeps the index from going negative, so
                // corner 0 finds the last point.
                var last = Inward(Points[(i + Points.Length - 1) % Points.Length], Points[i]);
                var next = Inward(Points[i], Points[(i + 1) % Points.Length]);
                // Moves the corner so that both its edges shift inward by exactly the inset. At
                // the lower right corner of a box the normals are (0, 1) and (-1, 0), their dot
                // product is 0, and the corner moves by (-0.07, 0.07). On a straight line the
                // product is 1, and halving the doubled normal gives the inset again.
                return new(Points[i] + (last + next) * (inset / (1 + Vector2.Dot(last, next))), default, color);
            }
        }

        static Vector2 Inward(Vector2 from, Vector2 to)
        {
            // Neighbouring points must differ, since normalizing a zero vector gives NaN.
            var way = Vector2.Normalize(to - from);
            return new(-way.Y, way.X);
        }
    }

    sealed class Turn : Component
    {
        public required float DegreesPerSecond { get; init; }

        protected override void OnFrame() => Object.Rotation += DegreesPerSecond * Clock.Delta;
    }

    /// <summary>A component that removes its object after nine seconds.</summary>
    sealed class Passing : Component
    {
        protected override void OnStarted() => After(9, () => Object.TweenScale(0, 0.3f).Then(Object.Destroy));
    }

    /// <summary>A component that drops its ball from the same point every four seconds.</summary>
    sealed class Drop : Component
    {
        public required Vector2 From { get; init; }

        protected override void OnStarted() => Run(Fall());

        IEnumerator<Wait> Fall()
        {
            while (true)
            {
                // The speed and spin are cleared along with the move, or the ball would start its
                // new fall with those of the last one.
                Object.Position = From;
                (Object.Get<Body>().Velocity, Object.Get<Body>().Spin) = (Vector2.Zero, 0);
                yield return Wait.Seconds(4);
            }
        }
    }

    sealed class Rain : Component
    {
        static readonly string[] Balls = ["street", "watermelon", "ice", "lava", "galaxy"];

        protected override void OnStarted() => Run(Fall());

        IEnumerator<Wait> Fall()
        {
            for (var i = 0; ; i++)
            {
                // Balls start at a random x from -0.4 up to 3.6, above the ramps, and their
                // pictures take turns in a fixed order.
                AddBall(Object, new(Host.Random.NextSingle() * 4 - 0.4f, 7), Balls[i % Balls.Length]).Object.Add(new Passing());
                yield return Wait.Seconds(0.35f);
            }
        }
    }

    /// <summary>A component that throws balls at the middle of the rim and at its edges.</summary>
    sealed class Thrower : Component
    {
        protected override void OnStarted() => Run(Throw());

        IEnumerator<Wait> Throw()
        {
            // Sideways offsets from the rim's middle, used in turn: the middle, the front edge,
            // slightly behind the middle, and the back edge.
            float[] targets = [0, 0.77f, -0.2f, -0.77f];
            for (var i = 0; ; i++)
            {
                const float Seconds = 1.3f;
                var from = new Vector2(-2.8f, -1.5f);
                var ball = AddBall(Object, from, "classic");
                var gravity = Object.Get<PhysicsWorld>().Gravity;
                // Solves for the velocity that reaches the target after 1.3 seconds. Where each
                // step adds gravity before it moves the ball, the fall adds up to gravity *
                // Seconds * (Seconds + Step) / 2, hence the extra Step. For the middle, the way is
                // (-3.76, 3.25), which gives (-2.89, 2.5) plus 9.83 upward against gravity, so
                // about (-2.89, 12.33).
                ball.Velocity = (Rim + new Vector2(targets[i % targets.Length], 0) - from) / Seconds - gravity * ((Seconds + Step) / 2);
                ball.Spin = 180;
                ball.Object.Add(new Passing());
                yield return Wait.Seconds(1.5f);
            }
        }
    }

    sealed class Hand : Component
    {
        Body? _held;
        Vector2 _last;

        protected override void OnFrame()
        {
            foreach (var finger in Host.Input.Fingers)
            {
                var point = Host.Find<Camera>()!.ToWorld(finger.Position);
                if (finger.Phase == FingerPhase.Start) Take(point);
                // Passing may destroy a ball while it is held, so the ball is checked for life
                // before each use.
                if (_held.IfAlive() is not { } ball) continue;
                ball.Object.Position = point;
                // Blends 40 percent of the newest finger speed into the old velocity, which
                // smooths out jerks. At a steady 6 units a second, a resting ball gets 2.4, then
                // 3.84. The lower limit on the time avoids a division by zero when the clock
                // stands still.
                ball.Velocity = Vector2.Lerp(ball.Velocity, (point - _last) / MathF.Max(Clock.Delta, 0.001f), 0.4f);
                _last = point;
                if (finger.Phase is FingerPhase.End or FingerPhase.Cancel) Release(ball);
            }
        }

        void Take(Vector2 point)
        {
            // Only the ball layer is searched, so a press on an obstacle finds nothing and blows
            // instead.
            _held = Object.Get<PhysicsWorld>().HitTest(point, Layers.Only(BallLayer))?.Body;
            _last = point;
            // While kinematic, the ball is placed by the hand and not by gravity. Release must
            // switch this off again.
            if (_held is not null) _held.IsKinematic = true;
            else Blow(point);
        }

        void Release(Body ball)
        {
            // The ball flies on with the velocity that it had while it was held.
            ball.IsKinematic = false;
            _held = null;
        }

        void Blow(Vector2 point)
        {
            var balls = new List<Body>();
            // Balls are added directly to the root, which is this object, so the search finds them
            // and their positions compare directly with the pressed point.
            Object.CollectBelow(balls);
            foreach (var ball in balls)
            {
                var way = ball.Object.Position - point;
                // The push fades evenly with distance: 8 at 1 unit, 4 at 2 units, and none from 3
                // units on.
                if (way.Length() < 3) ball.Push(Vector2.Normalize(way) * (4 * (3 - way.Length())));
            }
        }
    }
}
