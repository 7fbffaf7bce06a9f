namespace Rimvale.Shared;

/// <summary>
/// The reverberation of a room: four delay lines that feed each other. With each pass, the sound gets quieter and loses high frequencies.
/// </summary>
/// <param name="size">The size of the room: 1 for a small court, more for a hall.</param>
/// <param name="side">0 for the left ear or 1 for the right one, which hear different reverberations.</param>
sealed class ReverbFilter(float size, int side = 0)
{
    // The lengths must not be simple multiples of each other, or the reverberation would have a pitch.
    Delay _a = new((int)((1447 + side * 61) * size));
    Delay _b = new((int)((1823 + side * 61) * size));
    Delay _c = new((int)((2251 + side * 61) * size));
    Delay _d = new((int)((2647 + side * 61) * size));

    public float Next(float sample)
    {
        const float Feedback = 0.72f;
        var (a, b, c, d) = (_a.Read(), _b.Read(), _c.Read(), _d.Read());
        var half = (a + b + c + d) / 2;
        _a.Write(sample + (a - half) * Feedback);
        _b.Write(sample + (b - half) * Feedback);
        _c.Write(sample + (c - half) * Feedback);
        _d.Write(sample + (d - half) * Feedback);
        return (a - b + c - d) / 2;
    }

    struct Delay(int length)
    {
        readonly float[] _line = new float[length];
        int _place;
        float _dark;

        /// <summary>Returns the oldest sample in the delay line, with less of its high frequencies.</summary>
        public float Read() => _dark += (_line[_place] - _dark) * 0.55f;

        public void Write(float sample)
        {
            _line[_place] = sample;
            if (++_place == _line.Length) _place = 0;
        }
    }
}
