namespace Rimvale.Shared;

/// <summary>The volume of a tone over time: it rises, stays at its maximum for a while, and fades out.</summary>
/// <param name="length">The seconds in which it fades to a thousandth.</param>
/// <param name="attack">The seconds in which it rises to the maximum.</param>
/// <param name="hold">The seconds for which it stays at the maximum.</param>
struct Envelope(float length, float attack = 0.001f, float hold = 0)
{
    /// <summary>The exponent with which an exponential decay reaches a thousandth: the natural logarithm of 1000.</summary>
    const float Thousandth = 6.9f;

    /// <summary>The volume is calculated exactly once in this many samples, and interpolated in between.</summary>
    const int Step = 32;

    int _sample;
    float _loudness;
    float _rise;

    public readonly float Seconds => attack + hold + length;

    /// <summary>Returns the volume for the next sample.</summary>
    public float Next()
    {
        if (_sample % Step == 0) _rise = (At((_sample + Step) / (float)SoundBuilder.Rate) - _loudness) / Step;
        _sample++;
        return _loudness += _rise;
    }

    readonly float At(float seconds)
    {
        if (seconds < attack)
        {
            // Rise smoothly, because an abrupt start would click.
            var rise = MathF.Sin(seconds / attack * MathF.PI / 2);
            return rise * rise;
        }
        var dying = seconds - attack - hold;
        return dying <= 0 ? 1 : MathF.Exp(-Thousandth * dying / length);
    }
}
