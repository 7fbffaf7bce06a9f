using System.Numerics;

namespace Rimvale.Engine;

/// <summary>Makes an area as large as the text on it.</summary>
public sealed class FitText : Component
{
    string? _fitted;

    public required Label Label { get; init; }

    /// <summary>The room around the text, both sides together.</summary>
    public Vector2 Padding { get; init; }

    protected override void OnSwitchedOn() => Fit();

    protected override void OnLateFrame() => Fit();

    void Fit()
    {
        if (ReferenceEquals(Label.Text, _fitted)) return;
        _fitted = Label.Text;
        Object.Get<Area>().SetSize(Label.Measure() + Padding);
    }
}

/// <summary>Destroys its object when the player touches anything.</summary>
sealed class Passing : Component
{
    protected override void OnFrame()
    {
        foreach (var finger in Host.Input.Fingers)
            if (finger.Phase == FingerPhase.Start)
                Object.Destroy();
    }
}
