namespace Rimvale.Game;

/// <summary>A moth that flies along a path, and leaves a dotted line behind it.</summary>
/// <param name="way">Returns the moth's position on its path, from 0 at the start to 1 at the end.</param>
/// <param name="seconds">The time that the whole path takes, in real seconds.</param>
/// <param name="circles">Whether the moth starts again at the end of the path. The line behind it fades then.</param>
sealed class Moth(Func<float, Vector2> way, float seconds, bool circles) : Component, IUIParent
{
    const int Dots = 26;
    const float DotSize = 10;
    const float BetweenDots = 16;
    const float Tilt = 16;
    const float BeatSeconds = 0.09f;

    readonly Sprite[] _dots = new Sprite[Dots];
    Area _body = null!;
    Vector2 _last;
    float _part;
    int _next;

    /// <param name="delay">The real seconds until the moth starts to fly.</param>
    public static void Build(IUIParent on, Func<float, Vector2> way, float seconds, float scale, bool circles = false, float delay = 0)
    {
        var moth = on.Part("Moth").Object.Add(new Moth(way, seconds, circles) { _part = -delay / seconds });
        moth._body.Object.Scale = new(scale);
    }

    protected override void OnCreated()
    {
        for (var i = 0; i < Dots; i++)
        {
            _dots[i] = this.Picture("match/trajectory-dot", DotSize, DotSize);
            _dots[i].Alpha = 0;
        }
        _body = this.Part("Body");
        // The picture gets narrower and wider again, which looks as if the wings were beating.
        _body.Picture("store/moth").Object.TweenScale(new Vector2(0.72f, 1.04f), BeatSeconds).Ease(Easing.InOutQuad)
            .BackAndForth().InRealTime();
        _last = way(0);
        _body.Object.Position = _last;
    }

    protected override void OnFrame()
    {
        if (_part >= 1 && !circles) return;
        _part += Clock.RealDelta / seconds;
        if (circles && _part > 1) _part -= 1;
        var place = way(Math.Clamp(_part, 0, 1));
        var step = place - _body.Object.Position;
        if (step != Vector2.Zero) _body.Object.Rotation = Tilt * Math.Clamp(-step.X / step.Length(), -1, 1);
        _body.Object.Position = place;
        while (Vector2.Distance(place, _last) >= BetweenDots)
        {
            _last += Vector2.Normalize(place - _last) * BetweenDots;
            var dot = _dots[_next++ % Dots];
            (dot.Object.Position, dot.Alpha) = (_last, 1);
        }
        if (!circles) return;
        for (var age = 0; age < Math.Min(_next, Dots); age++) _dots[(_next - 1 - age) % Dots].Alpha = 1 - (float)age / Dots;
    }
}
