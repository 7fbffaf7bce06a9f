namespace Rimvale.Shared;

/// <summary>How loud a layer is over time: it swells, stays for a while, and dies away.</summary>
/// <param name="length">Seconds until it has died away to a thousandth.</param>
/// <param name="attack">Seconds until it is loudest.</param>
/// <param name="hold">Seconds for which it stays so.</param>
struct Envelope(float length, float attack = 0.001f, float hold = 0)
{
    /// <summary>How many times the loudness falls by e until it is a thousandth.</summary>
    const float Thousandth = 6.9f;

    /// <summary>From one exact value to the next there is a straight line.</summary>
    const int Step = 32;

    int _sample;
    float _loudness;
    float _rise;

    public readonly float Seconds => attack + hold + length;

    /// <summary>The loudness of the next sample.</summary>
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
            // A round begin, for an edge would click.
            var rise = MathF.Sin(seconds / attack * MathF.PI / 2);
            return rise * rise;
        }
        var dying = seconds - attack - hold;
        return dying <= 0 ? 1 : MathF.Exp(-Thousandth * dying / length);
    }
}
