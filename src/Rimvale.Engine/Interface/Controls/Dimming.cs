namespace Rimvale.Engine;

/// <summary>The holes in a dimming layer. Each is around an area that stays bright and can be touched, and moves along with it.</summary>
public sealed class Cutouts : Visual, ITouchShape
{
    const int CornerSteps = 8;

    readonly List<(Area Area, float Gap)> _holes = [];

    public float CornerRadius { get; init; } = 28;

    public void Add(Area area, float gap = 0) => _holes.Add((area, gap));

    public void Clear() => _holes.Clear();

    public bool Takes(Vector2 point)
    {
        foreach (var (area, gap) in _holes)
        {
            if (!area.IsActiveInHierarchy || !Matrix3x2.Invert(area.Object.WorldMatrix, out var toArea)) continue;
            var local = Vector2.Transform(Object.ToWorld(point), toArea);
            if (local.X > area.Min.X - gap && local.Y > area.Min.Y - gap && local.X < area.Max.X + gap && local.Y < area.Max.Y + gap)
                return false;
        }
        return true;
    }

    protected internal override void Paint(Painter painter)
    {
        foreach (var (area, gap) in _holes)
            if (area.IsActiveInHierarchy)
                PaintHole(painter, area, gap);
    }

    void PaintHole(Painter painter, Area area, float gap)
    {
        var place = area.Object.WorldMatrix;
        var radius = Math.Min(CornerRadius, Math.Min(area.Width, area.Height) / 2 + gap);
        var half = area.Size / 2 + new Vector2(gap - radius);
        var last = Corner(0);
        for (var i = 1; i <= 4 * (CornerSteps + 1); i++)
        {
            var next = Corner(i);
            painter.Triangle(Region.White, At(area.Center), At(last), At(next), place);
            last = next;
        }

        // Returns a point of the outline, which goes around the four corners in steps.
        Vector2 Corner(int step)
        {
            var (corner, part) = Math.DivRem(step, CornerSteps + 1);
            var (sin, cos) = MathF.SinCos((corner + part / (float)CornerSteps) * MathF.PI / 2);
            var side = (corner % 4) switch { 0 => Vector2.One, 1 => new(-1, 1), 2 => -Vector2.One, _ => new Vector2(1, -1) };
            return area.Center + half * side + new Vector2(cos, sin) * radius;
        }

        static Corner At(Vector2 point) => new(point, default, Color.White);
    }
}

/// <summary>A component that decides where inside its area an object takes touches.</summary>
public interface ITouchShape
{
    bool Takes(Vector2 point);
}
