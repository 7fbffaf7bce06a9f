using System.Numerics;

namespace Rimvale.Engine;

/// <summary>A plain rectangle: the <see cref="Area"/> of its object, or one around it.</summary>
public sealed class Box : Visual
{
    /// <summary>The size where there is no area.</summary>
    public Vector2 Size { get; set; }

    /// <summary>The colour at the lower edge, when it isn't the same everywhere.</summary>
    public Color? LowerColor { get; set; }

    protected internal override void Paint(Painter painter)
    {
        var min = Area?.Min ?? -Size / 2;
        var max = Area?.Max ?? Size / 2;
        if (LowerColor is { } lower)
            painter.Quad(
                Region.White,
                new Corner(min, default, lower),
                new Corner(new(min.X, max.Y), default, Color),
                new Corner(max, default, Color),
                new Corner(new(max.X, min.Y), default, lower),
                Object.WorldMatrix);
        else painter.Quad(Region.White, min, max, Object.WorldMatrix, Color);
    }
}
