namespace Rimvale.Shared;

/// <summary>An audio filter that separates the frequencies around a pitch from those below and above it.</summary>
struct Filter
{
    float _pitch;
    float _first;
    float _second;
    float _g;
    float _k;
    float _scale;

    /// <summary>The last sample, with only the frequencies below the pitch.</summary>
    public float Low { get; private set; }

    /// <summary>The last sample, with only the frequencies above the pitch.</summary>
    public float High { get; private set; }

    /// <summary>Sets the pitch in Hz and the narrowness of the band around it: 0.7 is wide and smooth, and from 10 on it rings.</summary>
    public void Tune(float pitch, float narrowness, int rate)
    {
        if (pitch == _pitch) return;
        _pitch = pitch;
        _g = MathF.Tan(MathF.PI * Math.Clamp(pitch / rate, 0.0005f, 0.45f));
        _k = 1 / narrowness;
        _scale = 1 / (1 + _g * (_g + _k));
    }

    /// <summary>Filters the next sample, and returns it with only the frequencies around the pitch.</summary>
    public float Next(float sample)
    {
        var high = (sample - (_g + _k) * _first - _second) * _scale;
        var middle = _g * high + _first;
        _first = _g * high + middle;
        var low = _g * middle + _second;
        _second = _g * middle + low;
        (Low, High) = (low, high);
        return middle * _k;
    }
}
