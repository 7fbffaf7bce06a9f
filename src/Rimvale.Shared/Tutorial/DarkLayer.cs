namespace Rimvale.Shared;

/// <summary>
/// Darkens what lies below it, so that a lesson can point at something: soft lights leave the evening as it is, and a window stays
/// clear. Its motions run in real time, for the game may stand still. All places are points from the middle of the view, on a canvas and in
/// the world.
/// </summary>
public sealed class DarkLayer : Component
{
    const float Strength = 0.6f;

    /// <summary>How far a light reaches, and the part of that where it is full.</summary>
    const float Reach = 280;
    const float FullPart = 0.45f;

    /// <summary>The grid that carries the lights. Finer ones look the same.</summary>
    const float Cell = 40;

    // Real seconds.
    const float FadeTime = 0.45f;
    const float GlideTime = 0.35f;

    float _unit = 1;
    SceneObject _window = null!;
    Sprite _hole = null!;
    Sprite _edge = null!;
    Mesh _dark = null!;
    Tween? _fade;
    Tween? _glide;

    /// <summary>Whether it is dark, or gets so.</summary>
    public bool IsDark { get; private set; }

    /// <param name="sortingLayer">Where in the world it lies, if it does.</param>
    public static DarkLayer Build(SceneObject below, string? sortingLayer = null)
    {
        var it = below.Add("DarkLayer");
        if (sortingLayer is not null) it.Add(new SortingGroup { SortingLayer = sortingLayer, SortingOrder = -1 });
        return it.Add<DarkLayer>();
    }

    /// <summary>Gets dark, but for some lights.</summary>
    public void FadeIn(params ReadOnlySpan<Vector2> lights)
    {
        for (var i = 0; i < _dark.Corners.Length; i++)
        {
            ref var corner = ref _dark.Corners[i];
            var light = 0f;
            foreach (var place in lights)
                light = Math.Max(light, 1 - (Vector2.Distance(place, corner.Position / _unit) / Reach - FullPart) / (1 - FullPart));
            corner = corner with { Color = Palette.Ink.WithAlpha(Strength * (1 - Math.Clamp(light, 0, 1))) };
        }
        Object.IsOn = IsDark = true;
        _fade?.Stop();
        _fade = _dark.TweenAlpha(1, FadeTime).InRealTime();
    }

    public void FadeOut(float seconds = FadeTime)
    {
        if (!IsDark) return;
        IsDark = false;
        _edge.Object.IsOn = false;
        _fade?.Stop();
        _fade = _dark.TweenAlpha(0, seconds).InRealTime().Then(() =>
        {
            CloseHole();
            Object.IsOn = false;
        });
    }

    /// <summary>
    /// Leaves a window clear. While it gets dark, it closes in from the whole screen; in the dark it opens. The next ones glide from where the last was.
    /// </summary>
    public void OpenHole(Vector2 middle, Vector2 size)
    {
        var (from, fromSize) = _hole.IsOn ? (_window.Position / _unit, _hole.Size / _unit)
            : _dark.Alpha > 0.5f ? (middle, Vector2.Zero)
            : (Vector2.Zero, View.Cover);
        _hole.IsOn = _edge.Object.IsOn = true;
        _glide?.Stop();
        _glide = Object.TweenNumber(0, 1, GlideTime, part => Place(Vector2.Lerp(from, middle, part), Vector2.Lerp(fromSize, size, part)))
            .Ease(Easing.OutCubic).InRealTime();
    }

    public void CloseHole()
    {
        _glide?.Stop();
        _hole.IsOn = _edge.Object.IsOn = false;
    }

    protected override void OnCreated()
    {
        if (Object.FindAbove<Canvas>() is null) _unit = Host.Options.UnitsPerPoint;
        _window = Object.Add("Window");
        _hole = _window.Add(new Sprite { Picture = Host.Art["tutorial/hole"], IsOn = false });
        _window.Add(new Mask { IsInverse = true });
        _dark = _window.Add("Dark").Add(MakeGrid(_unit));
        _dark.Alpha = 0;
        _edge = Object.Add("Edge").Add(new Sprite { Picture = Host.Art["kit/focus"] });
        CloseHole();
        Object.IsOn = false;
    }

    static Mesh MakeGrid(float unit)
    {
        var (columns, rows) = (LinesOver(View.Size.X, View.Cover.X), LinesOver(View.Size.Y, View.Cover.Y));
        var corners = new List<Corner>();
        var triangles = new List<int>();
        for (var y = 0; y < rows.Length; y++)
        {
            for (var x = 0; x < columns.Length; x++)
            {
                var i = corners.Count;
                corners.Add(new(new Vector2(columns[x], rows[y]) * unit, default, default));
                if (x + 1 == columns.Length || y + 1 == rows.Length) continue;
                triangles.AddRange([i, i + columns.Length, i + 1, i + 1, i + columns.Length, i + columns.Length + 1]);
            }
        }
        return new() { Corners = [.. corners], Triangles = [.. triangles] };

        // Lights are on the screen. Around it there is only one cell.
        static float[] LinesOver(float screen, float all)
        {
            var half = MathF.Ceiling(screen / 2 / Cell) * Cell;
            var lines = Enumerable.Range(0, (int)(2 * half / Cell) + 1).Select(line => line * Cell - half);
            return [-all / 2, .. lines, all / 2];
        }
    }

    void Place(Vector2 middle, Vector2 size)
    {
        _window.Position = _edge.Object.Position = middle * _unit;
        _hole.Size = _edge.Size = size * _unit;
        // The dark itself stays.
        _dark.Object.Position = -_window.Position;
    }
}
