namespace Rimvale.Shared;

/// <summary>The knob of a switch, which slides over to the side where it belongs.</summary>
sealed class SwitchKnob : Component
{
    const float SlideSeconds = 0.15f;
    const float Way = 28;

    float? _place;

    public required Toggle Toggle { get; init; }

    /// <summary>What is seen below the knob while the switch is on.</summary>
    public required Sprite Lit { get; init; }

    public required Area Knob { get; init; }

    protected override void OnSwitchedOn() => Put(Toggle.IsChecked ? 1 : 0);

    protected override void OnFrame()
    {
        var goal = Toggle.IsChecked ? 1 : 0;
        if (_place is not { } place || place == goal) return;
        var step = Clock.RealDelta / SlideSeconds;
        Put(place + Math.Clamp(goal - place, -step, step));
    }

    void Put(float place)
    {
        _place = place;
        Lit.Alpha = place;
        // It starts and ends softly.
        var eased = place * place * (3 - 2 * place);
        Knob.At(Way * (2 * eased - 1), 0);
    }
}
