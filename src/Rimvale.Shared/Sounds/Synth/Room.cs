namespace Rimvale.Shared;

/// <summary>The echo of a place: four lines of delay that feed each other, each time softer and darker.</summary>
/// <param name="size">1 for a small court, more for a hall.</param>
/// <param name="side">Another number gives another echo, for the other ear.</param>
sealed class ReverbFilter(float size, int side = 0)
{
    // Lengths without a common measure, or the echo would have a pitch.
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

        /// <summary>What went in some time ago, darker by the way that it came.</summary>
        public float Read() => _dark += (_line[_place] - _dark) * 0.55f;

        public void Write(float sample)
        {
            _line[_place] = sample;
            if (++_place == _line.Length) _place = 0;
        }
    }
}
