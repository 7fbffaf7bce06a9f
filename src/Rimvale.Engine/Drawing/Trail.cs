using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>A ribbon along the path that its object has taken recently. It starts at the object.</summary>
public sealed class Trail : Ribbon
{
    // The object's recent positions, from the oldest to the newest.
    readonly List<(Vector2 Point, double Time)> _way = [];
    readonly List<Vector2> _points = [];

    /// <summary>How long a part of the trail stays visible, in seconds.</summary>
    public float Seconds { get; set; } = 0.5f;

    /// <summary>The minimum distance between two points of the trail.</summary>
    public float Step { get; set; } = 0.1f;

    /// <summary>Whether the trail ignores slow motion and freezes of the game time.</summary>
    public bool IsInRealTime { get; set; }

    double Now => IsInRealTime ? Clock.RealNow : Clock.Now;

    /// <summary>Removes the trail. Call this when the object jumps to another position.</summary>
    public void Clear() => _way.Clear();

    protected override void OnSwitchedOn() => Clear();

    protected override void OnLateFrame()
    {
        var here = Object.WorldPosition;
        if (_way.Count == 0 || Vector2.Distance(_way[^1].Point, here) >= Step) _way.Add((here, Now));
        // Keep one position that is too old, because the trail ends between it and the next one.
        var old = 0;
        while (old + 1 < _way.Count && _way[old + 1].Time <= Now - Seconds) old++;
        _way.RemoveRange(0, old);
    }

    protected internal override void Paint(Painter painter)
    {
        if (_way.Count == 0) return;
        _points.Clear();
        _points.Add(Object.WorldPosition);
        for (var i = _way.Count - 1; i > 0; i--) _points.Add(_way[i].Point);

        var (oldest, time) = _way[0];
        var (next, nextTime) = _way.Count > 1 ? _way[1] : (Object.WorldPosition, Now);
        var gone = nextTime > time ? Math.Clamp((Now - Seconds - time) / (nextTime - time), 0, 1) : 1;
        _points.Add(Vector2.Lerp(oldest, next, (float)gone));
        Paint(painter, CollectionsMarshal.AsSpan(_points), isClosed: false, Matrix3x2.Identity);
    }
}
