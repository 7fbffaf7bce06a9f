namespace Rimvale.Match;

/// <summary>
/// The path of the aimed ball, drawn as dots that move along it, with a mark at its end. After a throw each dot vanishes just before the
/// ball reaches it.
/// </summary>
public sealed class LineDotter : Component
{
    public static readonly Color Yellow = Color.FromHex("#FFC93C");

    const float Gravity = RimvaleGameConstants.gravity;
    const int DotsInAdvance = 60;

    /// <summary>The distance between two dots, in world units.</summary>
    const float Gap = 0.4f;
    /// <summary>How long a dot takes to reach the position of the next one, in game seconds.</summary>
    const float MarchTime = 0.4f;

    /// <summary>
    /// If the next dot would be farther away than this, in world units, its position is calculated more precisely, in two steps.
    /// </summary>
    const float LongestChord = 0.5f;

    /// <summary>Dots vanish at most this long before the ball reaches them, in game seconds.</summary>
    const float FadeAhead = 0.1f;

    /// <summary>The scale to which the dots shrink towards the end of the shown flight.</summary>
    const float SmallestDot = 0.45f;

    static readonly Color Green = Color.FromHex("#3DCB6C");
    static readonly Color Pulled = Color.FromHex("#FFC93C");

    readonly List<Sprite> _dots = [];
    readonly List<float> _dotTimes = [];
    Color _colorOne = Yellow;
    Color _colorTwo = Yellow;
    Color _savedColorOne = Yellow;
    Color _savedColorTwo = Yellow;
    float _fadeAnimTime;
    bool _isFading;
    int _lastFadeIndex;

    public required Sprite endObject { get; init; }

    public int numVisibleDots { get; private set; }

    /// <summary>The fraction of the path that is drawn in the ball's colours. The rest, which a card adds, is gold.</summary>
    public float UsualPart { get; set; } = 1;

    /// <summary>The position of the last visible dot.</summary>
    public Vector2 LastDot => _dots[Math.Max(0, numVisibleDots - 1)].Object.Position;

    /// <summary>Where the path meets the floor. Updated only while the ball must bounce off the floor first.</summary>
    public Vector2 bounceFromFloorPos { get; private set; }

    /// <summary>
    /// The visible dots: the position of each, and a flight time in game seconds at which the ball has already passed it.
    /// </summary>
    public IEnumerable<(Vector2 Place, float Time)> VisibleDots =>
        _dots.Zip(_dotTimes).Where(static it => it.First.Alpha > 0).Select(static it => (it.First.Object.Position, it.Second));

    public static LineDotter Build(SceneObject scene)
    {
        var it = scene.Add("LineDotter");
        // Behind the front of the rim, so that the path seems to end inside the hoop.
        it.Depth = -0.01f;
        var end = it.Add("End");
        end.Depth = -0.01f;
        return it.Add(new LineDotter { endObject = end.Add(new Sprite { Picture = it.Host.Art["match/aim-target"], Alpha = 0 }) });
    }

    public void InitWithTrajectoryColors(Color one, Color two)
    {
        (_colorOne, _colorTwo) = (_savedColorOne, _savedColorTwo) = (one, two);
        while (_dots.Count < DotsInAdvance) AddDot();
    }

    public void SwitchToGreenTrajectoryColor(bool isGreen) =>
        (_colorOne, _colorTwo) = isGreen ? (Green, Green) : (_savedColorOne, _savedColorTwo);

