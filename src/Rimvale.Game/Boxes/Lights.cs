namespace Rimvale.Game;

/// <summary>
/// Light effects as large as the screen, for boxes and rewards. They are meshes, because images of this size would take a lot of memory.
/// </summary>
static class Lights
{
    const float GlowRadius = 640;

    /// <summary>The colour stops of a glow: their distance from its middle, where 1 is the edge, and their opacity.</summary>
    static readonly (float Part, float Alpha)[] Rings = [(0, 1), (0.3f, 0.85f), (0.62f, 0.35f), (1, 0)];

    /// <summary>Returns the mesh for a round glow. It stays empty until it gets the colours of a rarity.</summary>
    public static Mesh Glow() => new();

    /// <summary>Gives a glow its shape, in the colours of a rarity.</summary>
    public static void Color(Mesh glow, CARD_BALL_TYPE rarity)
    {
        const int Sides = 48;
        var colors = ColorsOf(rarity);
        var corners = new List<Corner>();
        for (var ring = 1; ring < Rings.Length; ring++)
            for (var side = 0; side < Sides; side++)
            {
                var (inner, next) = (Corner(ring - 1, side), Corner(ring - 1, side + 1));
                var (outer, last) = (Corner(ring, side), Corner(ring, side + 1));
                corners.AddRange(inner, outer, last);
                if (ring > 1) corners.AddRange(inner, last, next);
            }
        glow.Corners = [.. corners];

        Corner Corner(int ring, int side) =>
            new(Rings[ring].Part * GlowRadius * Towards(360f * side / Sides), Vector2.Zero, colors[ring].WithAlpha(Rings[ring].Alpha));
    }

    /// <summary>Returns thirteen rays, which are long enough for windows of the usual shapes.</summary>
    public static Mesh Rays()
    {
        const int Count = 13;
        const float Length = 1900;
        // In degrees: the angle of a ray with its soft edges, and the angle of one soft edge.
        const float Width = 13.8f;
        const float Edge = 0.12f;
        var light = Engine.Color.FromHex("#9B6FE0").WithAlpha(0.24f);
        var dark = light.WithAlpha(0);
        var corners = new List<Corner>();
        for (var i = 0; i < Count; i++)
        {
            var from = i * 360f / Count;
            Add(from, dark, from + Edge, light);
            Add(from + Edge, light, from + Width - Edge, light);
            Add(from + Width - Edge, light, from + Width, dark);
        }
        return new() { Corners = [.. corners] };

        void Add(float from, Color fromColor, float to, Color toColor) => corners.AddRange(
            new(Vector2.Zero, Vector2.Zero, light), new(Length * Towards(from), Vector2.Zero, fromColor),
            new(Length * Towards(to), Vector2.Zero, toColor));
    }

    static Vector2 Towards(float angle)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle));
        return new(cos, sin);
    }

    static Color[] ColorsOf(CARD_BALL_TYPE rarity)
    {
        string[] colors = rarity switch
        {
            CARD_BALL_TYPE.UNCOMMON => ["#EAFBEF", "#8FE3AC", "#4FB98C", "#4A7FB0"],
            CARD_BALL_TYPE.RARE => ["#E2F6FF", "#7CCDF7", "#5C8CF0", "#5B5FD8"],
            CARD_BALL_TYPE.EPIC => ["#F3E6FF", "#C89BF5", "#B06BE6", "#8A4FD0"],
            CARD_BALL_TYPE.LEGENDRAY => ["#FFF3C4", "#FFC65A", "#F0788A", "#B455B8"],
            _ => ["#F1F6FB", "#B5C9DE", "#8C9CD6", "#6A5FC0"],
        };
        return [.. colors.Select(static color => Engine.Color.FromHex(color))];
    }
}
