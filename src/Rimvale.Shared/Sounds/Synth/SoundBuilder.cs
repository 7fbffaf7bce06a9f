namespace Rimvale.Shared;

/// <summary>
/// A sound in the making. Recipes put layer on layer onto it:
/// <code>new Tape(0.4f, dice).Tone(180, 0.2f, to: 90).Noise(900, 0.03f, volume: 0.5f).Room(0.1f)</code>
/// Pitches are in Hz, times in seconds. Layers are as loud as each other at volume 1.
/// </summary>
sealed class SoundBuilder
{
    public const int Rate = 44100;

    readonly Random _random;
    readonly float[] _samples;
    readonly int _length;

    public SoundBuilder(float seconds, Random random) : this(seconds, random, new float[(int)(seconds * Rate)]) { }

    /// <param name="seconds">How long it is.</param>
    /// <param name="random">What varies it.</param>
    /// <param name="used">Where it is written, over what was there. Players who play on and on take one piece again and again.</param>
    public SoundBuilder(float seconds, Random random, float[] used)
    {
        (_samples, _length, _random) = (used, (int)(seconds * Rate), random);
        Samples.Clear();
    }

    public Span<float> Samples => _samples.AsSpan(0, _length);

    /// <summary>An oscillator that can slide to another pitch and have overtones that are a multiple of it.</summary>
    /// <param name="pitch">Where it begins.</param>
    /// <param name="length">How long it sounds.</param>
    /// <param name="volume">How loud it is.</param>
    /// <param name="to">Where the pitch slides to.</param>
    /// <param name="bend">How long the pitch takes for most of the way.</param>
    /// <param name="attack">How long it swells.</param>
    /// <param name="hold">How long it stays loud before it dies away.</param>
    /// <param name="at">When it begins.</param>
    /// <param name="bright">How strong its overtones are; they die away sooner than the tone.</param>
    /// <param name="ratio">Which overtones it has: whole numbers sound like strings and pipes, others like bells.</param>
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

    /// <summary>What was struck: modes that each have a pitch of their own, of which the higher ones die away sooner.</summary>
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

    /// <summary>Noise around a pitch, which can slide.</summary>
    public SoundBuilder Noise(
        float pitch, float length, float volume = 1, float to = 0, float narrowness = 0.8f, float attack = 0.001f, float hold = 0,
        float at = 0)
    {
        if (to == 0) to = pitch;
        var envelope = new Envelope(length, attack, hold);
        var (start, end) = Span(at, envelope.Seconds);
        // The narrower the band, the less gets through.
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

    /// <summary>Puts another sound on this one.</summary>
    public SoundBuilder Add(SoundBuilder other, float at = 0, float volume = 1)
    {
        var start = (int)(at * Rate);
        var count = Math.Min(other.Samples.Length, Samples.Length - start);
        for (var i = 0; i < count; i++) Samples[start + i] += other.Samples[i] * volume;
        return this;
    }

    /// <summary>Takes away what lies above a pitch.</summary>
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

    /// <summary>Takes away what lies below a pitch.</summary>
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

    /// <summary>Adds the echo of the place, as loud as asked.</summary>
    public SoundBuilder Reverb(float volume, float size = 1)
    {
        var reverbFilter = new ReverbFilter(size);
        for (var i = 0; i < Samples.Length; i++) Samples[i] += volume * reverbFilter.Next(Samples[i]);
        return this;
    }

    /// <summary>Makes it thicker and rounds its peaks off.</summary>
    public SoundBuilder Drive(float strength)
    {
        for (var i = 0; i < Samples.Length; i++) Samples[i] = MathF.Tanh(Samples[i] * strength) / strength;
        return this;
    }

    /// <summary>The finished sound, with its loudest moment at this level.</summary>
    public Clip ToClip(float peak)
    {
        var loudest = 1e-6f;
        foreach (var sample in Samples) loudest = Math.Max(loudest, Math.Abs(sample));
        // What still sounds at the end fades out instead of breaking off.
        var fade = Math.Min(Samples.Length, Rate / 50);
        for (var i = 0; i < Samples.Length; i++) Samples[i] *= peak / loudest * Math.Min(1, (Samples.Length - 1 - i) / (float)fade);
        return new Clip(Samples, Rate);
    }

    (int Start, int End) Span(float at, float length) => ((int)(at * Rate), Math.Min(Samples.Length, (int)((at + length) * Rate)));
}
