namespace Rimvale.Shared;

/// <summary>
/// A bubble with a short text that points at a part of the interface. It appears above that part, or below it if the screen ends there. It
/// closes when the part disappears, at the player's next touch or key, or when its time is up.
/// </summary>
public sealed class Tooltip : Component, IUIParent
{
    /// <summary>The minimum distance from the edges of the screen, in points.</summary>
    const float Margin = 12;

    /// <summary>The distance, in points, between the bubble and what it points at. The bubble's tail fills this space.</summary>
    const float TailRoom = 36;

    /// <summary>How far the tail reaches into the bubble, in points.</summary>
    const float TailOverlap = 6;

    double _start;

    public required Area About { get; init; }

    public required Sprite Tail { get; init; }

    public required Wording Words { get; init; }

    /// <summary>The time after which the tooltip closes, in real seconds.</summary>
    public required float Seconds { get; init; }

    protected override void OnSwitchedOn()
    {
        _start = Clock.RealNow;
        Place();
        Run(Leave());

        IEnumerator<Wait> Leave()
        {
            yield return Wait.RealSeconds(Seconds);
            Object.Parent!.Destroy();
        }
    }

    protected override void OnFrame()
    {
        // Ignore the second click of a double click that opened the tooltip.
        if (Clock.RealNow - _start < Pointers.DoubleClickSeconds) return;
        if (Host.Input.Strokes.Count > 0) Object.Parent!.Destroy();
        foreach (var finger in Host.Input.Fingers)
            if (finger.Phase == FingerPhase.Start)
                Object.Parent!.Destroy();
    }

    protected override void OnLateFrame()
    {
        if (About.IsActiveInHierarchy) Place();
        else Object.Parent!.Destroy();
    }

    void Place()
    {
        var bubble = Object.Get<Area>();
        var most = View.Size / 2 - new Vector2(Margin);
        var middle = About.Object.ToWorld(About.Center);
        var half = About.Object.WorldScale.Y * About.Height / 2;
        var isBelow = middle.Y + MathF.Abs(half) + TailRoom + bubble.Height > most.Y;

        var side = isBelow ? -1 : 1;
        var room = Math.Max(0, most.X - bubble.Width / 2);
        var x = Math.Clamp(middle.X, -room, room);
        bubble.Pivot = new(0.5f, isBelow ? 1 : 0);
        Object.Position = new(x, middle.Y + side * (MathF.Abs(half) + TailRoom));

        var tail = Tail.Object.Get<Area>();
        var reach = Math.Max(0, bubble.Width / 2 - tail.Width);
        Tail.IsUpsideDown = isBelow;
        tail.SetAnchors(bubble.Pivot, bubble.Pivot);
        tail.Offset = new Vector2(Math.Clamp(middle.X - x, -reach, reach), side * (TailOverlap - tail.Height / 2)) - tail.Center;
    }
}
