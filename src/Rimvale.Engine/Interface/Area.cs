namespace Rimvale.Engine;

/// <summary>
/// A rectangle of the interface, placed by two anchors in its parent area. Anchors are fractions of the parent's size, from (0, 0) at the
/// lower left to (1, 1). Along an axis where both anchors are equal, the area keeps its size and its distance from them; where they differ,
/// it stretches with the parent. The object's position is that of the pivot.
/// </summary>
public sealed class Area : Component, IUIParent
{
    static readonly Vector2 Middle = new(0.5f);

    Vector2 _anchorMin = Middle;
    Vector2 _anchorMax = Middle;
    Vector2 _pivot = Middle;
    Vector2 _anchor;
    Vector2 _extra;
    Vector2 _seenMin;

    public Vector2 AnchorMin
    {
        get => _anchorMin;
        set => Change(ref _anchorMin, value);
    }

    public Vector2 AnchorMax
    {
        get => _anchorMax;
        set => Change(ref _anchorMax, value);
    }

    /// <summary>
    /// The point of the area that is at the object's position, as a fraction of the area's size. The area is rotated and scaled around this
    /// point. Setting it can move the area on the screen; <see cref="MovePivot"/> never does.
    /// </summary>
    public Vector2 Pivot
    {
        get => _pivot;
        set => Change(ref _pivot, value);
    }

    /// <summary>The distance of the pivot from the anchors.</summary>
    public Vector2 Offset
    {
        get => Object.Position - _anchor;
        set => Object.Position = _anchor + value;
    }

    public Vector2 Size { get; private set; }

    public float Width
    {
        get => Size.X;
        set => SetSize(Size with { X = value });
    }

    public float Height
    {
        get => Size.Y;
        set => SetSize(Size with { Y = value });
    }

    /// <summary>The lower left corner, relative to the pivot.</summary>
    public Vector2 Min => -_pivot * Size;

    /// <summary>The upper right corner, relative to the pivot.</summary>
    public Vector2 Max => (Vector2.One - _pivot) * Size;

    public Vector2 Center => (Middle - _pivot) * Size;

    /// <summary>
    /// Whether the area receives touches, even if nothing is drawn on it. Otherwise they pass through to what is behind it.
    /// </summary>
    public bool TakesTouches { get; set; }

    /// <summary>Whether touches pass through the area and everything below it in the tree.</summary>
    public bool SubtreeIgnoresTouches { get; set; }

    /// <summary>Whether children are visible and touchable only inside this area, as in a scrolling list.</summary>
    public bool ClipsContent
    {
        get;
        set
        {
            field = value;
            OrderChanged();
        }
    }

    /// <summary>
    /// The height of the strip at the upper edge in which the content fades out, if <see cref="ClipsContent"/> is set; 0 for none.
    /// </summary>
    public float SoftTop { get; set; }

    /// <summary>Whether the parent's layout skips this area.</summary>
    public bool IgnoresLayout { get; set; }

    /// <summary>The area of the parent object, if it has one.</summary>
    public Area? Parent => Object.Parent?.Find<Area>();

    /// <summary>Sets the current size, whatever the anchors are.</summary>
    public void SetSize(Vector2 size)
    {
        _extra = size - (_anchorMax - _anchorMin) * (Parent?.Size ?? Vector2.Zero);
        Arrange();
    }

    /// <summary>Sets the anchors, and keeps the area's distance from them.</summary>
    public void SetAnchors(Vector2 min, Vector2 max)
    {
        var offset = Offset;
        (_anchorMin, _anchorMax) = (min, max);
        Arrange();
        Offset = offset;
    }

    /// <summary>Fills the parent up to these margins.</summary>
    public void Fill(float left = 0, float top = 0, float right = 0, float bottom = 0)
    {
        (_anchorMin, _anchorMax) = (Vector2.Zero, Vector2.One);
        _extra = -new Vector2(left + right, top + bottom);
        Arrange();
        Offset = new(left - (left + right) * _pivot.X, bottom - (top + bottom) * _pivot.Y);
    }

    /// <summary>
    /// Moves the area so that its upper left corner is at this distance, right and down, from the upper left corner of its parent
    /// <paramref name="around"/>.
    /// </summary>
    internal void PutInto(Area around, Vector2 fromCorner) =>
        Object.Position = new Vector2(around.Min.X + fromCorner.X, around.Max.Y - fromCorner.Y) - new Vector2(Min.X, Max.Y);

    /// <summary>Changes the pivot without moving the area on the screen.</summary>
    public void MovePivot(Vector2 pivot)
    {
        var there = Vector2.Transform((pivot - _pivot) * Size, Object.LocalMatrix);
        Pivot = pivot;
        Object.Position = there;
    }

    public bool Contains(Vector2 local) =>
        local.X >= Min.X && local.Y >= Min.Y && local.X < Max.X && local.Y < Max.Y;

    protected override void OnCreated()
    {
        Arrange();
        // Areas that were added to child objects earlier had no parent area until now.
        ArrangeChildren();
    }

    protected override void OnParentChanged()
    {
        // The position still refers to the anchor point in the old parent. Arrange corrects that.
        Arrange();
    }

    void Change(ref Vector2 field, Vector2 value)
    {
        if (!IsOnObject)
        {
            field = value;
            return;
        }
        var offset = Offset;
        field = value;
        Arrange();
        Offset = offset;
    }

    /// <summary>Recomputes the anchor point and the size, and arranges the children if these changes affect them.</summary>
    void Arrange()
    {
        var parent = Parent;
        var parentSize = parent?.Size ?? Vector2.Zero;
        var anchor = (parent?.Min ?? Vector2.Zero) + (_anchorMin + (_anchorMax - _anchorMin) * _pivot) * parentSize;
        if (anchor != _anchor)
        {
            var offset = Offset;
            _anchor = anchor;
            Offset = offset;
        }

        var size = (_anchorMax - _anchorMin) * parentSize + _extra;
        var min = -_pivot * size;
        var (isResized, isMoved) = (size != Size, min != _seenMin);
        (Size, _seenMin) = (size, min);
        // Positions of children are relative to the pivot, so they change with it too.
        if (isResized || isMoved) ArrangeChildren();
        if (isResized) Host.Layouts.Invalidate();
    }

    void ArrangeChildren()
    {
        foreach (var child in Object.Children) child.Find<Area>()?.Arrange();
    }
}
