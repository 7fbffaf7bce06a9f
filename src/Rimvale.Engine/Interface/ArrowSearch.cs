namespace Rimvale.Engine;

/// <summary>Finds the control to which an arrow key moves the focus.</summary>
struct ArrowSearch
{
    // A gap to the side counts this many times as much as one straight ahead.
    const float Aside = 2;

    // How much the distance between the middles of two controls counts, across the direction. It decides between controls that are equally
    // far ahead.
    const float OffCenter = 0.7f;

    readonly Vector2 _direction;
    readonly IFocusable _start;
    readonly ScrollView? _list;
    readonly SceneObject? _pages;
    readonly Extent _from;
    (Drawbacks Drawbacks, float Distance) _least = ((Drawbacks)int.MaxValue, 0);

    /// <param name="list">The scroll view around the first control, if any.</param>
    public ArrowSearch(IFocusable start, ScrollView? list, Vector2 direction)
    {
        (_start, _list, _pages, _direction) = (start, list, start.Object.FindAbove<PageView>()?.Object, direction);
        _from = Measure(start.Object);
    }

    /// <summary>Reasons to prefer another control, however far away. The strongest one has the highest value.</summary>
    [Flags]
    enum Drawbacks
    {
        None = 0,

        /// <summary>Neither control is on top of the other, as a button is on a tile.</summary>
        IsApart = 1,

        /// <summary>The control is in another row.</summary>
        IsInOtherRow = 2,

        /// <summary>The control is scrolled out of view in another list.</summary>
        IsScrolledOut = 4,

        /// <summary>The key would leave the current page, for example for the menu beside it.</summary>
        LeavesPage = 8,

        /// <summary>The key would leave a list that scrolls in this direction, although it has more entries there.</summary>
        LeavesList = 16,

        /// <summary>The control isn't in this direction.</summary>
        IsAside = 32,
    }

    /// <summary>The best of the controls so far, or null if none of them is in the direction of the key.</summary>
    public IFocusable? Best { get; private set; }

    /// <param name="list">The scroll view around the control, if any.</param>
    /// <param name="isScrolledOut">Whether that view isn't the one around the first control, and has to scroll to show the control.</param>
    public void Consider(IFocusable control, ScrollView? list, bool isScrolledOut)
    {
        if (control == _start) return;
        var drawbacks = Drawbacks.None;
        if (_list is not null && list != _list && _list.ScrollsAlong(_direction)) drawbacks |= Drawbacks.LeavesList;
        if (_pages is not null && !Focus.IsWithin(control.Object, _pages)) drawbacks |= Drawbacks.LeavesPage;
        if (isScrolledOut) drawbacks |= Drawbacks.IsScrolledOut;
        // The player has to look for a hidden control where its list is.
        var to = Measure(isScrolledOut ? list!.Object : control.Object);
        var offset = to.Middle - _from.Middle;
        var reach = (_from.Size + to.Size) / 2;
        var gap = Vector2.Max(Vector2.Zero, Vector2.Abs(offset) - reach);
        if (offset.X < 1) return;
        if (!IsAhead())
        {
            // Up always leads to the screen's close button in the end, which can be in either upper corner.
            if (_direction.Y <= 0 || gap.X == 0 || !control.IsCloseButton) return;
            drawbacks |= Drawbacks.IsAside;
        }
        if (Vector2.Abs(offset) - Vector2.Max(_from.Size, to.Size) / 2 is not { X: < 0, Y: < 0 }) drawbacks |= Drawbacks.IsApart;
        if (_direction.Y == 0 && gap.Y > 0) drawbacks |= Drawbacks.IsInOtherRow;
        var cost = (drawbacks, gap.X + Aside * gap.Y + OffCenter * MathF.Abs(offset.Y));
        if (cost.CompareTo(_least) < 0) (Best, _least) = (control, cost);

        // Each control is ahead in only one direction: the one in which the gap is widest. If the controls overlap, compare how far apart
        // their middles are for their size.
        bool IsAhead() => gap == Vector2.Zero ? offset.X * reach.Y >= MathF.Abs(offset.Y) * reach.X : gap.X >= gap.Y;
    }

    /// <summary>Measures the area of an object with x in the direction of the key, and y across it.</summary>
    readonly Extent Measure(SceneObject it)
    {
        var area = it.Get<Area>();
        var turned = it.WorldMatrix * new Matrix3x2(_direction.X, -_direction.Y, _direction.Y, _direction.X, 0, 0);
        var middle = Vector2.Transform(area.Center, turned);
        // Half of the size of the smallest upright rectangle around the area, which can be rotated.
        var half = Vector2.Abs(new Vector2(turned.M11, turned.M12)) * area.Width / 2
            + Vector2.Abs(new Vector2(turned.M21, turned.M22)) * area.Height / 2;
        return new(middle, 2 * half);
    }

    readonly record struct Extent(Vector2 Middle, Vector2 Size);
}
