namespace Rimvale.Shared;

/// <summary>The sounds of a reward box that lands, rattles and springs open, and of the rewards in it.</summary>
static class BoxSounds
{
    /// <summary>
    /// The notes for the rewards of a box, one after the other. Each is higher than the one before, and in harmony with it.
    /// </summary>
    static readonly string[] Scale = ["c5", "d5", "e5", "g5", "a5", "c6", "d6", "e6", "g6", "a6", "c7"];

    public static int Steps => Scale.Length;

    /// <summary>Returns the sound of a heavy box that lands on the floor, so that its contents jump.</summary>
    public static Clip Land(Random random) => new SoundBuilder(1, random)
        .Tone(118, 0.3f, to: 46, bend: 0.09f, attack: 0.002f)
        .Tone(61, 0.4f, volume: 0.7f, to: 42, bend: 0.1f)
        .Noise(420, 0.09f, volume: 0.9f, to: 140)
        .Ring(390, 0.12f, [1, 1.7f, 2.6f], volume: 0.3f, at: 0.005f)
        .Add(Clatter(random, 5), at: 0.07f, volume: 0.35f)
        .Drive(1.4f)
        .Reverb(0.16f, size: 1.3f)
        .ToClip(0.62f);

    /// <summary>Returns the sound of a closed box that jolts on its feet.</summary>
    public static Clip Rattle(Random random) => new SoundBuilder(0.6f, random)
        .Add(Knock(random, 150), volume: 0.9f)
        .Add(Knock(random, 172), at: random.Near(0.09f, 0.1f))
        .Add(Knock(random, 140), at: random.Near(0.18f, 0.1f), volume: 0.6f)
        .Add(Clatter(random, 6), at: 0.02f, volume: 0.5f)
        .Reverb(0.12f)
        .ToClip(0.42f);

    /// <summary>Returns the sound of an opening box: the lid springs off, air rushes out, and a chord rings out.</summary>
    public static Clip Spring(Random random)
    {
        var box = new SoundBuilder(2.2f, random)
            .Add(Knock(random, 210))
            .Tone(140, 0.2f, volume: 0.9f, to: 420, bend: 0.08f)
            .Noise(700, 0.32f, volume: 0.75f, to: 5200, attack: 0.05f);
        ReadOnlySpan<string> chord = ["c4", "g4", "c5", "e5", "g5", "c6"];
        for (var i = 0; i < chord.Length; i++)
            box.Tone(Notes.Pitch(chord[i]), 1.5f, volume: 0.26f, at: 0.05f + i * 0.028f, attack: 0.01f, bright: 0.7f, ratio: 3.01f);
        return Glitter(box, random, 14, 0.2f, 1.1f).Reverb(0.24f, size: 1.5f).ToClip(0.55f);
    }

    public static Clip Lid(Random random) => new SoundBuilder(0.7f, random)
        .Add(Knock(random, 190))
        .Add(Knock(random, 230), at: 0.11f, volume: 0.5f)
        .Add(Knock(random, 255), at: 0.18f, volume: 0.25f)
        .Reverb(0.14f)
        .ToClip(0.45f);

    /// <summary>Returns the sound of a reward that appears: a wooden bar and a bell, higher with each step.</summary>
    public static Clip Step(Random random, int step)
    {
        var pitch = Notes.Pitch(Scale[step]);
        var reward = new SoundBuilder(1.1f, random)
            .Add(BoardSounds.Mallet(random, pitch / 2, 0.5f), volume: 0.7f)
            .Add(BoardSounds.Mallet(random, pitch, 0.5f), at: 0.03f)
            .Tone(pitch * 1.5f, 0.7f, volume: 0.22f, at: 0.06f, bright: 0.6f, ratio: 3.01f);
        return Glitter(reward, random, step, 0.05f, 0.4f).Reverb(0.16f).ToClip(0.46f);
    }

