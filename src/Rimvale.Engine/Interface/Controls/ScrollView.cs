namespace Rimvale.Engine;

/// <summary>
/// A view of a larger area, which the player scrolls by dragging or with the mouse wheel. The content's own position is the scroll
/// position, so code can scroll by moving the content.
/// </summary>
public sealed class ScrollView : Control, IDragBegin, IDrag, IDragEnd, IPointerWheel
{
    const float WheelStep = 114;

    // The fraction of the speed that is left after a second of rolling.
    const float Roll = 0.05f;

    // How quickly content that was pulled beyond its end springs back.
    const float Spring = 14;

    // Rolling stops below this speed, in units a second.
    const float Slowest = 6.5f;

    // How quickly the content follows the mouse wheel.
    const float Glide = 20;

    // While the content rolls faster than this, a press only stops it. In units a second.
    const float Catchable = 100;

    Vector2 _velocity;
    Vector2 _toGo;
    (Vector2 Position, Vector2 Content, Vector2 View) _seen;
    Pointer? _finger;
    bool _isPassedOn;

    /// <summary>Raised when the content has moved since the last frame.</summary>
    public event Action? Scrolled;

    internal event Action? DragBegan;

    internal event Action? DragEnded;

    public required Area Content { get; init; }

    public bool IsHorizontal { get; init; }

    public bool IsVertical { get; init; } = true;

    /// <summary>The bar that shows how far a vertical view is scrolled. It is hidden if all of the content fits into the view.</summary>
    public ScrollBar? Bar { get; init; }

    /// <summary>The scroll view around this one, if any. Drags in the direction in which that view scrolls are passed on to it.</summary>
    public ScrollView? OuterScrollView { get; set; }

    /// <summary>
    /// A drag goes to the outer view if it differs from the direction in which that view scrolls by less than half of this angle, in
    /// degrees.
    /// </summary>
    public float AroundAngle { get; set; } = 45;

    /// <summary>Whether the content rolls on after a drag, and springs back from beyond its ends.</summary>
    public bool ScrollsFreely { get; set; } = true;

    /// <summary>Units a second.</summary>
    public Vector2 Velocity => _velocity;

    /// <summary>
    /// The scroll position in both directions, from (0, 0) at the lower left end of the content to (1, 1) at the upper right end.
    /// </summary>
    public Vector2 NormalizedPosition
    {
        get
        {
            var hidden = Hidden;
            var passed = Area.Min - Corner;
            return new(hidden.X > 0 ? passed.X / hidden.X : 0, hidden.Y > 0 ? passed.Y / hidden.Y : 1);
        }
        set
        {
            Stop();
            Host.Layouts.Arrange();
            Corner = Nearest(Area.Min - value * Hidden);
        }
    }

    /// <summary>How far the content's upper edge is above that of the view, in units.</summary>
    public float Above => Content.Object.Position.Y + Content.Max.Y - Area.Max.Y;

    /// <summary>By how much the content is larger than the view.</summary>
    Vector2 Hidden => Vector2.Max(Vector2.Zero, Content.Size - Area.Size);

    /// <summary>The lower left corner of the content, relative to the view's pivot.</summary>
    Vector2 Corner
    {
        get => Content.Object.Position + Content.Min;
        set => Content.Object.Position = value - Content.Min;
    }

    public void Stop() => _velocity = _toGo = Vector2.Zero;

    /// <summary>
    /// The space that <see cref="Reveal"/> leaves between the area and the view's edges. Other controls may cover it, such as a menu beside
    /// the content.
    /// </summary>
    public float Margin { get; set; }

    /// <summary>Returns whether the player can scroll in a direction, or in the opposite one.</summary>
    internal bool ScrollsAlong(Vector2 direction) => Allowed(direction) != Vector2.Zero;

