using nkast.Aether.Physics2D.Collision.Shapes;
using nkast.Aether.Physics2D.Common;
using Vector2 = System.Numerics.Vector2;

namespace Rimvale.Engine;

/// <summary>A circle. If its object is scaled unevenly, it stays round, with the area that the ellipse would have.</summary>
public sealed class CircleCollider : Collider
{
    public float Radius
    {
        get;
        set => Change(ref field, value);
    } = 0.5f;

    /// <summary>The position of the middle, relative to the object.</summary>
    public Vector2 Offset
    {
        get;
        set => Change(ref field, value);
    }

    private protected override Shape CreateShape() => new CircleShape(Radius, density: 1);

    private protected override bool Fit(Shape shape, in Matrix3x2 place)
    {
        var radius = Radius * MathF.Sqrt(MathF.Abs(place.GetDeterminant()));
        if (radius * radius < SmallestArea) return false;
        var circle = (CircleShape)shape;
        circle.Radius = radius;
        circle.Position = Vector2.Transform(Offset, place).ToAether();
        return true;
    }
}

/// <summary>A rectangle along the object's axes.</summary>
public sealed class BoxCollider : Collider
{
    public Vector2 Size
    {
        get;
        set => Change(ref field, value);
    } = Vector2.One;

    /// <summary>The position of the middle, relative to the object.</summary>
    public Vector2 Offset
    {
        get;
        set => Change(ref field, value);
    }

    private protected override Shape CreateShape() => new PolygonShape(density: 1);

    private protected override bool Fit(Shape shape, in Matrix3x2 place)
    {
        var (min, max) = (Offset - Size / 2, Offset + Size / 2);
        return PolygonCollider.Fit(shape, place, [min, new(max.X, min.Y), max, new(min.X, max.Y)]);
    }
}

/// <summary>A convex polygon of 3 to 8 points.</summary>
public sealed class PolygonCollider : Collider
{
    public required IReadOnlyList<Vector2> Points
    {
        get;
        set
        {
            if (value.Count is < 3 or > 8) throw new ArgumentException($"A polygon has 3 to 8 points, not {value.Count}.", nameof(value));
            Change(ref field, [.. value]);
        }
    }

    private protected override Shape CreateShape() => new PolygonShape(density: 1);

    private protected override bool Fit(Shape shape, in Matrix3x2 place) => Fit(shape, place, [.. Points]);

    internal static bool Fit(Shape shape, in Matrix3x2 place, ReadOnlySpan<Vector2> points)
    {
        var corners = new Vertices(points.Length);
        foreach (var point in points) corners.Add(Vector2.Transform(point, place).ToAether());
        if (MathF.Abs(corners.GetSignedArea()) < SmallestArea) return false;
        // Mirroring reverses the order of the corners. The physics library corrects that.
        ((PolygonShape)shape).Vertices = corners;
        return true;
    }
}
