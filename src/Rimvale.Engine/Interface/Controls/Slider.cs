namespace Rimvale.Engine;

/// <summary>A control for a number. The player sets it by dragging along a line, which has the smallest value on the left.</summary>
public sealed class Slider : Control, IPointerDown, IDrag, IFocusable
{
    const float StepsByKey = 10;

    float _value;

    /// <summary>Raised when the player or the game has changed the value, except by <see cref="SetQuietly"/>.</summary>
    public event Action<float>? Changed;

    public float Min { get; init; }

    public float Max { get; init; } = 1;

    /// <summary>The distance between two neighbouring values, or 0 to allow all values.</summary>
    public float Step { get; init; }

    /// <summary>The part of the line that is filled up to the value.</summary>
    public Area? Fill { get; init; }

    public Area? Knob { get; init; }

    public float Value
    {
        get => _value;
        set => Set(value, tells: true);
    }

    /// <summary>The value's position in the range, from 0 to 1.</summary>
    public float Part => Max > Min ? (_value - Min) / (Max - Min) : 0;

    public bool CanFocus => IsEnabled && IsActiveInHierarchy;

    /// <summary>Changes the value without raising <see cref="Changed"/>.</summary>
    public void SetQuietly(float value) => Set(value, tells: false);

    public void OnPointerDown(Pointer pointer) => Follow(pointer);

    public void OnDrag(Pointer pointer) => Follow(pointer);

    public bool TryHandle(Stroke stroke)
    {
        if (stroke.Key is not (Key.Left or Key.Right)) return false;
        var step = Math.Max(Step, (Max - Min) / StepsByKey);
        Value += stroke.Key == Key.Right ? step : -step;
        return true;
    }

    protected override void OnCreated() => Set(_value, tells: false);

    protected override void Refresh()
    {
        base.Refresh();
        if (Fill is not null)
        {
            Fill.SetAnchors(Vector2.Zero, new(Part, 1));
            // An empty fill would still show its round ends.
            Fill.Object.IsOn = Part > 0;
        }
        Knob?.SetAnchors(new(Part, 0.5f), new(Part, 0.5f));
    }

    void Follow(Pointer pointer)
    {
        if (!IsEnabled) return;
        var part = (Object.ToLocal(pointer.Point).X - Area.Min.X) / Area.Width;
        Value = float.Lerp(Min, Max, part);
    }

    void Set(float value, bool tells)
    {
        if (Step > 0) value = Min + MathF.Round((value - Min) / Step) * Step;
        value = Math.Clamp(value, Min, Max);
        if (value == _value) return;
        _value = value;
        if (IsActiveInHierarchy) Refresh();
        if (tells) Changed?.Invoke(value);
    }
}

/// <summary>A bar that shows how much of something is done.</summary>
public sealed class ProgressBar : Component, IUIParent
{
    public required Area Fill { get; init; }

    /// <summary>The part that is done, from 0 to 1.</summary>
    public float Value
    {
        get;
        set
        {
            field = Math.Clamp(value, 0, 1);
            Show();
        }
    }

    /// <summary>Animates the bar to a value.</summary>
    public Tween TweenValue(float to, float seconds) =>
        Object.TweenNumber(Value, to, seconds, value => Value = value).Ease(Easing.OutQuad);

    protected override void OnCreated() => Show();

    void Show()
    {
        Fill.SetAnchors(Vector2.Zero, new(Value, 1));
        Fill.Object.IsOn = Value > 0;
    }
}
