namespace Rimvale.Shared;

/// <summary>The knob of a switch, which slides to the left when the switch is turned off, and to the right when it is turned on.</summary>
sealed class SwitchKnob : Component
{
    const float SlideSeconds = 0.15f;
    const float Way = 28;

    float? _place;

    public required Toggle Toggle { get; init; }

    /// <summary>The background of the switch while it is on.</summary>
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
        // Start and end the movement softly.
        var eased = place * place * (3 - 2 * place);
        Knob.At(Way * (2 * eased - 1), 0);
    }
}
