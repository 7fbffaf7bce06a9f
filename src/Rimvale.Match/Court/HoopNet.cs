namespace Rimvale.Match;

/// <summary>
/// The net of a hoop: knots on strings that hang from the rim, give way to balls and are dragged along by them. It only slows balls that
/// went in. All others fly on as if there was no net.
/// </summary>
public sealed class HoopNet : Component
{
    const int Columns = 10;
    const int Rows = 5;

    /// <summary>
    /// The net is seen slightly from above, so knots nearer to the player are drawn lower: by this much per unit of distance.
    /// </summary>
    const float Tilt = 20 / 64f;

    // How knots swing back to their resting positions. Times are in game seconds.
    const float Stiffness = 110;
    const float Damping = 2.6f;
    const float LongestStep = 0.0125f;
    const int StringPasses = 2;
    const float Stretch = 1.15f;

    // How balls move the net: a ball pushes knots out of its way, and drags nearby knots along.
    const float BallSize = 0.5f;
    const float Reach = 0.68f;
    const float Drag = 20;

    /// <summary>The net rests when all its knots are slower than this, in world units per game second.</summary>
    const float Calm = 0.02f;

    // In each physics step, the net slows a ball that went in, until the ball has dropped below Bottom.
    const float Bottom = -1.25f;
    const float Brake = 0.05f;
    const float SideBrake = 0.25f;
    const float Centering = 0.2f;
    const float SlowestDrop = -3.5f;

    // The rows of the net at rest, in points: their distance below the rim, and their radius.
    static readonly float[] Heights = [0, 27, 57, 84, 114];
    static readonly float[] Radii = [64, 54.5f, 46.5f, 41, 39];

    readonly Vector3[] _rest = new Vector3[Columns * Rows];
    readonly Vector3[] _knots = new Vector3[Columns * Rows];
    readonly Vector3[] _speeds = new Vector3[Columns * Rows];
    readonly (int A, int B, float Length)[] _strings = new (int, int, float)[2 * Columns * (Rows - 1)];
    List<RGBall> _balls = [];
    RGBall? _followed;
    Vector2 _ballBefore;
    bool _isCalm = true;

    public HoopNet()
    {
        for (var row = 0; row < Rows; row++)
            for (var column = 0; column < Columns; column++)
            {
                // Each row hangs between the knots of the one above.
                var (sin, cos) = MathF.SinCos((column + 0.5f * ((row + 1) % 2)) * MathF.Tau / Columns);
                _rest[row * Columns + column] = new Vector3(Radii[row] * cos, -Heights[row], Radii[row] * sin) * DesignSheet.UnitsPerPoint;
            }
        var count = 0;
        for (var row = 0; row < Rows - 1; row++)
            for (var column = 0; column < Columns; column++)
            {
                var knot = row * Columns + column;
                var neighbour = (column + (row % 2 == 0 ? 1 : Columns - 1)) % Columns;
                Tie(knot, (row + 1) * Columns + column);
                Tie(knot, (row + 1) * Columns + neighbour);
            }
        _rest.CopyTo(_knots, 0);

        void Tie(int a, int b) => _strings[count++] = (a, b, Stretch * Vector3.Distance(_rest[a], _rest[b]));
    }

    /// <summary>How strongly wind accelerates the strings away from the board, per world unit below the rim.</summary>
    public float Wind { get; set; }

    /// <summary>Returns whether a ball that went in is still in the net.</summary>
    /// <param name="place">The ball's position, relative to the hoop group.</param>
    public static bool Holds(Vector2 place) => place.Y is < 0 and > Bottom;

    /// <summary>Returns the velocity of a ball that drops through the net, after the net has slowed it for one step.</summary>
    public static Vector2 Slow(Vector2 velocity, float wayToMiddle) => new(
        velocity.X * (1 - SideBrake) + wayToMiddle * Centering,
        velocity.Y < SlowestDrop ? velocity.Y * (1 - Brake) : velocity.Y);

    /// <summary>Sets the balls that the net reacts to. The list may change later.</summary>
    public void SetBalls(List<RGBall> balls) => _balls = balls;

    protected override void OnFrame()
    {
        var ball = FindBall(out var place);
        if (ball is null && _isCalm && Wind == 0) return;
        var from = ball == _followed ? _ballBefore : place;
        var steps = (int)MathF.Ceiling(Clock.Delta / LongestStep);
        for (var step = 1; step <= steps; step++)
        {
            if (ball is not null) Meet(Vector2.Lerp(from, place, step / (float)steps), (place - from) / Clock.Delta, Clock.Delta / steps);
            Swing(Clock.Delta / steps);
        }
        (_followed, _ballBefore) = (ball, place);
    }

