namespace Rimvale.Shared;

/// <summary>The voice of a person or an animal: a buzz that the mouth shapes into vowels.</summary>
sealed class Throat
{
    /// <summary>The two resonances of the mouth that distinguish each vowel, in Hz.</summary>
    static readonly Dictionary<char, (float First, float Second)> Mouths = new()
    {
        ['a'] = (760, 1250), ['e'] = (500, 1800), ['i'] = (300, 2200), ['o'] = (480, 880), ['u'] = (330, 760),
    };

    Filter _first;
    Filter _second;
    Filter _breath;
    float _phase;

    /// <summary>Adds a call to the samples: one vowel that turns into another one.</summary>
    /// <param name="samples">The samples to which the call is added.</param>
    /// <param name="random">The source of the breath's noise.</param>
    /// <param name="at">The index of the call's first sample.</param>
    /// <param name="envelope">The volume over time.</param>
    /// <param name="volume">The maximum volume.</param>
    /// <param name="pitch">The pitch at the start, in Hz.</param>
    /// <param name="to">The pitch at the end, in Hz.</param>
    /// <param name="from">The first vowel.</param>
    /// <param name="into">The last vowel.</param>
    public void Call(Span<float> samples, Random random, int at, Envelope envelope, float volume, float pitch,
        float to, char from, char into)
    {
        var (a, b) = (Mouths[from], Mouths[into]);
        var count = Math.Min(samples.Length - at, (int)(envelope.Seconds * SoundBuilder.Rate));
        // Higher voices come from smaller mouths, whose resonances are higher.
        var size = 0.9f + 0.25f * Math.Clamp((pitch - 120) / 200, 0, 1);
        var step = 0f;
        for (var i = 0; i < count; i++)
        {
            if (i % 64 == 0)
            {
                var part = i / (float)count;
                // The pitch of a real voice trembles a little.
                var tremble = 1 + 0.012f * MathF.Sin(i * 33f / SoundBuilder.Rate + pitch);
                step = float.Lerp(pitch, to, part) * tremble / SoundBuilder.Rate;
                _first.Tune(size * float.Lerp(a.First, b.First, part), 5, SoundBuilder.Rate);
                _second.Tune(size * float.Lerp(a.Second, b.Second, part), 7, SoundBuilder.Rate);
                _breath.Tune(2600 * size, 2, SoundBuilder.Rate);
            }
            _phase += step;
            if (_phase >= 1) _phase--;
            // Vocal cords open slowly and close abruptly.
            var buzz = _phase * _phase - 0.33f;
            var breath = random.NextSingle() - 0.5f;
            samples[at + i] += volume * envelope.Next()
                * (_first.Next(buzz) * 1.6f + _second.Next(buzz + breath * 0.2f) + _breath.Next(breath) * 0.12f);
        }
    }
}
