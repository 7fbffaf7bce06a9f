namespace Rimvale.Game;

/// <summary>
/// An animated object in a film. Its state depends only on the time, so any moment can be shown by itself. Positions are in points from the
/// upper left corner of the design sheet, or from the position of the actor's parent: x goes right and y goes down. Angles are clockwise.
/// </summary>
public sealed class Actor
{
    const int Sides = 7;

    readonly SceneObject _it;
    readonly Tint _tint;
    readonly float[] _start;
    readonly List<Move>[] _moves = [.. Enumerable.Range(0, Sides).Select(static _ => new List<Move>())];
    readonly List<Func<float, Nudge>> _nudges = [];
    readonly List<(float At, Picture Picture)> _faces = [];

    internal Actor(SceneObject it, Film.Stage stage, float x, float y, float size, float turn, float fade)
    {
        (_it, Stage, _tint) = (it, stage, it.Add<Tint>());
        _start = [x, y, turn, size, 1, 1, fade];
    }

    enum Side { X, Y, Turn, Size, Wide, High, Fade }

    internal Film.Stage Stage { get; }

    /// <summary>Adds a child with a picture. It moves along with this actor.</summary>
    public Actor Add(string picture, float x = 0, float y = 0, float size = 1, float turn = 0, float fade = 1, bool flip = false)
    {
        var art = _it.Host.Art[picture];
        var actor = Place(art.Name, x, y, size, turn, fade);
        // Mirror the picture with a separate object below the actor, because the Show method overwrites the actor's own scale.
        var body = actor._it.Add("Body");
        body.Scale = new(flip ? -1 : 1, 1);
        actor.Sprite = body.Add(new Sprite { Picture = art });
        return actor;
    }

    /// <summary>Adds a child without a picture, to which other actors can be added.</summary>
    public Actor Place(string name, float x, float y, float size = 1, float turn = 0, float fade = 1) =>
        Stage.Keep(new(_it.Add(name), Stage, x, y, size, turn, fade));

    /// <summary>
    /// Animates the given properties to new values, and leaves the others as they are. Animations of the same property must be added in
    /// chronological order.
    /// </summary>
    /// <param name="at">When the animation begins, in seconds.</param>
    /// <param name="seconds">How long it takes.</param>
    public Actor Go(
        float at, float seconds, float? x = null, float? y = null, float? turn = null, float? size = null, float? wide = null,
        float? high = null, float? fade = null,
        Func<float, float>? ease = null)
    {
        ReadOnlySpan<float?> to = [x, y, turn, size, wide, high, fade];
        for (var side = 0; side < Sides; side++)
            if (to[side] is { } value)
                _moves[side].Add(new(at, seconds, Find((Side)side, at), value, ease ?? Easing.InOutQuad));
        return this;
    }

    /// <summary>Shows the actor only between two moments.</summary>
    public Actor Seen(float from, float to = float.PositiveInfinity)
    {
        var fade = _start[(int)Side.Fade];
        if (from > 0) _start[(int)Side.Fade] = 0;
        Go(from, 0, fade: fade);
        return float.IsFinite(to) ? Go(to, 0, fade: 0) : this;
    }

    /// <summary>Shows another picture from this moment on.</summary>
    public Actor Become(float at, string picture)
    {
        if (_faces.Count == 0) _faces.Add((0, Sprite!.Picture!));
        _faces.Add((at, _it.Host.Art[picture]));
        return this;
    }

    /// <summary>
    /// Adds a continuous motion on top of the animations, such as breath, wind or a trembling hand. The function gets the time.
    /// </summary>
    public Actor Live(Func<float, Nudge> more)
    {
        _nudges.Add(more);
        return this;
    }

    /// <summary>Squashes the actor, which then springs back until it comes to rest. A negative strength stretches it first.</summary>
    public Actor Squash(float at, float strength, float seconds = 0.6f) => Live(time => Nudge.Flat(strength * Swing(time - at, seconds)));

    /// <summary>Tilts the actor, which then swings until it comes to rest.</summary>
    public Actor Rock(float at, float degrees, float seconds = 0.8f) => Live(time => new(Turn: degrees * Swing(time - at, seconds)));

    /// <summary>Lets the actor tremble between two moments.</summary>
    public Actor Tremble(float from, float to, float by, float degrees = 0) => Live(time =>
        time < from || time > to
            ? default
            : new(by * MathF.Sin(time * 71), by * 0.6f * MathF.Sin(time * 89), degrees * MathF.Sin(time * 57)));

    internal Sprite? Sprite { get; private set; }

    /// <summary>Covers the whole frame with a colour.</summary>
    internal void Cover(Color color) => _it.Add("Color").Add(new Box { Color = color, Size = View.Size * 1.5f });

    internal void Write(string words, TextStyle style, float maxWidth) =>
        _it.Add("Line").Add(new Area()).Words(words, style).Sized(maxWidth, style.Size * 1.4f);

    /// <summary>All pictures that this actor shows during the film.</summary>
    internal IEnumerable<Picture> Pictures =>
        _faces.Count > 0 ? _faces.Select(static face => face.Picture) : Sprite is { Picture: { } only } ? [only] : [];

    internal void Show(float time)
    {
        var fade = Find(Side.Fade, time);
        _it.IsOn = fade > 0;
        if (!_it.IsOn) return;
        var (x, y, turn, wide, high) =
            (Find(Side.X, time), Find(Side.Y, time), Find(Side.Turn, time), Find(Side.Wide, time), Find(Side.High, time));
        foreach (var nudge in _nudges)
        {
            var more = nudge(time);
            (x, y, turn, wide, high) = (x + more.X, y + more.Y, turn + more.Turn, wide * (1 + more.Wide), high * (1 + more.High));
        }
        _it.Position = new(x, -y);
        _it.Rotation = -turn;
        _it.Scale = new Vector2(wide, high) * Find(Side.Size, time);
        _tint.Alpha = fade;
        for (var i = _faces.Count - 1; i >= 0; i--)
        {
            if (_faces[i].At > time) continue;
            Sprite!.Picture = _faces[i].Picture;
            break;
        }
    }

    /// <summary>Returns the deflection of a spring this long after it was hit. It swings, weaker each time, and ends at 0.</summary>
    static float Swing(float since, float seconds) =>
        since < 0 || since > seconds
            ? 0
            : MathF.Min(1, since / 0.05f) * MathF.Exp(-4 * since / seconds) * MathF.Cos(since / seconds * 3.5f * MathF.Tau / 2);

    float Find(Side side, float time)
    {
        var value = _start[(int)side];
        foreach (var move in _moves[(int)side])
        {
            if (time < move.At) break;
            value = time >= move.At + move.Seconds ? move.To : float.Lerp(move.From, move.To, move.Ease((time - move.At) / move.Seconds));
        }
        return value;
    }

    readonly record struct Move(float At, float Seconds, float From, float To, Func<float, float> Ease);
}

/// <summary>The changes to an actor's position, angle and size at one moment.</summary>
/// <param name="Wide">The fraction by which the actor gets wider.</param>
/// <param name="High">The fraction by which the actor gets taller.</param>
public readonly record struct Nudge(float X = 0, float Y = 0, float Turn = 0, float Wide = 0, float High = 0)
{
    /// <summary>Returns the change for an actor that gets flatter by this fraction, and wider too.</summary>
    public static Nudge Flat(float by) => new(Wide: by * 0.8f, High: -by);
}
