namespace Rimvale.Engine;

// The events that a component of the interface can receive, by implementing their interfaces. Most events go to the nearest object that
// handles them, from the one under the finger up the tree, and there to all components that implement the interface.

/// <summary>A component that is notified when a finger comes down on its object.</summary>
public interface IPointerDown
{
    void OnPointerDown(Pointer pointer);
}

/// <summary>
/// A component that is notified when a press on its object ends: the finger was lifted, the press was cancelled, or it became a drag of
/// another object.
/// </summary>
public interface IPointerUp
{
    void OnPointerUp(Pointer pointer);
}

/// <summary>
/// A component that is notified of clicks: a finger came down and was lifted on its object, and dragged no other object in between.
/// </summary>
public interface IPointerClick
{
    void OnPointerClick(Pointer pointer);
}

/// <summary>
/// A component that is notified when a finger stays in place on its object for <see cref="Pointers.HoldSeconds"/>. Lifting the finger is
/// then no click.
/// </summary>
public interface IPointerHold
{
    void OnPointerHold(Pointer pointer);
}

/// <summary>
/// A component that can react when the mouse wheel is turned over its object. It returns whether it did; otherwise the next component up
/// the tree is asked.
/// </summary>
public interface IPointerWheel
{
    bool OnPointerWheel(Vector2 notches);
}

/// <summary>A component that is notified when a finger comes down and may be about to drag its object.</summary>
public interface IPossibleDrag
{
    void OnPossibleDrag(Pointer pointer);
}

public interface IDragBegin
{
    void OnDragBegin(Pointer pointer);
}

/// <summary>
/// A component that is notified of each movement while its object is dragged. Only objects with such a component can be dragged.
/// </summary>
public interface IDrag
{
    void OnDrag(Pointer pointer);
}

public interface IDragEnd
{
    void OnDragEnd(Pointer pointer);
}

/// <summary>
/// A component that can use the keys that the focused control didn't use. Only one component gets them: the nearest one up the tree from
/// the focused control or, if no control has the focus, from the screen that opened last. <see cref="OnKeyStroke"/> returns whether the key
/// was used; otherwise the key may move the focus.
/// </summary>
public interface IKeyStroke
{
    bool OnKeyStroke(Stroke stroke);
}

/// <summary>A component that is notified when something is dragged and dropped on its object.</summary>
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

    /// <summary>How far the finger moved since its last event.</summary>
    public Vector2 Delta { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>The object that the press belongs to, if any.</summary>
    public SceneObject? Pressed { get; internal set; }

    /// <summary>The object that is dragged, or will be if the finger moves.</summary>
    public SceneObject? Dragged { get; internal set; }

    /// <summary>When the finger came down, in the time of <see cref="Pointers.Now"/>.</summary>
    internal double Since { get; init; }

    /// <summary>The spot of this press. The next press in the same place is compared with it.</summary>
    internal PressedSpot? Spot { get; set; }

    /// <summary>The object that gets the click if the finger is lifted on it.</summary>
    internal SceneObject? Clicked { get; set; }

    /// <summary>The object that is notified if the finger stays where it is.</summary>
    internal SceneObject? Held { get; set; }
}

/// <summary>
/// A clickable component in a row that moves along with each click, so that the next component takes its place. A player who clicks there
/// again wants to move on, so that click is accepted sooner than elsewhere.
/// </summary>
public interface IPointerStep : IPointerClick;

/// <summary>A place that was pressed a moment ago.</summary>
sealed class PressedSpot
{
    public required Vector2 Point { get; set; }

    /// <summary>The object that received the last accepted press at this spot.</summary>
    public required SceneObject Owner { get; set; }

    /// <summary>
    /// How long the owner ignores further presses after the last accepted one, in seconds. It is 0 unless
    /// <see cref="Pointers.IgnoreQuickPresses"/> or <see cref="Pointers.IgnoreDoubleClick"/> was called for the owner or for an object
    /// above it.
    /// </summary>
    public float Rest { get; set; }

    /// <summary>When a press at this spot was last accepted, in the time of <see cref="Pointers.Now"/>.</summary>
    public required double Heard { get; set; }

    /// <summary>When a finger was last down at this spot, in the time of <see cref="Pointers.Now"/>.</summary>
    public required double Touched { get; set; }
}
