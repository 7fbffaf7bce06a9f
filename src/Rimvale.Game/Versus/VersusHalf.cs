namespace Rimvale.Game;

/// <summary>
/// The two halves of the versus screen, one for each player, with a slanted line between them. They fill windows of any shape.
/// </summary>
static class VersusHalf
{
    /// <summary>The slant of the line: how far it moves to the right for each point upwards.</summary>
    const float Lean = 0.1408f;

    /// <summary>The number of rays in the full circle. There is a gap between every two of them.</summary>
    const int Rays = 14;

    /// <summary>The origin of the rays, which is behind the letters "VS".</summary>
    static readonly Vector2 Light = new(120 * Lean, 120);

    public static Mesh AddOwn(IUIParent on) => Add(on, 1, "#FF8419", "#FFCE50", rays: 0.16f);

    public static Mesh AddOpponent(IUIParent on) => Add(on, -1, "#4460AE", "#97B0E0", rays: 0.14f);

    /// <summary>Adds the opponent's half as it looks until an opponent is found.</summary>
    public static Mesh AddSearch(IUIParent on) => Add(on, -1, "#24215E", "#4B2E83");

    /// <summary>Adds the line between the halves.</summary>
    public static void AddLine(IUIParent on)
    {
        var line = on.Part("Line", 32, View.Cover.Y).Object;
        line.Add(new Box { Color = Color.FromHex("#FFF8EC") });
        line.Rotation = -float.RadiansToDegrees(MathF.Atan(Lean));
    }

    /// <summary>Returns the distance that a half must move to be out of sight.</summary>
    public static float GetExitDistance(Host host) => (host.View.Window.X + Lean * host.View.Window.Y) / 2 + 60;

    static Mesh Add(IUIParent on, int side, string top, string bottom, float rays = 0)
    {
        var (upper, lower) = (Color.FromHex(top), Color.FromHex(bottom));
        // Most windows show only the middle of the halves, so put the whole colour gradient there.
        var (height, far) = (View.Size.Y * 2 / 3, View.Cover.Y / 2);
        var corners = new List<Corner>();
        AddBand(far, height, upper, upper);
        AddBand(height, -height, upper, lower);
        AddBand(-height, -far, lower, lower);
        // Each half has only the rays on its own side of the line between the halves. That line runs through the gap before the fourth ray,
        // and through the opposite gap.
        var first = side < 0 ? 3 : 3 + Rays / 2;
        if (rays > 0)
            for (var i = first; i < first + Rays / 2; i++)
                AddRay(i + 0.2f, i + 0.7f);
        return on.Part("Half").Object.Add(new Mesh { Corners = [.. corners] });

        void AddBand(float from, float to, Color begin, Color end)
        {
            Corner a = new(new(Lean * from, from), default, begin), b = new(new(side * far, from), default, begin);
            Corner c = new(new(Lean * to, to), default, end), d = new(new(side * far, to), default, end);
            corners.AddRange([a, b, c, b, c, d]);
        }

        void AddRay(float from, float to)
        {
            // The ray's edges fade out over about a pixel.
            const float Softness = 0.002f;
            var light = Color.White.WithAlpha(rays);
            Corner begin = new(Light, default, light), a = At(from, light), b = At(to, light);
            corners.AddRange([begin, a, b, begin, a, At(from - Softness, light with { A = 0 }), begin, b,
                At(to + Softness, light with { A = 0 })]);
        }

        Corner At(float ray, Color color)
        {
            var (sin, cos) = MathF.SinCos(ray * MathF.Tau / Rays);
            return new(Light + far * new Vector2(cos, sin), default, color);
        }
    }
}