    /// <summary>Returns whether a point of the screen is in the view, but not in the <see cref="Margin"/> at its ends.</summary>
    internal bool IsWithinMargin(Vector2 point)
    {
        var beyond = Vector2.Abs(Object.ToLocal(point) - Area.Center) - Area.Size / 2 + Allowed(new(Margin));
        return beyond is { X: <= 0, Y: <= 0 };
    }

    /// <summary>Scrolls just far enough to make an area of the content fully visible.</summary>
    public void Reveal(Area area)
    {
        Stop();
        Host.Layouts.Arrange();
        var place = area.Object.WorldMatrix;
        var min = Object.ToLocal(Vector2.Transform(area.Min, place));
        var max = Object.ToLocal(Vector2.Transform(area.Max, place));
        var margin = new Vector2(Margin);
        Corner = Nearest(Corner + Vector2.Max(Vector2.Zero, Area.Min + margin - min) - Vector2.Max(Vector2.Zero, max + margin - Area.Max));
    }

    public void OnDragBegin(Pointer pointer)
    {
        // Ignore a second finger. It would move the content twice as far.
        if (_finger is not null) return;
        _isPassedOn = OuterScrollView.IsAlive() && IsAlong(OuterScrollView, pointer.Point - pointer.Start);
        if (_isPassedOn)
        {
            _finger = pointer;
            OuterScrollView!.OnDragBegin(pointer);
        }
        else if (IsEnabled)
        {
            _finger = pointer;
            Stop();
            DragBegan?.Invoke();
        }
    }

    public void OnDrag(Pointer pointer)
    {
        if (pointer != _finger) return;
        if (_isPassedOn)
        {
            OuterScrollView!.OnDrag(pointer);
            return;
        }
        if (!IsEnabled) return;
        var move = Allowed(Object.ToLocal(pointer.Point) - Object.ToLocal(pointer.Point - pointer.Delta));
        var beyond = Corner - Nearest(Corner);
        // The further the content is pulled beyond its end, the less it follows the finger.
        var give = Vector2.One / (Vector2.One + Vector2.Abs(beyond) / Area.Size * 4);
        Corner += new Vector2(beyond.X * move.X > 0 ? move.X * give.X : move.X, beyond.Y * move.Y > 0 ? move.Y * give.Y : move.Y);
    }

    public void OnDragEnd(Pointer pointer)
    {
        if (pointer != _finger) return;
        _finger = null;
        if (_isPassedOn) OuterScrollView!.OnDragEnd(pointer);
        else DragEnded?.Invoke();
    }

    public bool OnPointerWheel(Vector2 notches)
    {
        if (!IsEnabled || !ScrollsFreely) return false;
        if (!IsVertical) notches = new(notches.X - notches.Y, 0);
        var goal = Corner + _toGo;
        var next = Nearest(goal - Allowed(notches) * WheelStep);
        if (Vector2.Distance(next, goal) < 0.5f) return false;
        _velocity = Vector2.Zero;
        _toGo = next - Corner;
        return true;
    }

    /// <summary>Stops the rolling. Returns whether the content was so fast that the player can only have pressed to stop it.</summary>
    internal bool Catch()
    {
        var isRolling = ScrollsFreely && _finger is null && _velocity.Length() > Catchable;
        if (ScrollsFreely && _finger is null) Stop();
        return isRolling;
    }

    protected override void OnCreated()
    {
        if (Bar is not null) Bar.View = this;
    }

    protected override void OnLateFrame()
    {
        var seconds = Math.Min(Clock.RealDelta, Clock.LongestFrame);
        if (seconds > 0)
        {
            if (_finger is not null && !_isPassedOn)
            {
                // Smoothed, because fingers tremble when they let go.
                _velocity = Vector2.Lerp(_velocity, (Content.Object.Position - _seen.Position) / seconds, Math.Min(1, seconds * 20));
            }
            else if (ScrollsFreely)
            {
                RollOn(seconds);
            }
        }
        var now = (Content.Object.Position, Content.Size, Area.Size);
        if (now == _seen) return;
        var isMoved = now.Position != _seen.Position;
        _seen = now;
        Refresh();
        if (isMoved) Scrolled?.Invoke();
    }

