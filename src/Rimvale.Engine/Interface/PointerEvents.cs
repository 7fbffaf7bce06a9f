namespace Rimvale.Engine;

// What a component of the interface can hear. Each event goes to the nearest object, from the one under the finger
// upward, that has a component for it, and there to all of them.

/// <summary>A finger came down here.</summary>
public interface IPointerDown
{
    void OnPointerDown(Pointer pointer);
}

/// <summary>The finger that came down here was lifted, or its press came to nothing.</summary>
public interface IPointerUp
{
    void OnPointerUp(Pointer pointer);
}

/// <summary>A finger came down and was lifted here, and dragged nothing else meanwhile.</summary>
public interface IPointerClick
{
    void OnPointerClick(Pointer pointer);
}

/// <summary>A finger stayed where it came down. Its release is no click any more.</summary>
public interface IPointerHold
{
    void OnPointerHold(Pointer pointer);
}

/// <summary>The wheel was turned above it. Answers whether that was for the object, or else those around it are asked.</summary>
public interface IPointerWheel
{
    bool OnPointerWheel(Vector2 notches);
}

/// <summary>A finger came down on what can be dragged.</summary>
public interface IPossibleDrag
{
    void OnPossibleDrag(Pointer pointer);
}

public interface IDragBegin
{
    void OnDragBegin(Pointer pointer);
}

/// <summary>Makes the object one that can be dragged.</summary>
public interface IDrag
{
    void OnDrag(Pointer pointer);
}

public interface IDragEnd
{
    void OnDragEnd(Pointer pointer);
}

/// <summary>
/// A key was struck that no control took, while the keyboard spoke to one on the object, or to none and the object is what opened last. Answers
/// whether that was for the object, or else it may move the focus.
/// </summary>
public interface IKeyStroke
{
    bool OnKeyStroke(Stroke stroke);
}

/// <summary>Something that was dragged was let go of here.</summary>
public interface IDrop
{
    void OnDrop(Pointer pointer);
}

/// <summary>A finger on the interface, from the moment it comes down until it is lifted.</summary>
public sealed class Pointer
{
    internal Pointer(int id, Vector2 point)
    {
        Id = id;
        Start = Point = point;
    }

    public int Id { get; }

    /// <summary>Where the finger is, in points from the middle of the screen.</summary>
    public Vector2 Point { get; internal set; }

    public Vector2 Start { get; }

    /// <summary>How far the finger went since its last event.</summary>
    public Vector2 Delta { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>The object that the press belongs to, if any.</summary>
    public SceneObject? Pressed { get; internal set; }

    /// <summary>The object that is or would be dragged.</summary>
    public SceneObject? Dragged { get; internal set; }

    /// <summary>When it came down, by the clock of the <see cref="Pointers"/>.</summary>
    internal double Since { get; init; }

    /// <summary>What the next press in the same place is compared with.</summary>
    internal PressedSpot? Spot { get; set; }

    /// <summary>The object that would hear the click.</summary>
    internal SceneObject? Clicked { get; set; }

    /// <summary>The object that would hear that the finger stays.</summary>
    internal SceneObject? Held { get; set; }
}

/// <summary>
/// Hears clicks as one of several that move along, so that the next one comes to lie where this one was. Who clicks on there wants to go on, and is
/// heard as soon as it can't be a double click any more.
/// </summary>
public interface IPointerStep : IPointerClick;

/// <summary>A place that was pressed a moment ago.</summary>
sealed class PressedSpot
{
    public required Vector2 Point { get; set; }

    /// <summary>The object that the presses here are for.</summary>
    public required SceneObject Owner { get; set; }

    /// <summary>For so many seconds after that press it hears no other: it has become something else since, or done what it was pressed for.</summary>
    public float Rest { get; set; }

    /// <summary>When an object last heard a press here.</summary>
    public required double Heard { get; set; }

    /// <summary>When a finger was last here.</summary>
    public required double Touched { get; set; }
}
