using System.Numerics;

namespace Rimvale.Engine;

/// <summary>
/// A window on a larger area, which the player draws along. The content's own position says how far it is scrolled, so
/// that code may move it as it likes.
/// </summary>
public sealed class ScrollView : Control, IPointerDown, IPossibleDrag, IDragBegin, IDrag, IDragEnd, IPointerWheel
{
    const float WheelStep = 140;

    // What is left of the speed after a second of rolling, and how hard the content is drawn back beyond its end.
    const float Roll = 0.05f;
    const float Spring = 14;
    const float Slowest = 8;

    Vector2 _velocity;
    Vector2 _lastPosition;
    bool _isDragged;
    bool _isPassedOn;

    /// <summary>The content is somewhere else than in the last frame.</summary>
    public event Action? Scrolled;

    internal event Action? DragBegan;

    internal event Action? DragEnded;

    public required Area Content { get; init; }

    public bool IsHorizontal { get; init; }

    public bool IsVertical { get; init; } = true;

    /// <summary>The bar that shows how far a vertical view is scrolled. It hides when everything is seen.</summary>
    public ScrollBar? Bar { get; init; }

    /// <summary>The view around this one that takes the drags along its own direction.</summary>
    public ScrollView? Around { get; set; }

    /// <summary>How many degrees wide the directions are together that count as along the view around.</summary>
    public float AroundAngle { get; set; } = 45;

    /// <summary>Whether the content rolls on and springs back by itself.</summary>
    public bool IsFree { get; set; } = true;

    /// <summary>Units a second.</summary>
    public Vector2 Velocity => _velocity;

    /// <summary>How far it is scrolled in both directions: from (0, 0) for the lower left end of the content to (1, 1) for the upper right one.</summary>
    public Vector2 Part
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
            Corner = Area.Min - value * Hidden;
            Corner = Nearest(Corner);
        }
    }

    /// <summary>How much of the content is out of sight.</summary>
    Vector2 Hidden => Vector2.Max(Vector2.Zero, Content.Size - Area.Size);

    /// <summary>The lower left corner of the content, seen from the view.</summary>
    Vector2 Corner
    {
        get => Content.Object.Position + Content.Min;
        set => Content.Object.Position = value - Content.Min;
    }

    public void Stop() => _velocity = Vector2.Zero;

    /// <summary>Scrolls just so far that an area of the content is seen whole.</summary>
    public void Reveal(Area area)
    {
        Stop();
        var place = area.Object.WorldMatrix;
        var min = Object.ToLocal(Vector2.Transform(area.Min, place));
        var max = Object.ToLocal(Vector2.Transform(area.Max, place));
        Corner = Nearest(Corner + Vector2.Max(Vector2.Zero, Area.Min - min) - Vector2.Max(Vector2.Zero, max - Area.Max));
    }

    public void OnPointerDown(Pointer pointer) => Stop();

    public void OnPossibleDrag(Pointer pointer) { }

    public void OnDragBegin(Pointer pointer)
    {
        _isPassedOn = Around is not null && IsAlong(Around, pointer.Point - pointer.Start);
        if (_isPassedOn)
        {
            Around!.OnDragBegin(pointer);
            return;
        }
        _isDragged = true;
        Stop();
        DragBegan?.Invoke();
    }

    public void OnDrag(Pointer pointer)
    {
        if (_isPassedOn)
        {
            Around!.OnDrag(pointer);
            return;
        }
        if (!_isDragged || !IsEnabled) return;
        var move = Allowed(Object.ToLocal(pointer.Point) - Object.ToLocal(pointer.Point - pointer.Delta));
        var beyond = Corner - Nearest(Corner);
        // The further it is drawn beyond its end, the less it follows.
        var give = Vector2.One / (Vector2.One + Vector2.Abs(beyond) / Area.Size * 4);
        Corner += new Vector2(beyond.X * move.X > 0 ? move.X * give.X : move.X, beyond.Y * move.Y > 0 ? move.Y * give.Y : move.Y);
    }

    public void OnDragEnd(Pointer pointer)
    {
        if (_isPassedOn)
        {
            _isPassedOn = false;
            Around!.OnDragEnd(pointer);
            return;
        }
        if (!_isDragged) return;
        _isDragged = false;
        DragEnded?.Invoke();
    }

    public bool OnPointerWheel(Vector2 notches)
    {
        if (!IsEnabled || !IsFree) return false;
        if (!IsVertical) notches = new(notches.X - notches.Y, 0);
        var before = Corner;
        Corner = Nearest(Corner - Allowed(notches) * WheelStep);
        Stop();
        return Corner != before;
    }

    protected override void OnLateFrame()
    {
        var seconds = Math.Min(Clock.RealDelta, Clock.LongestFrame);
        if (seconds > 0)
        {
            if (_isDragged)
            {
                // Evened out, since fingers tremble when they let go.
                _velocity = Vector2.Lerp(_velocity, (Content.Object.Position - _lastPosition) / seconds, Math.Min(1, seconds * 20));
            }
            else if (IsFree) RollOn(seconds);
        }
        if (Content.Object.Position == _lastPosition) return;
        _lastPosition = Content.Object.Position;
        Refresh();
        Scrolled?.Invoke();
    }

    protected override void OnSwitchedOff()
    {
        _isDragged = _isPassedOn = false;
        Stop();
    }

    protected override void Refresh() => Bar?.Show(Area.Height / Math.Max(1, Content.Height), Part.Y);

    void RollOn(float seconds)
    {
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

    /// <summary>The place nearest to one where no end of the content stands inside the view. Small contents stay at the upper left.</summary>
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

/// <summary>Shows how much of a content is seen, and which part.</summary>
public sealed class ScrollBar : Component
{
    const float Shortest = 0.08f;

    public required Area Thumb { get; init; }

    /// <param name="length">The part that is seen.</param>
    /// <param name="place">Where it lies, from 0 at the lower end to 1 at the upper one.</param>
    internal void Show(float length, float place)
    {
        Object.IsOn = length < 1;
        length = Math.Clamp(length, Shortest, 1);
        var from = (1 - length) * Math.Clamp(place, 0, 1);
        Thumb.SetAnchors(new(0, from), new(1, from + length));
    }
}