    /// <summary>Returns a ball that is near enough to touch the net, and its position relative to the net.</summary>
    RGBall? FindBall(out Vector2 place)
    {
        const float Near = 2.2f;
        foreach (var ball in _balls)
        {
            if (!ball.isThrown) continue;
            place = Object.ToLocal(ball.Object.WorldPosition);
            if (place.LengthSquared() < Near * Near) return ball;
        }
        place = default;
        return null;
    }

    void Meet(Vector2 ball, Vector2 speed, float seconds)
    {
        var middle = new Vector3(ball, 0);
        var drag = new Vector3(speed, 0);
        for (var i = Columns; i < _knots.Length; i++)
        {
            var away = _knots[i] - middle;
            var distance = away.Length();
            if (distance > Reach || distance == 0) continue;
            _speeds[i] += (drag - _speeds[i]) * MathF.Min(1, Drag * seconds);
            if (distance < BallSize) _knots[i] = middle + away * (BallSize / distance);
        }
    }

    void Swing(float seconds)
    {
        var restlessness = 0f;
        for (var i = Columns; i < _knots.Length; i++)
        {
            _speeds[i] += ((_rest[i] - _knots[i]) * Stiffness - _speeds[i] * Damping) * seconds;
            // The lower a knot hangs, the farther the wind can blow it.
            _speeds[i].X -= Wind * _rest[i].Y * seconds;
            _knots[i] += _speeds[i] * seconds;
            restlessness = MathF.Max(restlessness, _speeds[i].LengthSquared());
        }
        for (var pass = 0; pass < StringPasses; pass++)
            foreach (var (a, b, length) in _strings)
                Hold(a, b, length, seconds);
        _isCalm = restlessness < Calm * Calm;
    }

    /// <summary>Pulls two knots together if the string between them is stretched too far. Loose strings have no effect.</summary>
    void Hold(int a, int b, float length, float seconds)
    {
        var way = _knots[b] - _knots[a];
        var distance = way.Length();
        if (distance <= length) return;
        var pull = way * ((distance - length) / distance);
        // The uppermost knots are tied to the rim.
        if (a >= Columns)
        {
            pull /= 2;
            _knots[a] += pull;
            _speeds[a] += pull / seconds;
        }
        _knots[b] -= pull;
        _speeds[b] -= pull / seconds;
    }

    /// <summary>The strings of one half of the net. A ball that drops through is drawn between both halves.</summary>
    public sealed class Strings : Visual
    {
        const float EdgeWidth = 10 * DesignSheet.UnitsPerPoint;
        const float FrontWidth = 5 * DesignSheet.UnitsPerPoint;
        const float BackWidth = 4 * DesignSheet.UnitsPerPoint;

        static readonly Color Edge = Color.FromHex("#14213D").WithAlpha(0.55f);
        static readonly Color Front = Color.FromHex("#FFF8EC");
        static readonly Color Back = Color.FromHex("#C9BBD2");

        public required HoopNet Net { get; init; }

        public required bool IsFront { get; init; }

        public required MatchSide Side { get; init; }

        protected override void Paint(Painter painter)
        {
            if (IsFront) Paint(painter, EdgeWidth, Edge);
            Paint(painter, IsFront ? FrontWidth : BackWidth, IsFront ? Front : Back);
        }

        void Paint(Painter painter, float width, Color color)
        {
            color = Side.ApplyLook(color) * Color;
            var place = Object.WorldMatrix;
            foreach (var (a, b, _) in Net._strings)
            {
                var (from, to) = (Net._knots[a], Net._knots[b]);
                if (from.Z + to.Z >= 0 != IsFront) continue;
                Stroke(painter, Seen(from), Seen(to), width, color, place);
            }
        }

        /// <summary>Draws a string with soft edges. Its ends aren't softened, because other strings continue there.</summary>
        static void Stroke(Painter painter, Vector2 from, Vector2 to, float width, Color color, in Matrix3x2 place)
        {
            var way = to - from;
            var across = new Vector2(-way.Y, way.X) / MathF.Max(way.Length(), 1e-6f);
            var softness = across * (0.5f / painter.PixelsPerUnit);
            var inside = across * (width / 2) - softness;
            var outside = inside + 2 * softness;
            var faint = color with { A = 0 };
            painter.Quad(Region.White, At(from + inside, color), At(to + inside, color), At(to - inside, color),
                At(from - inside, color), place);
            painter.Quad(Region.White, At(from + inside, color), At(to + inside, color), At(to + outside, faint),
                At(from + outside, faint), place);
            painter.Quad(Region.White, At(from - inside, color), At(to - inside, color), At(to - outside, faint),
                At(from - outside, faint), place);

            static Corner At(Vector2 position, Color color) => new(position, default, color);
        }

        static Vector2 Seen(Vector3 knot) => new(knot.X, knot.Y - knot.Z * Tilt);
    }
}