    /// <summary>Draws a path.</summary>
    /// <param name="bounceMode">Whether the ball must bounce off the floor first. The path then ends there.</param>
    /// <param name="start">Where the ball is.</param>
    /// <param name="velocity">The velocity of the throw.</param>
    /// <param name="duration">How much of the flight is shown, in game seconds. Ignored in bounce mode.</param>
    /// <param name="animationTime">How long the aim has been shown, in game seconds. It moves the dots.</param>
    /// <param name="failTime">The flight is drawn in green for this many game seconds. Less than 0 means all of it.</param>
    /// <returns>The horizontal distance from the start to the end of the path. It is negative if the end is to the left.</returns>
    public float DisplayTrajectory(bool bounceMode, Vector2 start, Vector2 velocity, float duration, float animationTime, float failTime)
    {
        var floor = RimvaleGameConstants.baseBasketCircleHeight;
        if (bounceMode)
        {
            floor = CourtPack.GroundY + RimvaleGameConstants.bounceTargetOffsetFromGround + 0.075f;
            duration = (velocity.Y + MathF.Sqrt(velocity.Y * velocity.Y + 2 * Gravity * (start.Y - CourtPack.GroundY))) / Gravity;
        }
        _isFading = false;
        var periods = (int)(animationTime / MarchTime);
        var march = failTime > 0 ? 0 : animationTime / MarchTime - periods;
        var (first, second) = failTime > 0 || periods % 2 == 0 ? (_colorOne, _colorTwo) : (_colorTwo, _colorOne);

        var count = 0;
        Place(start, 0, first, size: 1);
        for (float time = 0, last = 0; time <= duration;)
        {
            var step = FindStep(time, start, velocity, _dots[count - 1].Object.Position);
            var dotTime = time + march * step;
            if (dotTime > duration) break;
            var place = start + TrajectoryHelper.PlaceAfter(dotTime, velocity);
            if (velocity.Y < Gravity * time && place.Y < floor)
            {
                // This dot would be below the end of the path, so calculate when the ball reaches the end.
                var from = HeightAt(time) < floor ? last : time;
                duration = from + MathF.Abs((HeightAt(from) - floor) / (velocity.Y - Gravity * from));
                break;
            }
            var isGreen = failTime < 0 || (failTime > 0 && dotTime <= failTime);
            var color = isGreen ? Green : dotTime > duration * UsualPart ? Pulled : count % 2 == 1 ? first : second;
            Place(place, time + step, color, float.Lerp(1, SmallestDot, dotTime / MathF.Max(duration, step)));
            (last, time) = (time, time + step);
        }
        numVisibleDots = count;
        for (var i = count; i < _dots.Count; i++) _dots[i].Alpha = 0;

        var end = FindEnd(start, velocity, floor, duration);
        endObject.Object.Position = end;
        endObject.Color = failTime < 0 ? Green : _colorOne;
        endObject.Alpha = end.Y >= floor - 0.25f ? 1 : 0;
        if (bounceMode) bounceFromFloorPos = end;
        return end.X - start.X;

        float HeightAt(float time) => start.Y + TrajectoryHelper.PlaceAfter(time, velocity).Y;

        void Place(Vector2 place, float time, Color color, float size)
        {
            if (count == _dots.Count) AddDot();
            var dot = _dots[count];
            dot.Object.Position = place;
            dot.Object.Scale = new(size);
            dot.Color = color;
            _dotTimes[count++] = time;
        }
    }

    /// <summary>Makes the dots vanish one by one, each just before the ball reaches it.</summary>
    public void DidThrow() => (_fadeAnimTime, _isFading, _lastFadeIndex) = (FadeAhead, true, -1);

    /// <summary>Hides the path at once.</summary>
    public void HideLineDotter()
    {
        _isFading = false;
        numVisibleDots = 0;
        foreach (var dot in _dots) dot.Alpha = 0;
        endObject.Alpha = 0;
    }

    protected override void OnFrame()
    {
        if (!_isFading) return;
        _fadeAnimTime += Clock.Delta;
        while (_lastFadeIndex < numVisibleDots - 1 && _fadeAnimTime >= _dotTimes[_lastFadeIndex + 1]) _dots[++_lastFadeIndex].Alpha = 0;
        if (_lastFadeIndex < numVisibleDots - 1) return;
        endObject.Alpha = 0;
        _isFading = false;
    }

    /// <summary>Returns the game seconds to the next dot, so that the dots have even distances at every speed of the ball.</summary>
    static float FindStep(float time, Vector2 start, Vector2 velocity, Vector2 lastDot)
    {
        var step = Gap / MathF.Max(SpeedAt(time), 1);
        if (Vector2.Distance(TrajectoryHelper.PlaceAfter(time, velocity), TrajectoryHelper.PlaceAfter(time + step, velocity))
            <= LongestChord)
            return step;
        step /= 4;
        var next = start + TrajectoryHelper.PlaceAfter(time + step, velocity);
        return step + MathF.Max(0, (Gap - Vector2.Distance(next, lastDot)) / MathF.Max(SpeedAt(time + step), 0.1f));

        float SpeedAt(float at) => new Vector2(velocity.X, velocity.Y - Gravity * at).Length();
    }

    /// <summary>
    /// Returns the end of the path: the point at which the ball comes down to the rim's height (in bounce mode, to the floor), or the point
    /// that the ball reaches after the duration, if that is earlier.
    /// </summary>
    static Vector2 FindEnd(Vector2 start, Vector2 velocity, float floor, float duration)
    {
        var reach = velocity.Y * velocity.Y - 2 * Gravity * (floor - start.Y);
        var time = reach >= 0 ? MathF.Min((velocity.Y + MathF.Sqrt(reach)) / Gravity, duration) : duration;
        return start + TrajectoryHelper.PlaceAfter(time, velocity);
    }

    void AddDot()
    {
        _dots.Add(Object.Add("Dot").Add(new Sprite { Picture = Host.Art["match/trajectory-dot"], Alpha = 0 }));
        _dotTimes.Add(0);
    }
}
