namespace Rimvale.Shared;

/// <summary>The sounds of buttons, coins, cards and boxes.</summary>
static class InterfaceSounds
{
    static readonly float[] Coin = [1, 1.51f, 2.37f, 3.2f];

    public static Clip Tap(Random random) => new SoundBuilder(0.14f, random)
        .Tone(random.Near(420, 0.02f), 0.06f, to: 610, bend: 0.02f, attack: 0.002f)
        .Noise(1800, 0.008f, volume: 0.35f)
        .ToClip(0.4f);

    /// <summary>
    /// Returns the sound of coins that fall on each other. With a slide above 1, each sounds higher than the one before; below 1, lower.
    /// </summary>
    public static Clip Coins(Random random, int count, float every, float slide = 1)
    {
        var coins = new SoundBuilder(count * every + 0.5f, random);
        for (var i = 0; i < count; i++)
            coins.Ring(random.Near(2150, 0.06f) * MathF.Pow(slide, i), 0.3f, Coin, random.Between(0.6f, 1),
                at: random.Near(i * every, 0.03f));
        return coins.LowPass(9000).Reverb(0.1f).ToClip(0.38f);
    }

    /// <summary>Returns a run of notes on wooden bars. All small successes and failures sound like this.</summary>
    public static Clip Notes(Random random, float every, params ReadOnlySpan<string> notes)
    {
        var run = new SoundBuilder(notes.Length * every + 0.8f, random);
        for (var i = 0; i < notes.Length; i++)
            run.Add(BoardSounds.Mallet(random, Shared.Notes.Pitch(notes[i]), i == notes.Length - 1 ? 0.6f : 0.35f), at: i * every);
        return run.Reverb(0.15f).ToClip(0.48f);
    }

    /// <summary>Returns the sound of a card that slides over the table. If it isn't picked up, it lands with a soft thud.</summary>
    public static Clip Card(Random random, bool upward)
    {
        var card = new SoundBuilder(0.4f, random).Noise(random.Near(upward ? 1500 : 3300), 0.13f, to: upward ? 3600 : 1400, attack: 0.03f);
        return (upward ? card : card.Tone(190, 0.06f, volume: 0.6f, to: 120, at: 0.11f)).ToClip(0.36f);
    }

    /// <summary>Returns the sound of a lid that jumps up, followed by the given notes.</summary>
    public static Clip Open(Random random, params ReadOnlySpan<string> notes)
    {
        var box = new SoundBuilder(1.6f, random).Tone(130, 0.14f, to: 240, bend: 0.06f)
            .Noise(900, 0.07f, volume: 0.6f, to: 2200, attack: 0.015f);
        for (var i = 0; i < notes.Length; i++)
            box.Tone(Shared.Notes.Pitch(notes[i]), 1, volume: 0.35f, at: 0.1f + i * 0.06f, bright: 0.6f, ratio: 3.01f);
        return box.Reverb(0.2f, size: 1.4f).ToClip(0.5f);
    }

    /// <summary>Returns the sound of something that rushes past.</summary>
    public static Clip Rush(Random random, float from, float to, float seconds) => new SoundBuilder(seconds + 0.3f, random)
        .Noise(from, seconds * 0.6f, to: to, attack: seconds * 0.4f, narrowness: 1.4f)
        .Reverb(0.2f)
        .ToClip(0.45f);

    /// <summary>Returns the sound of an awning: the cloth unrolls, is pulled tight, and its flaps swing out.</summary>
    public static Clip Awning(Random random) => new SoundBuilder(0.8f, random)
        .Noise(random.Near(900, 0.05f), 0.14f, to: 340, attack: 0.08f)
        .Tone(150, 0.1f, volume: 0.7f, to: 84, at: 0.17f)
        .Noise(520, 0.07f, volume: 0.8f, to: 260, attack: 0.006f, at: 0.17f)
        .Noise(700, 0.05f, volume: 0.3f, to: 420, attack: 0.02f, at: 0.3f)
        .Noise(620, 0.05f, volume: 0.18f, to: 380, attack: 0.02f, at: 0.41f)
        .Reverb(0.12f)
        .ToClip(0.4f);

    /// <summary>
    /// Returns the sound for two players whose names meet on the screen: a drum, a rush of air, and a fifth that rings on above them.
    /// </summary>
    public static Clip Versus(Random random) => new SoundBuilder(1.8f, random)
        .Tone(110, 0.5f, to: 46, bend: 0.08f)
        .Noise(1600, 0.5f, volume: 0.5f, to: 600)
        .Tone(Shared.Notes.Pitch("g3"), 1.3f, volume: 0.4f, bright: 1.2f)
        .Tone(Shared.Notes.Pitch("d4"), 1.3f, volume: 0.35f, bright: 1.2f)
        .Reverb(0.3f, size: 1.7f)
        .ToClip(0.6f);

    public static Clip Win(Random random)
    {
        var win = new SoundBuilder(3.2f, random);
        (string Note, float At)[] notes =
            [("g4", 0), ("b4", 0.12f), ("d5", 0.24f), ("g5", 0.36f), ("d5", 0.6f), ("g5", 0.72f), ("b5", 0.72f), ("d6", 0.72f)];
        foreach (var (note, at) in notes)
            win.Add(BoardSounds.Mallet(random, Shared.Notes.Pitch(note), at > 0.7f ? 1.4f : 0.4f), at)
                .Tone(Shared.Notes.Pitch(note) / 2, at > 0.7f ? 1.2f : 0.2f, volume: 0.3f, attack: 0.01f, at: at, bright: 1.4f);
        return win.Noise(5200, 0.9f, volume: 0.1f, at: 0.72f).Reverb(0.25f, size: 1.6f).ToClip(0.55f);
    }

    public static Clip Lose(Random random)
    {
        var lose = new SoundBuilder(2.8f, random);
        (string Note, float At)[] notes = [("d5", 0), ("b4", 0.22f), ("g4", 0.44f), ("e4", 0.72f), ("b3", 0.72f)];
        foreach (var (note, at) in notes)
            lose.Add(BoardSounds.Mallet(random, Shared.Notes.Pitch(note), at > 0.7f ? 1.2f : 0.5f), at)
                .Tone(Shared.Notes.Pitch(note) / 2, at > 0.7f ? 1.1f : 0.25f, volume: 0.3f, attack: 0.02f, at: at, bright: 0.6f);
        return lose.Reverb(0.25f, size: 1.6f).ToClip(0.45f);
    }
}
