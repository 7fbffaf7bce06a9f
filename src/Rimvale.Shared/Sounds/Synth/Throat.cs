namespace Rimvale.Shared;

/// <summary>One person's voice: a buzz that the mouth shapes into vowels.</summary>
sealed class Throat
{
    /// <summary>The two tones of the mouth that tell vowels apart.</summary>
    static readonly Dictionary<char, (float First, float Second)> Mouths = new()
    {
        ['a'] = (760, 1250), ['e'] = (500, 1800), ['i'] = (300, 2200), ['o'] = (480, 880), ['u'] = (330, 760),
    };

    Filter _first;
    Filter _second;
    Filter _breath;
    float _phase;

    /// <summary>Sings or calls a vowel that turns into another one.</summary>
    /// <param name="samples">Where to.</param>
    /// <param name="random">For the breath.</param>
    /// <param name="at">The first sample.</param>
    /// <param name="envelope">How loud it is over time.</param>
    /// <param name="volume">How loud it is at most.</param>
    /// <param name="pitch">Where the voice begins, in Hz.</param>
    /// <param name="to">Where it ends.</param>
    /// <param name="from">The first vowel.</param>
    /// <param name="into">The last vowel.</param>
    public void Call(Span<float> samples, Random random, int at, Envelope envelope, float volume, float pitch,
        float to, char from, char into)
    {
        var (a, b) = (Mouths[from], Mouths[into]);
        var count = Math.Min(samples.Length - at, (int)(envelope.Seconds * SoundBuilder.Rate));
        // Children and women have smaller mouths.
        var size = 0.9f + 0.25f * Math.Clamp((pitch - 120) / 200, 0, 1);
        var step = 0f;
        for (var i = 0; i < count; i++)
        {
            if (i % 64 == 0)
            {
                var part = i / (float)count;
                // Nobody holds a pitch quite still.
                var tremble = 1 + 0.012f * MathF.Sin(i * 33f / SoundBuilder.Rate + pitch);
                step = float.Lerp(pitch, to, part) * tremble / SoundBuilder.Rate;
                _first.Tune(size * float.Lerp(a.First, b.First, part), 5, SoundBuilder.Rate);
                _second.Tune(size * float.Lerp(a.Second, b.Second, part), 7, SoundBuilder.Rate);
                _breath.Tune(2600 * size, 2, SoundBuilder.Rate);
            }
            _phase += step;
            if (_phase >= 1) _phase--;
            // Vocal cords snap shut and open slowly.
            var buzz = _phase * _phase - 0.33f;
            var breath = random.NextSingle() - 0.5f;
            samples[at + i] += volume * envelope.Next()
                * (_first.Next(buzz) * 1.6f + _second.Next(buzz + breath * 0.2f) + _breath.Next(breath) * 0.12f);
        }
    }
}
