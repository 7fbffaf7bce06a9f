using System.Diagnostics.CodeAnalysis;

namespace Rimvale.Game;

/// <summary>
/// The valley in the evening, which is the menu's background. Now and then the ball on its court rolls off by itself, hops through the hoop
/// and comes back. The goat on the backboard watches it, and looks around.
/// </summary>
public sealed class EveningValley : Scenery
{
    const string Home = "home";

    // How long the ball rests before it hops again, in seconds.
    const float ShortestRest = 6;
    const float LongestRest = 14;

    // Positions and sizes are in points of the design sheet, where y goes down. Times are in seconds.
    const float Radius = 32;
    const float Floor = 1008;
    const float Gravity = 2400;
    const float FlightSeconds = 1.12f;
    const float RollSpeed = 190;
    const float Bounce = 0.58f;
    const float SoftestBounce = 90;
    static readonly Vector2 Place = new(478, Floor);
    static readonly Vector2 Start = new(700, Floor);
    static readonly Vector2 Rim = new(457, 788);

    // How far the goat nods at most, in degrees.
    const float MaxNod = 16;

    SceneObject _ball = null!;
    SceneObject _shade = null!;
    SceneObject _shadow = null!;
    SceneObject _net = null!;
    SceneObject _goat = null!;
    Vector2 _at = Place;
    Vector2 _speed;
    float _nod;

    [SetsRequiredMembers]
    public EveningValley() => Folder = Home;

    /// <summary>Whether the ball is in the air.</summary>
    bool IsFlying { get; set; }

    /// <summary>Returns all pictures of the valley that is the menu's background.</summary>
    public static IEnumerable<Picture> Pictures(Host host) => PicturesOf(host, Home).Append(host.Art["home/ball-shade"]);

    protected override void OnCreated()
    {
        base.OnCreated();
        _ball = Object.Find("ball")!;
        _shadow = Object.Find("ball-shadow")!;
        _net = Object.Find("hoop-net")!;
        // The shading keeps its direction while the ball turns, so it is a separate object.
        _shade = _ball.Add("Shade");
        _shade.Add(new Sprite { Picture = Host.Art["home/ball-shade"] });
    }

    protected override void OnStarted()
    {
        Run(Practise());
        Run(LookAbout());
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (IsFlying) Fly(Clock.Delta);
        var nod = IsFlying ? Math.Clamp((700 - _at.Y) / 12, -MaxNod, MaxNod) : _nod;
        _goat.Rotation = float.Lerp(_goat.Rotation, nod, 1 - MathF.Exp(-7 * Clock.Delta));
    }

    protected override void AddForeground() => Evening.Dim(Object, DesignSheet.UnitsPerPoint);

    protected override void AddHead(Sprite head) => _goat = head.Object;

    IEnumerator<Wait> Practise()
    {
        while (true)
        {
            yield return Wait.Seconds(float.Lerp(ShortestRest, LongestRest, Host.Random.NextSingle()));
            yield return Wait.For(Roll(Start));
            // The ball squashes down before it hops.
            yield return Wait.For(_ball.TweenScale(new Vector2(1.12f, 0.84f), 0.14f).Ease(Easing.OutQuad));
            _ball.TweenScale(1, 0.2f).Ease(Easing.OutBack);
            _speed = (Rim - Start) / FlightSeconds - new Vector2(0, Gravity * FlightSeconds / 2);
            IsFlying = true;
            yield return Wait.Until(() => !IsFlying);
            yield return Wait.For(Roll(Place));
        }
    }

    IEnumerator<Wait> LookAbout()
    {
        while (true)
        {
            yield return Wait.Seconds(1.5f + 4 * Host.Random.NextSingle());
            _nod = MaxNod * (Host.Random.NextSingle() - 0.6f);
        }
    }

    Tween Roll(Vector2 to)
    {
        var from = _at;
        return _ball.TweenNumber(0, 1, Math.Max(0.3f, Vector2.Distance(from, to) / RollSpeed), part => Move(Vector2.Lerp(from, to, part)))
            .Ease(Easing.InOutQuad);
    }

    void Fly(float seconds)
    {
        var before = _at;
        _speed.Y += Gravity * seconds;
        var at = before + _speed * seconds;
        if (_speed.Y > 0 && before.Y < Rim.Y && at.Y >= Rim.Y) Swish();
        if (at.Y >= Floor)
        {
            at.Y = Floor;
            _speed = new(_speed.X * 0.8f, -_speed.Y * Bounce);
            IsFlying = -_speed.Y > SoftestBounce;
        }
        Move(at);
    }

    /// <summary>Slows the ball down in the net, sideways even more than downwards.</summary>
    void Swish()
    {
        _speed *= new Vector2(0.25f, 0.45f);
        _net.Scale = new(0.94f, 1.22f);
        _net.TweenScale(1, 0.5f).Ease(Easing.OutElastic);
    }

    void Move(Vector2 to)
    {
        _ball.Rotation -= float.RadiansToDegrees((to.X - _at.X) / Radius);
        _shade.Rotation = -_ball.Rotation;
        _at = to;
        _ball.Position = DesignSheet.At(to.X, to.Y);
        _shadow.Position = DesignSheet.At(to.X, Floor + Radius);
        // The higher the ball is, the smaller its shadow gets.
        _shadow.Scale = new(1 - Math.Clamp((Floor - to.Y) / 700, 0, 0.7f));
    }
}
