namespace Rimvale.Shared;

/// <summary>A component that keeps an area as large as the text on it. A text that would be wider than MaxWidth is wrapped.</summary>
public sealed class FitText : Component
{
    Vector2? _fitted;

    public required Label Label { get; init; }

    /// <summary>The space around the text: X is the sum of left and right, Y of top and bottom.</summary>
    public Vector2 Padding { get; init; }

    /// <summary>The maximum width of the text, without the padding.</summary>
    public float MaxWidth { get; init; } = float.PositiveInfinity;

    protected override void OnSwitchedOn() => Fit();

    protected override void OnLateFrame() => Fit();

    void Fit()
    {
        if (Label.Measure() == _fitted) return;
        var room = Label.Object.Get<Area>();
        room.SetSize(Vector2.Zero);
        Label.Wraps = Label.Measure().X > MaxWidth;
        if (Label.Wraps) room.SetSize(new(MaxWidth, 0));
        _fitted = Label.Measure();
        Object.Get<Area>().SetSize(_fitted.Value + Padding);
    }
}
