namespace Rimvale.Shared;

/// <summary>The band. Everybody has a place on the stage.</summary>
sealed class Players(Reel reel, Random dice)
{
    /// <summary>An electric piano: soft tines with a bell in the attack.</summary>
    public void Keys(float at, float[] chord, float length, float volume)
    {
        var keys = new Tape(length + 0.9f, dice);
        for (var i = 0; i < chord.Length; i++)
            // A hand doesn't press all keys at once.
            keys.Tone(chord[i], 0.8f, dice.Near(0.25f, 0.15f), attack: 0.006f, hold: length * 0.6f, at: i * 0.008f, bright: 0.5f)
                .Tone(chord[i] * 7, 0.12f, volume: 0.012f, at: i * 0.008f);
        reel.Add(keys.Below(2400), at, 0.34f * volume, pan: -0.35f);
    }

    public void Vibes(float at, float pitch, float length)
    {
        var bar = new Tape(length + 1.4f, dice).Tone(pitch, 1.3f, attack: 0.003f, hold: length * 0.3f).Tone(pitch * 4, 0.3f, volume: 0.14f);
        // The turning lids under the bars.
        for (var i = 0; i < bar.Samples.Length; i++) bar.Samples[i] *= 0.87f + 0.13f * MathF.Cos(i * 5.2f * MathF.Tau / Tape.Rate);
        reel.Add(bar, at, dice.Near(0.3f, 0.1f), pan: 0.25f);
    }

    /// <summary>A nylon string: a burst of noise that runs round and round, each time a little softer.</summary>
    public void Guitar(float at, float pitch, float volume)
    {
        var guitar = new Tape(2.2f, dice);
        var length = Tape.Rate / pitch - 0.5f;
        var line = new float[(int)length];
        var part = length - line.Length;
        var soft = 0f;
        for (var i = 0; i < line.Length; i++) line[i] = soft += (dice.NextSingle() * 2 - 1 - soft) * 0.35f;
        var (before, meanBefore) = (0f, 0f);
        for (int i = 0, place = 0; i < guitar.Samples.Length; i++)
        {
            var sample = line[place];
            // Half of the mean is what makes a string sound like one; the rest tunes it between two samples.
            var mean = (sample + before) * 0.497f;
            line[place] = (1 - part) * mean + part * meanBefore;
            (before, meanBefore) = (sample, mean);
            // A finger comes back to the string in the end.
            guitar.Samples[i] = sample * Math.Min(1, (guitar.Samples.Length - i) / (0.7f * Tape.Rate));
            place = (place + 1) % line.Length;
        }
        reel.Add(guitar.Below(3200).Above(90), at, volume * 0.9f, pan: 0.1f);
    }

    public void Bass(float at, float pitch, float length) =>
        reel.Add(
            new Tape(length + 0.3f, dice)
                .Tone(pitch, length * 0.9f, attack: 0.012f, hold: length * 0.25f, bright: 0.7f)
                .Tone(pitch * 2, length * 0.4f, volume: 0.2f)
                .Noise(420, 0.02f, volume: 0.08f),
            at, dice.Near(0.52f, 0.08f));

    public void Brush(float at, float volume, bool sweep)
    {
        var brush = new Tape(0.4f, dice).Noise(dice.Near(5200), 0.05f, attack: 0.003f, narrowness: 0.6f);
        if (sweep) brush.Noise(3600, 0.2f, volume: 0.5f, to: 5200, attack: 0.05f, narrowness: 0.6f);
        reel.Add(brush, at, dice.Near(0.06f, 0.2f) * volume, pan: 0.4f);
    }

    /// <summary>A soft low drum.</summary>
    public void Heart(float at) => reel.Add(new Tape(0.3f, dice).Tone(82, 0.2f, to: 48, attack: 0.004f), at, 0.3f);
}
