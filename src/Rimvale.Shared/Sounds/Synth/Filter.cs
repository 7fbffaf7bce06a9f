namespace Rimvale.Shared;

/// <summary>A filter that lets through what lies around a pitch, or below or above it.</summary>
struct Filter
{
    float _pitch;
    float _first;
    float _second;
    float _g;
    float _k;
    float _scale;

    /// <summary>What lies below the pitch in the last sample.</summary>
    public float Low { get; private set; }

    /// <summary>What lies above the pitch in the last sample.</summary>
    public float High { get; private set; }

    /// <summary>Sets the pitch in Hz, and how narrow the band is: 0.7 for wide and smooth, 10 and more for one that rings.</summary>
    public void Tune(float pitch, float narrowness, int rate)
    {
        if (pitch == _pitch) return;
        _pitch = pitch;
        _g = MathF.Tan(MathF.PI * Math.Clamp(pitch / rate, 0.0005f, 0.45f));
        _k = 1 / narrowness;
        _scale = 1 / (1 + _g * (_g + _k));
    }

    /// <summary>Takes the next sample and answers what lies around the pitch.</summary>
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
