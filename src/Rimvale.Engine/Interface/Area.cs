namespace Rimvale.Engine;

/// <summary>
/// A rectangle of the interface. It hangs on its parent area by anchors, given as parts of the parent's width and
/// height from the lower left: two equal anchors make a point that it keeps its distance from, two different ones
/// make it stretch with the parent. The object's own position is where the pivot lies.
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

    /// <summary>The point of the rectangle that it is placed, turned and scaled by. A new one moves the picture.</summary>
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

    /// <summary>The lower left corner, seen from the pivot.</summary>
    public Vector2 Min => -_pivot * Size;

    /// <summary>The upper right corner, seen from the pivot.</summary>
    public Vector2 Max => (Vector2.One - _pivot) * Size;

    public Vector2 Center => (Middle - _pivot) * Size;

    /// <summary>Whether touches end here, seen or not. They pass through areas that don't take them.</summary>
    public bool TakesTouches { get; set; }

    /// <summary>Whether everything here and below lets touches through.</summary>
    public bool IgnoresTouches { get; set; }

    /// <summary>Whether what hangs below is seen and touched only inside this area, as in a list that scrolls.</summary>
    public bool ClipsContent
    {
        get;
        set
        {
            field = value;
            OrderChanged();
        }
    }

    /// <summary>How far below its upper edge a window begins to fade what it shows.</summary>
    public float SoftTop { get; set; }

    /// <summary>Whether layouts leave the area where it is.</summary>
    public bool IgnoresLayout { get; set; }

    /// <summary>The area that this one hangs on.</summary>
    public Area? Parent => Object.Parent?.Find<Area>();

    /// <summary>Gives the rectangle this size, whatever its anchors are.</summary>
    public void SetSize(Vector2 size)
    {
        _extra = size - (_anchorMax - _anchorMin) * (Parent?.Size ?? Vector2.Zero);
        Arrange();
    }

    /// <summary>Sets the anchors and keeps the distance from them.</summary>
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

    /// <summary>Puts the upper left corner at a distance from the one of another area, right and down.</summary>
    internal void PutInto(Area around, Vector2 fromCorner) =>
        Object.Position = new Vector2(around.Min.X + fromCorner.X, around.Max.Y - fromCorner.Y) - new Vector2(Min.X, Max.Y);

    /// <summary>Changes the pivot and leaves the picture where it is.</summary>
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
        // Areas that hung here before had no parent so far.
        ArrangeChildren();
    }

    protected override void OnParentChanged()
    {
        // The object came with a place from its old parent, where its anchor was another one.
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

    /// <summary>Works out anchor and size anew, and passes a new size on to everything that hangs on it.</summary>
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
        // The pivot moves what hangs on the area too, for its places are seen from there.
        if (isResized || isMoved) ArrangeChildren();
        if (isResized) Host.Layouts.Invalidate();
    }

    void ArrangeChildren()
    {
        foreach (var child in Object.Children) child.Find<Area>()?.Arrange();
    }
}
