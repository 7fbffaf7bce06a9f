namespace Rimvale.Shared;

/// <summary>
/// A layer that darkens what is behind it, so that a lesson can point at something: it can leave soft spots of light and one clear hole.
/// Its animations run in real time, because the game may be paused. All positions are in points from the middle of the view, both on a
/// canvas and in the world.
/// </summary>
public sealed class DarkLayer : Component
{
    const float Strength = 0.6f;

    /// <summary>The radius of a spot of light, in points.</summary>
    const float Reach = 280;

    /// <summary>The fraction of a spot's radius within which nothing is darkened.</summary>
    const float FullPart = 0.45f;

    /// <summary>The cell size of the grid that the spots of light are drawn with, in points. A finer grid looks the same.</summary>
    const float Cell = 40;

    // The lengths of the animations, in real seconds.
    const float FadeTime = 0.45f;
    const float GlideTime = 0.35f;

    float _unit = 1;
    SceneObject _window = null!;
    Sprite _hole = null!;
    Sprite _edge = null!;
    Mesh _dark = null!;
    Tween? _fade;
    Tween? _glide;

    /// <summary>Whether the layer is dark or is getting dark.</summary>
    public bool IsDark { get; private set; }

    /// <param name="sortingLayer">The sorting layer in the world. Null on a canvas.</param>
    public static DarkLayer Build(SceneObject below, string? sortingLayer = null)
    {
        var it = below.Add("DarkLayer");
        if (sortingLayer is not null) it.Add(new SortingGroup { SortingLayer = sortingLayer, SortingOrder = -1 });
        return it.Add<DarkLayer>();
    }

    /// <summary>Darkens everything except for spots of light at the given points.</summary>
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
    /// Opens a hole in the dark layer. If there is one already, it moves to the new position. Otherwise, the hole grows from a point if the
    /// layer is dark already, or shrinks from the size of the window if the layer is only getting dark.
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

        // All spots of light are on the screen, so the grid has small cells there. One large cell on each side covers the rest.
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
        // The dark mesh is a child of the hole's object, so move it back: only the hole should move.
        _dark.Object.Position = -_window.Position;
    }
}