    /// <summary>Returns a rising drum roll for an epic or legendary reward that is about to be turned over.</summary>
    /// <param name="longer">0 for an epic reward, or 1 for a legendary one, whose roll lasts longer.</param>
    public static Clip Suspense(Random random, int longer)
    {
        var seconds = longer == 0 ? 1 : 1.55f;
        var roll = new SoundBuilder(seconds + 0.3f, random);
        for (var at = 0f; at < seconds; at += float.Lerp(0.075f, 0.034f, at / seconds))
            roll.Noise(random.Near(260, 0.1f), 0.05f, volume: 0.12f + 0.7f * at / seconds, to: 190, at: at);
        return roll
            .Tone(196, 0.2f, volume: 0.3f, to: 392, bend: seconds * 1.2f, attack: seconds * 0.9f, bright: 0.8f)
            .Tone(293.7f, 0.2f, volume: 0.22f, to: 587, bend: seconds * 1.2f, attack: seconds * 0.9f, bright: 0.8f)
            .Noise(900, 0.12f, volume: 0.3f, to: 6500, attack: seconds * 0.95f)
            .Reverb(0.16f)
            .ToClip(0.4f);
    }

    public static Clip Epic(Random random) => Fanfare(random, 0.07f, 2.2f, ["g4", "c5", "e5", "g5", "c6"], 18);

    /// <summary>Returns the fanfare for a legendary reward. It is heard seldom, and should be remembered.</summary>
    public static Clip Legendary(Random random)
    {
        var win = new SoundBuilder(3.6f, random).Tone(65.4f, 0.9f, volume: 0.9f, attack: 0.004f, bright: 0.5f)
            .Noise(5200, 1.1f, volume: 0.5f, attack: 0.004f, narrowness: 0.4f);
        ReadOnlySpan<(string Note, float At, float Length)> horns =
            [("g4", 0, 0.1f), ("g4", 0.13f, 0.08f), ("c5", 0.26f, 0.9f), ("e5", 0.27f, 0.9f), ("g5", 0.28f, 0.9f),
                ("c4", 0.26f, 0.9f), ("c6", 0.42f, 0.8f)];
        foreach (var (note, at, length) in horns)
            win.Tone(Notes.Pitch(note), 0.5f, volume: 0.42f, attack: 0.012f, hold: length, at: at, bright: 1.6f);
        return Glitter(win, random, 46, 0.35f, 2.6f).Reverb(0.28f, size: 1.7f).ToClip(0.62f);
    }

    /// <summary>Returns a quick run of notes for the moment when all rewards are shown together.</summary>
    public static Clip All(Random random) => Fanfare(random, 0.05f, 1.6f, ["c5", "e5", "g5", "c6"], 8);

    static Clip Fanfare(Random random, float every, float seconds, ReadOnlySpan<string> notes, int glitter)
    {
        var run = new SoundBuilder(seconds, random);
        for (var i = 0; i < notes.Length; i++)
        {
            run.Add(BoardSounds.Mallet(random, Notes.Pitch(notes[i]), 0.6f), at: i * every);
            run.Tone(Notes.Pitch(notes[i]), 0.9f, volume: 0.3f, at: i * every, attack: 0.008f, bright: 1.2f);
        }
        return Glitter(run, random, glitter, notes.Length * every, seconds - 0.4f).Reverb(0.22f, size: 1.4f).ToClip(0.55f);
    }

    static SoundBuilder Glitter(SoundBuilder on, Random random, int count, float from, float to)
    {
        for (var i = 0; i < count; i++) on.Tone(random.Between(3100, 6400), 0.16f, volume: 0.06f, at: random.Between(from, to));
        return on;
    }

    static SoundBuilder Knock(Random random, float pitch) => new SoundBuilder(0.25f, random)
        .Tone(random.Near(pitch, 0.05f), 0.1f, to: pitch * 0.7f, bend: 0.03f)
        .Ring(pitch * 2.7f, 0.07f, [1, 1.6f, 2.3f], volume: 0.5f)
        .Noise(1100, 0.015f, volume: 0.5f);

    /// <summary>Returns the sound of small things that tumble over each other in a box.</summary>
    static SoundBuilder Clatter(Random random, int count)
    {
        var things = new SoundBuilder(0.45f, random);
        for (var i = 0; i < count; i++)
            things.Ring(random.Between(1300, 2600), 0.05f, [1, 1.8f, 2.9f], random.Between(0.3f, 0.9f), at: random.Between(0, 0.25f));
        return things;
    }
}
