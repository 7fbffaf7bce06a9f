namespace Rimvale.Shared;

/// <summary>Makes an area as large as the text on it. A text that would become wider than allowed breaks into lines.</summary>
public sealed class FitText : Component
{
    Vector2? _fitted;

    public required Label Label { get; init; }

    /// <summary>The room around the text, both sides together.</summary>
    public Vector2 Padding { get; init; }

    /// <summary>The greatest width of the text.</summary>
    public float MostWidth { get; init; } = float.PositiveInfinity;

    protected override void OnSwitchedOn() => Fit();

    protected override void OnLateFrame() => Fit();

    void Fit()
    {
        if (Label.Measure() == _fitted) return;
        var room = Label.Object.Get<Area>();
        room.SetSize(Vector2.Zero);
        Label.Wraps = Label.Measure().X > MostWidth;
        if (Label.Wraps) room.SetSize(new(MostWidth, 0));
        _fitted = Label.Measure();
        Object.Get<Area>().SetSize(_fitted.Value + Padding);
    }
}
