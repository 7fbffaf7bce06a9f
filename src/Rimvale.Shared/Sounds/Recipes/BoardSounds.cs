namespace Rimvale.Shared;

/// <summary>The sounds of the scoreboard and the referee.</summary>
static class BoardSounds
{
    /// <summary>
    /// Returns the sound of the countdown to a match: a note each for "three", "two" and "one", and a higher one with a whistle for "go".
    /// </summary>
    public static Clip Countdown(Random random)
    {
        const float Beat = Sounds.SecondsPerCountdownBeat;
        var countdown = new SoundBuilder(Sounds.CountdownBeats * Beat + 1.2f, random);
        for (var i = 0; i < Sounds.CountdownBeats; i++) countdown.Add(Mallet(random, Notes.Pitch("g4"), 0.5f), at: i * Beat);
        return countdown
            .Add(Mallet(random, Notes.Pitch("g5"), 0.9f), at: Sounds.CountdownBeats * Beat)
            .Add(Mallet(random, Notes.Pitch("d5"), 0.9f), at: Sounds.CountdownBeats * Beat, volume: 0.6f)
            .Add(Whistle(random, 0.32f), at: Sounds.CountdownBeats * Beat, volume: 0.35f)
            .Reverb(0.16f)
            .ToClip(0.6f);
    }

    public static Clip Tick(Random random) => new SoundBuilder(0.16f, random)
        .Tone(random.Near(1180, 0.01f), 0.07f, to: 1050, bright: 0.4f, ratio: 2.7f)
        .Tone(590, 0.05f, volume: 0.5f)
        .Reverb(0.1f)
        .ToClip(0.4f);

    /// <summary>
    /// Returns the sound of the horn for the end of the time: two pitches a third apart, each from two reeds that are slightly out of tune,
    /// and a low one.
    /// </summary>
    public static Clip TimeUp(Random random)
    {
        var horn = new SoundBuilder(1.5f, random);
        ReadOnlySpan<float> reeds = [196, 197.1f, 246.9f, 248, 98];
        foreach (var pitch in reeds) horn.Tone(pitch, 0.22f, volume: 0.3f, attack: 0.03f, hold: 0.8f, bright: 2.2f);
        return horn.LowPass(2600).Reverb(0.25f, size: 1.6f).ToClip(0.55f);
    }

    public static Clip PointGain(Random random) => new SoundBuilder(0.7f, random)
        .Add(Mallet(random, Notes.Pitch("e5"), 0.3f), volume: 0.8f)
        .Add(Mallet(random, Notes.Pitch("b5"), 0.5f), at: 0.07f)
        .Reverb(0.12f)
        .ToClip(0.5f);

    public static Clip PointLose(Random random) => new SoundBuilder(0.7f, random)
        .Add(Mallet(random, Notes.Pitch("e4"), 0.3f))
        .Add(Mallet(random, Notes.Pitch("c4"), 0.5f), at: 0.1f)
        .Reverb(0.12f)
        .ToClip(0.5f);

    /// <summary>Returns the sound of a basket. It has more notes for more points.</summary>
    /// <param name="more">The number of points beyond the first.</param>
    public static Clip Score(Random random, int more)
    {
        ReadOnlySpan<string> notes = ["c5", "g5", "c6", "e6"];
        var score = new SoundBuilder(1, random);
        for (var i = 0; i <= more + 1; i++) score.Add(Mallet(random, Notes.Pitch(notes[i]), 0.5f), at: i * 0.065f, volume: 0.7f + 0.1f * i);
        return score.Reverb(0.14f).ToClip(0.5f);
    }

    /// <summary>Returns quickly rising, glittering notes for a ball that touched nothing but the net.</summary>
    public static Clip Clean(Random random)
    {
        ReadOnlySpan<string> notes = ["g5", "b5", "d6", "g6", "b6"];
        var clean = new SoundBuilder(1.5f, random);
        for (var i = 0; i < notes.Length; i++)
            clean.Tone(Notes.Pitch(notes[i]), 0.9f, volume: 0.5f, at: i * 0.05f, bright: 0.7f, ratio: 3.01f);
        for (var i = 0; i < 10; i++) clean.Tone(random.Between(3200, 5600), 0.14f, volume: 0.07f, at: random.Between(0.12f, 0.7f));
        return clean.Reverb(0.22f, size: 1.4f).ToClip(0.36f);
    }

    static SoundBuilder Whistle(Random random, float seconds)
    {
        var whistle = new SoundBuilder(seconds + 0.15f, random);
        // The pea in the whistle makes it trill.
        for (var at = 0f; at < seconds; at += 0.028f)
            whistle.Tone(2350, 0.03f, to: 2480, attack: 0.008f, at: at).Tone(2790, 0.03f, volume: 0.4f, attack: 0.008f, at: at);
        return whistle.Noise(2500, 0.12f, volume: 0.08f, attack: 0.03f, hold: seconds - 0.12f, narrowness: 3);
    }

    /// <summary>Returns the sound of a wooden bar that is struck with a soft mallet.</summary>
    public static SoundBuilder Mallet(Random random, float pitch, float length) => new SoundBuilder(length + 0.1f, random)
        .Tone(pitch, length, attack: 0.002f)
        .Tone(pitch * 3.93f, length * 0.25f, volume: 0.22f)
        .Tone(pitch * 9.2f, length * 0.08f, volume: 0.07f)
        .Noise(900, 0.012f, volume: 0.12f);
}
