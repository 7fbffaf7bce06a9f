namespace Rimvale.Engine;

/// <summary>A smooth curve through given points, for easings and sizes that no formula describes.</summary>
public sealed class Curve
{
    readonly (float At, float Value)[] _points;

    /// <param name="points">The points, in the order of <c>At</c>.</param>
    public Curve(params (float At, float Value)[] points)
    {
        if (points.Length == 0) throw new ArgumentException("A curve needs a point.", nameof(points));
        for (var i = 1; i < points.Length; i++)
            if (points[i].At <= points[i - 1].At)
                throw new ArgumentException($"The point at {points[i].At} must be after the previous one.", nameof(points));
        _points = points;
    }

    public float At(float place)
    {
        if (place <= _points[0].At) return _points[0].Value;
        if (place >= _points[^1].At) return _points[^1].Value;

        var next = 1;
        while (_points[next].At < place) next++;
        var (from, to) = (_points[next - 1], _points[next]);
        var width = to.At - from.At;
        var t = (place - from.At) / width;
        var rest = 1 - t;
        return rest * rest * (1 + 2 * t) * from.Value + t * t * (1 + 2 * rest) * to.Value
            + rest * t * width * (rest * Slope(next - 1) - t * Slope(next));
    }

    // The slope is 0 at peaks, valleys and ends, so that the curve between two points never leaves the range of their values.
    float Slope(int point)
    {
        if (point == 0 || point == _points.Length - 1) return 0;
        var before = Rise(point);
        var after = Rise(point + 1);
        return before * after <= 0 ? 0 : 2 * before * after / (before + after);
    }

    float Rise(int point) =>
        (_points[point].Value - _points[point - 1].Value) / (_points[point].At - _points[point - 1].At);
}
