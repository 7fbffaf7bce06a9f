using System.Runtime.CompilerServices;

namespace Rimvale.Engine;

/// <summary>A plain rectangle. It covers the <see cref="Area"/> of its object; without one, it is centred on the object.</summary>
public sealed class Box : Visual
{
    /// <summary>The size if the object has no area.</summary>
    public Vector2 Size { get; set; }

    /// <summary>The colour at the lower edge, if it differs from the upper one.</summary>
    public Color? LowerColor { get; set; }

    protected internal override void Paint(Painter painter)
    {
        var min = Area?.Min ?? -Size / 2;
        var max = Area?.Max ?? Size / 2;
        var place = Object.WorldMatrix;
        var isAskew = place.M12 != 0 || place.M21 != 0;
        if (!isAskew && LowerColor is null)
        {
            painter.Quad(Region.White, min, max, place, Color);
            return;
        }

        // The edges of a rotated box fade over one real pixel, so that they look smooth.
        var scale = new Vector2(new Vector2(place.M11, place.M12).Length(), new Vector2(place.M21, place.M22).Length());
        var softness = isAskew ? new Vector2(0.5f / painter.PixelsPerUnit) / scale : Vector2.Zero;
        var lower = LowerColor ?? Color;
        var inner = Corners(min + softness, max - softness, Color, lower);
        painter.Quad(Region.White, inner[0], inner[1], inner[2], inner[3], place);
        if (!isAskew) return;
        var outer = Corners(min - softness, max + softness, Color with { A = 0 }, lower with { A = 0 });
        for (var i = 0; i < 4; i++) painter.Quad(Region.White, inner[i], inner[(i + 1) % 4], outer[(i + 1) % 4], outer[i], place);
    }

    static Four Corners(Vector2 min, Vector2 max, Color upper, Color lower)
    {
        var corners = new Four();
        corners[0] = new Corner(min, default, lower);
        corners[1] = new Corner(new(min.X, max.Y), default, upper);
        corners[2] = new Corner(max, default, upper);
        corners[3] = new Corner(new(max.X, min.Y), default, lower);
        return corners;
    }

    [InlineArray(4)]
    struct Four
    {
        Corner _first;
    }
}
