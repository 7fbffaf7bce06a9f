namespace Rimvale.Shared;

/// <summary>The instruments of the band, each with its stereo position.</summary>
sealed class Instruments(StreamingMixer mixer, Random random)
{
    /// <summary>The maximum length of a note in seconds, including the time in which it fades out.</summary>
    public const float LongestNote = 5;

    readonly float[] _used = new float[(int)(LongestNote * SoundBuilder.Rate)];

    /// <summary>Plays a chord on an electric piano: soft tones, each with a short, bell-like sound at its start.</summary>
    public void Keys(double at, float[] chord, float length, float volume)
    {
        var keys = Blank(length + 0.9f);
        for (var i = 0; i < chord.Length; i++)
            // A real hand doesn't press all keys at exactly the same time.
            keys.Tone(chord[i], 0.8f, random.Near(0.25f, 0.15f), attack: 0.006f, hold: length * 0.6f, at: i * 0.008f, bright: 0.5f)
                .Tone(chord[i] * 7, 0.12f, volume: 0.012f, at: i * 0.008f);
        mixer.Add(keys.LowPass(2400), at, 0.34f * volume, pan: -0.35f);
    }

    public void Vibes(double at, float pitch, float length)
    {
        var bar = Blank(length + 1.4f).Tone(pitch, 1.3f, attack: 0.003f, hold: length * 0.3f).Tone(pitch * 4, 0.3f, volume: 0.14f);
        // Let the volume waver, as the turning discs under the bars of a vibraphone do.
        var samples = bar.Samples;
        for (var i = 0; i < samples.Length; i++) samples[i] *= 0.87f + 0.13f * MathF.Cos(i * 5.2f * MathF.Tau / SoundBuilder.Rate);
        mixer.Add(bar, at, random.Near(0.3f, 0.1f), pan: 0.25f);
    }

    /// <summary>Plays a nylon string: a short burst of noise that repeats, each time a little softer.</summary>
    public void Guitar(double at, float pitch, float volume)
    {
        var guitar = Blank(2.2f);
        var length = SoundBuilder.Rate / pitch - 0.5f;
        var line = (stackalloc float[(int)length]);
        var part = length - line.Length;
        var soft = 0f;
        for (var i = 0; i < line.Length; i++) line[i] = soft += (random.NextSingle() * 2 - 1 - soft) * 0.35f;
        var (before, meanBefore) = (0f, 0f);
        var samples = guitar.Samples;
        for (int i = 0, place = 0; i < samples.Length; i++)
        {
            var sample = line[place];
            // Averaging neighbouring samples damps the noise like a string. Mixing two averages tunes the string more finely than whole
            // samples can.
            var mean = (sample + before) * 0.497f;
            line[place] = (1 - part) * mean + part * meanBefore;
            (before, meanBefore) = (sample, mean);
            // Fade out at the end, as if a finger touched the string.
            samples[i] = sample * Math.Min(1, (samples.Length - i) / (0.7f * SoundBuilder.Rate));
            place = (place + 1) % line.Length;
        }
        mixer.Add(guitar.LowPass(3200).HighPass(90), at, volume * 0.9f, pan: 0.1f);
    }

    public void Bass(double at, float pitch, float length) =>
        mixer.Add(
            Blank(length + 0.3f)
                .Tone(pitch, length * 0.9f, attack: 0.012f, hold: length * 0.25f, bright: 0.7f)
                .Tone(pitch * 2, length * 0.4f, volume: 0.2f)
                .Noise(420, 0.02f, volume: 0.08f),
            at, random.Near(0.52f, 0.08f));

    public void Brush(double at, float volume, bool sweep)
    {
        var brush = Blank(0.4f).Noise(random.Near(5200), 0.05f, attack: 0.003f, narrowness: 0.6f);
        if (sweep) brush.Noise(3600, 0.2f, volume: 0.5f, to: 5200, attack: 0.05f, narrowness: 0.6f);
        mixer.Add(brush, at, random.Near(0.09f, 0.2f) * volume, pan: 0.4f);
    }

    /// <summary>Plays a soft, low drum.</summary>
    public void Drum(double at) => mixer.Add(Blank(0.3f).Tone(82, 0.2f, to: 48, attack: 0.004f), at, 0.3f);

    /// <summary>Plays a snap of two fingers.</summary>
    public void Snap(double at) => mixer.Add(
        Blank(0.2f).Noise(random.Near(1900), 0.05f, narrowness: 2).Noise(1100, 0.03f, volume: 0.5f, narrowness: 2), at,
        random.Near(0.14f, 0.1f), pan: -0.15f);

    SoundBuilder Blank(float seconds) => new(seconds, random, _used);
}
