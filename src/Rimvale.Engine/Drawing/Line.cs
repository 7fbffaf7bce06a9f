using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>A line through points, which are relative to its object.</summary>
public sealed class Line : Ribbon
{
    /// <summary>The points that the line connects. They can be changed at any time.</summary>
    public List<Vector2> Points { get; init; } = [];

    /// <summary>Whether the last point is joined to the first one.</summary>
    public bool IsClosed { get; set; }

    protected internal override void Paint(Painter painter) =>
        Paint(painter, CollectionsMarshal.AsSpan(Points), IsClosed, Object.WorldMatrix);
}
