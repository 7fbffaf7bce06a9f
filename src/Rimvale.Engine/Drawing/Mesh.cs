namespace Rimvale.Engine;

/// <summary>Any shape made of triangles, with a picture stretched over it or plain. Its corners may be changed at any time.</summary>
public sealed class Mesh : Visual
{
    /// <summary>What is stretched over the shape; without one, the corners' colours are seen plain.</summary>
    public Picture? Picture { get; set; }

    public Corner[] Corners { get; set; } = [];

    /// <summary>The numbers of the corners that make the triangles, three for each. Without any, the corners are taken as they come.</summary>
    public int[] Triangles { get; set; } = [];

    /// <summary>Four corners around a shape, from the lower left one on clockwise.</summary>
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
            // It can't be told how far each part is stretched, so the picture comes as if it weren't.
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
