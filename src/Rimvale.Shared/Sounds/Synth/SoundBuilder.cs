namespace Rimvale.Shared;

/// <summary>
/// A sound that is built layer by layer:
/// <code>new SoundBuilder(0.4f, random).Tone(180, 0.2f, to: 90).Noise(900, 0.03f, volume: 0.5f).Reverb(0.1f)</code>
/// Pitches are in Hz, times in seconds. At volume 1, all layers are equally loud.
/// </summary>
sealed class SoundBuilder
{
    public const int Rate = 44100;

    readonly Random _random;
    readonly float[] _samples;
    readonly int _length;

    public SoundBuilder(float seconds, Random random) : this(seconds, random, new float[(int)(seconds * Rate)]) { }

    /// <param name="seconds">The length of the sound.</param>
    /// <param name="random">The source of the noise, and of variations.</param>
    /// <param name="used">
    /// The array for the samples. Its old contents are overwritten, so that instruments can use the same array for all their notes.
    /// </param>
    public SoundBuilder(float seconds, Random random, float[] used)
    {
        (_samples, _length, _random) = (used, (int)(seconds * Rate), random);
        Samples.Clear();
    }

    public Span<float> Samples => _samples.AsSpan(0, _length);

    /// <summary>Adds a tone. It can slide to another pitch and have overtones.</summary>
    /// <param name="pitch">The pitch at the start.</param>
    /// <param name="length">The time in which the tone fades out, after attack and hold.</param>
    /// <param name="to">The pitch to which it slides. 0 if it stays the same.</param>
    /// <param name="bend">The time in which it covers most of that slide.</param>
    /// <param name="attack">The time in which it rises to its full volume.</param>
    /// <param name="hold">The time for which it stays at its full volume.</param>
    /// <param name="at">The time at which it starts.</param>
    /// <param name="bright">The strength of the overtones. They fade sooner than the tone itself.</param>
    /// <param name="ratio">The kind of overtones: whole numbers sound like strings and pipes, others like bells.</param>
    public SoundBuilder Tone(
        float pitch, float length, float volume = 1, float to = 0, float bend = 0.05f, float attack = 0.001f, float hold = 0, float at = 0,
        float bright = 0, float ratio = 1)
    {
        if (to == 0) to = pitch;
        var envelope = new Envelope(length, attack, hold);
        var (start, end) = Span(at, envelope.Seconds);
        var slide = pitch - to;
        var slideStep = MathF.Exp(-3 / (bend * Rate));
        var samples = Samples;
        float phase = 0;
        for (var i = start; i < end; i++)
        {
            var loudness = envelope.Next();
            samples[i] += volume * loudness * MathF.Sin(phase + (bright == 0 ? 0 : bright * loudness * MathF.Sin(phase * ratio)));
            phase += MathF.Tau * (to + slide) / Rate;
            slide *= slideStep;
        }
        return this;
    }

    /// <summary>
    /// Adds the sound of a struck object, which rings at several pitches at once. The higher ones fade sooner. The modes are these pitches,
    /// as multiples of the main one.
    /// </summary>
    public SoundBuilder Ring(float pitch, float length, ReadOnlySpan<float> modes, float volume = 1, float damping = 1, float at = 0)
    {
        for (var i = 0; i < modes.Length; i++)
        {
            var fade = MathF.Pow(modes[i] / modes[0], -damping);
            if (pitch * modes[i] < Rate * 0.4f)
                Tone(pitch * modes[i], length * fade, volume * MathF.Sqrt(fade) / modes.Length * 2, at: at, attack: 0.0005f);
        }
        return this;
    }

    /// <summary>Adds noise around a pitch, which can slide.</summary>
    public SoundBuilder Noise(
        float pitch, float length, float volume = 1, float to = 0, float narrowness = 0.8f, float attack = 0.001f, float hold = 0,
        float at = 0)
    {
        if (to == 0) to = pitch;
        var envelope = new Envelope(length, attack, hold);
        var (start, end) = Span(at, envelope.Seconds);
        // A narrower band lets less noise through, so make up for it.
        volume *= 1.6f * MathF.Sqrt(narrowness * 4000 / MathF.Max(pitch, to));
        var filter = new Filter();
        var samples = Samples;
        for (var i = start; i < end; i++)
        {
            if ((i - start) % 32 == 0)
                filter.Tune(pitch * MathF.Pow(to / pitch, (i - start) / (envelope.Seconds * Rate)), narrowness, Rate);
            samples[i] += volume * envelope.Next() * filter.Next(_random.NextSingle() * 2 - 1);
        }
        return this;
    }

    /// <summary>Mixes another sound into this one.</summary>
    public SoundBuilder Add(SoundBuilder other, float at = 0, float volume = 1)
    {
        var start = (int)(at * Rate);
        var count = Math.Min(other.Samples.Length, Samples.Length - start);
        for (var i = 0; i < count; i++) Samples[start + i] += other.Samples[i] * volume;
        return this;
    }

    /// <summary>Removes the frequencies above a pitch.</summary>
    public SoundBuilder LowPass(float pitch)
    {
        var filter = new Filter();
        filter.Tune(pitch, 0.7f, Rate);
        foreach (ref var sample in Samples)
        {
            filter.Next(sample);
            sample = filter.Low;
        }
        return this;
    }

    /// <summary>Removes the frequencies below a pitch.</summary>
    public SoundBuilder HighPass(float pitch)
    {
        var filter = new Filter();
        filter.Tune(pitch, 0.7f, Rate);
        foreach (ref var sample in Samples)
        {
            filter.Next(sample);
            sample = filter.High;
        }
        return this;
    }

    /// <summary>Adds the reverberation of a room. Its size is 1 for a small court, and more for a hall.</summary>
    public SoundBuilder Reverb(float volume, float size = 1)
    {
        var reverbFilter = new ReverbFilter(size);
        for (var i = 0; i < Samples.Length; i++) Samples[i] += volume * reverbFilter.Next(Samples[i]);
        return this;
    }

    /// <summary>Distorts the sound a little: it gets fuller, and its peaks get rounder.</summary>
    public SoundBuilder Drive(float strength)
    {
        for (var i = 0; i < Samples.Length; i++) Samples[i] = MathF.Tanh(Samples[i] * strength) / strength;
        return this;
    }

    /// <summary>Returns the finished sound. Its volume is changed so that the loudest sample has the given level, of at most 1.</summary>
    public Clip ToClip(float peak)
    {
        var loudest = 1e-6f;
        foreach (var sample in Samples) loudest = Math.Max(loudest, Math.Abs(sample));
        // Fade out what can still be heard at the end, instead of breaking it off.
        var fade = Math.Min(Samples.Length, Rate / 50);
        for (var i = 0; i < Samples.Length; i++) Samples[i] *= peak / loudest * Math.Min(1, (Samples.Length - 1 - i) / (float)fade);
        return new Clip(Samples, Rate);
    }

    (int Start, int End) Span(float at, float length) => ((int)(at * Rate), Math.Min(Samples.Length, (int)((at + length) * Rate)));
}
