namespace Rimvale.Engine;

/// <summary>A component that makes a scroll view stop only at whole pages. Each child of the view's content is a page.</summary>
public sealed class PageView : Component
{
    const float TurnSeconds = 0.3f;

    // A drag that ends faster than this turns the page, however short it was. In units a second.
    const float Flick = 400;

    readonly ScrollView _scroll;
    Tween? _turn;
    int _dragStart;

    public PageView(ScrollView scroll)
    {
        _scroll = scroll;
        scroll.ScrollsFreely = false;
        scroll.DragBegan += BeginDrag;
        scroll.DragEnded += EndDrag;
        scroll.Scrolled += Follow;
    }

    /// <summary>Raised when the player or the game begins to move the pages. The argument is the current <see cref="Page"/>.</summary>
    public event Action<int>? SelectionStarted;

    /// <summary>Raised when <see cref="Page"/> has changed, also during a drag.</summary>
    public event Action<int>? PageChanged;

    /// <summary>Raised when the pages have stopped moving, with the selected page.</summary>
    public event Action<int>? SelectionEnded;

    /// <summary>The page that is nearest to the middle of the view.</summary>
    public int Page { get; private set; }

    public int Count => _scroll.Content.Object.Children.Count;

    public void GoTo(int page, bool isAtOnce = false)
    {
        SelectionStarted?.Invoke(Page);
        Turn(page, isAtOnce);
    }

    void BeginDrag()
    {
        _turn?.Stop();
        _dragStart = Page;
        SelectionStarted?.Invoke(Page);
    }

    void EndDrag()
    {
        var along = _scroll.IsVertical ? _scroll.Velocity.Y : -_scroll.Velocity.X;
        var page = Page;
        if (page == _dragStart && MathF.Abs(along) > Flick) page += MathF.Sign(along);
        Turn(page, isAtOnce: false);
    }

    void Turn(int page, bool isAtOnce)
    {
        if (Count == 0) return;
        _scroll.Host.Layouts.Arrange();
        page = Math.Clamp(page, 0, Count - 1);
        _turn?.Stop();
        _scroll.Stop();
        var content = _scroll.Content.Object;
        if (isAtOnce)
        {
            content.Position = PlaceFor(page);
            Follow();
            SelectionEnded?.Invoke(Page);
            return;
        }
        _turn = content.TweenPosition(PlaceFor(page), TurnSeconds)
            .Ease(Easing.OutCubic)
            .InRealTime()
            .Then(() =>
            {
                Follow();
                SelectionEnded?.Invoke(Page);
            });
    }

    void Follow()
    {
        var nearest = 0;
        for (var page = 1; page < Count; page++)
            if (DistanceTo(page) < DistanceTo(nearest))
                nearest = page;
        if (nearest == Page) return;
        Page = nearest;
        PageChanged?.Invoke(nearest);
    }

    float DistanceTo(int page) => Vector2.Distance(PlaceFor(page), _scroll.Content.Object.Position);

    /// <summary>Returns the position of the content at which a page is in the middle of the view.</summary>
    Vector2 PlaceFor(int page)
    {
        var content = _scroll.Content.Object;
        var area = content.Children[page].Get<Area>();
        return _scroll.Area.Center - (area.Object.Position + area.Center) * content.Scale;
    }
}