    protected override void OnSwitchedOff()
    {
        // End the drag here, even if the finger stays down.
        if (_finger is not null) OnDragEnd(_finger);
        Stop();
    }

    protected override void Refresh() => Bar?.Show(Area.Height / Math.Max(1, Content.Height), NormalizedPosition.Y);

    void RollOn(float seconds)
    {
        if (_toGo != Vector2.Zero)
        {
            var step = _toGo.Length() < 0.5f ? _toGo : _toGo * (1 - MathF.Exp(-Glide * seconds));
            _toGo -= step;
            Corner += step;
        }
        var beyond = Corner - Nearest(Corner);
        if (beyond != Vector2.Zero)
        {
            var left = MathF.Exp(-Spring * seconds);
            Corner = beyond.Length() * left < 0.5f ? Nearest(Corner) : Corner - beyond * (1 - left);
            _velocity *= left;
        }
        if (_velocity == Vector2.Zero) return;
        Corner += Allowed(_velocity) * seconds;
        _velocity *= MathF.Pow(Roll, seconds);
        if (_velocity.Length() < Slowest) Stop();
    }

    /// <summary>
    /// Returns the nearest position at which the content leaves no gap in the view. Content smaller than the view stays at the upper left.
    /// </summary>
    Vector2 Nearest(Vector2 corner)
    {
        var upperLeft = new Vector2(Area.Min.X, Area.Max.Y - Content.Height);
        var hidden = Hidden;
        return new(
            Math.Clamp(corner.X, upperLeft.X - hidden.X, upperLeft.X),
            Math.Clamp(corner.Y, upperLeft.Y, upperLeft.Y + hidden.Y));
    }

    Vector2 Allowed(Vector2 move) => new(IsHorizontal ? move.X : 0, IsVertical ? move.Y : 0);

    bool IsAlong(ScrollView around, Vector2 way)
    {
        var (along, across) = around.IsVertical ? (way.Y, way.X) : (way.X, way.Y);
        return float.RadiansToDegrees(MathF.Atan2(MathF.Abs(across), MathF.Abs(along))) < AroundAngle / 2;
    }
}

/// <summary>A bar that shows how much of the content is visible, and which part. The player can drag it to scroll.</summary>
public sealed class ScrollBar : Component, IPointerDown, IDrag
{
    const float Shortest = 0.08f;

    float _length = 1;
    float _heldAt;

    public required Area Thumb { get; init; }

    internal ScrollView? View { get; set; }

    public void OnPointerDown(Pointer pointer)
    {
        var at = PlaceOf(pointer) - Thumb.AnchorMin.Y;
        // A press beside the thumb moves the thumb's middle to the finger.
        _heldAt = at >= 0 && at <= _length ? at : _length / 2;
        OnDrag(pointer);
    }

    public void OnDrag(Pointer pointer)
    {
        if (View is { IsEnabled: true, ScrollsFreely: true } view && _length < 1)
            view.NormalizedPosition = view.NormalizedPosition with { Y = Math.Clamp((PlaceOf(pointer) - _heldAt) / (1 - _length), 0, 1) };
    }

    /// <param name="length">The visible fraction of the content; 1 or more if all of it is visible.</param>
    /// <param name="place">The position of the visible part, from 0 at the lower end to 1 at the upper end.</param>
    internal void Show(float length, float place)
    {
        Object.IsOn = length < 1;
        _length = Math.Clamp(length, Shortest, 1);
        var from = (1 - _length) * Math.Clamp(place, 0, 1);
        Thumb.SetAnchors(new(0, from), new(1, from + _length));
    }

    /// <summary>Returns how far up the bar a finger is, from 0 to 1.</summary>
    float PlaceOf(Pointer pointer)
    {
        var bar = Object.Get<Area>();
        return (Object.ToLocal(pointer.Point).Y - bar.Min.Y) / bar.Height;
    }
}
