namespace Rimvale.Match;

/// <summary>The glow of a ball that waits to be thrown. A special one pulses.</summary>
public sealed class BallGlow : Component
{
    static readonly Color Special = new(88, 255, 32);

    float _timeDirection;
    float _time;

    /// <summary>Half a pulse, in game seconds.</summary>
    public float glowDuration { get; init; } = 1;

    public required Tint tint { get; init; }

    public void SwitchToRegularGlow()
    {
        tint.Color = Color.White;
        Object.Scale = Vector2.One;
        _timeDirection = 0;
    }

    public void SwitchToSpecialGlow()
    {
        tint.Color = Special;
        (_time, _timeDirection) = (0, 1);
    }

    public void Deactivate() => Object.IsOn = false;

    protected override void OnFrame()
    {
        if (_timeDirection == 0) return;
        _time += Clock.Delta * _timeDirection;
        if (_time > glowDuration) (_timeDirection, _time) = (-1, 2 * glowDuration - _time);
        else if (_time <= 0) (_timeDirection, _time) = (1, -_time);
        Object.Scale = new(_time / glowDuration * 0.16f + 1.06f);
    }
}
