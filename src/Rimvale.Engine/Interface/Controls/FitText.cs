using System.Numerics;

namespace Rimvale.Engine;

/// <summary>Makes an area as large as the text on it. A text that would become wider than allowed breaks into lines.</summary>
public sealed class FitText : Component
{
    string? _fitted;

    public required Label Label { get; init; }

    /// <summary>The room around the text, both sides together.</summary>
    public Vector2 Padding { get; init; }

    /// <summary>The greatest width of the text.</summary>
    public float MostWidth { get; init; } = float.PositiveInfinity;

    protected override void OnSwitchedOn() => Fit();

    protected override void OnLateFrame() => Fit();

    void Fit()
    {
        if (ReferenceEquals(Label.Text, _fitted)) return;
        _fitted = Label.Text;
        var room = Label.Object.Get<Area>();
        room.SetSize(Vector2.Zero);
        Label.Wraps = Label.Measure().X > MostWidth;
        if (Label.Wraps) room.SetSize(new(MostWidth, 0));
        Object.Get<Area>().SetSize(Label.Measure() + Padding);
    }
}
