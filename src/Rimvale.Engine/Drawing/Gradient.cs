namespace Rimvale.Engine;

/// <summary>A gradient between colours at given positions. Two colours at the same position make a sharp edge.</summary>
public sealed class Gradient
{
    /// <summary>
    /// If two colours have the same position, the first one is moved back by this distance. A ribbon has a cross section at each colour's
    /// position, so it needs two positions to draw both.
    /// </summary>
    const float Edge = 1e-4f;

    readonly (float At, Color Color)[] _points;

    /// <param name="points">The colours, in the order of their positions.</param>
    public Gradient(params (float At, Color Color)[] points)
    {
        if (points.Length == 0) throw new ArgumentException("A gradient needs a colour.", nameof(points));
        for (var i = 1; i < points.Length; i++)
            if (points[i].At < points[i - 1].At)
                throw new ArgumentException($"The colour at {points[i].At} is out of order.", nameof(points));
        _points = [.. points];
        for (var i = 1; i < points.Length; i++)
            if (points[i].At == points[i - 1].At)
                _points[i - 1].At -= Edge;
    }

    /// <summary>Creates a gradient from one colour to another.</summary>
    public Gradient(Color from, Color to) : this((0, from), (1, to)) { }

    public Color At(float place)
    {
        var next = 0;
        while (next < _points.Length && _points[next].At <= place) next++;
        if (next == 0) return _points[0].Color;
        if (next == _points.Length) return _points[^1].Color;
        var (from, to) = (_points[next - 1], _points[next]);
        return Color.Mix(from.Color, to.Color, (place - from.At) / (to.At - from.At));
    }

    /// <summary>Returns the position of the next colour after this position, or infinity if there is none.</summary>
    internal float NextAfter(float place)
    {
        foreach (var point in _points)
            if (point.At > place)
                return point.At;
        return float.PositiveInfinity;
    }
}
