namespace Rimvale.Engine;

/// <summary>A shape made of triangles, plain or with a picture stretched over it. Its corners can be changed at any time.</summary>
public sealed class Mesh : Visual
{
    /// <summary>The picture that is stretched over the shape. Without one, only the corners' colours are drawn.</summary>
    public Picture? Picture { get; set; }

    public Corner[] Corners { get; set; } = [];

    /// <summary>
    /// The indices of the corners that make the triangles, three for each. If empty, the corners are used in their order.
    /// </summary>
    public int[] Triangles { get; set; } = [];

    /// <summary>Creates a shape from four corners, clockwise from the lower left one.</summary>
    public static Mesh Quad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Color color) => new()
    {
        Corners = [new(a, new(0, 0), color), new(b, new(0, 1), color), new(c, new(1, 1), color), new(d, new(1, 0), color)],
        Triangles = [0, 1, 2, 0, 2, 3],
    };

    protected internal override void Paint(Painter painter)
    {
        var place = Object.WorldMatrix;
        var region = Region.White;
        if (Picture is not null)
        {
            // Each part of the picture can be stretched differently, so choose the resolution as if none were.
            var scale = new Vector2(place.M21, place.M22).Length();
            region = Picture.RegionFor(painter.PixelsPerUnit * painter.UnitsPerPoint * scale);
        }
        var count = Triangles.Length > 0 ? Triangles.Length : Corners.Length;
        for (var i = 0; i + 2 < count; i += 3) painter.Triangle(region, At(i), At(i + 1), At(i + 2), place);

        Corner At(int i)
        {
            var corner = Corners[Triangles.Length > 0 ? Triangles[i] : i];
            return corner with { Color = corner.Color * Color };
        }
    }
}
