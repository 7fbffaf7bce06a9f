namespace Rimvale.Shared;

/// <summary>Buttons, coins, cards and boxes.</summary>
static class InterfaceSounds
{
    static readonly float[] Coin = [1, 1.51f, 2.37f, 3.2f];

    public static Clip Tap(Random dice) => new Tape(0.14f, dice)
        .Tone(dice.Near(420, 0.02f), 0.06f, to: 610, bend: 0.02f, attack: 0.002f)
        .Noise(1800, 0.008f, volume: 0.35f)
        .ToClip(0.4f);

    /// <summary>Coins that fall on each other, faster or slower, upward or downward.</summary>
    public static Clip Coins(Random dice, int count, float every, float slide = 1)
    {
        var coins = new Tape(count * every + 0.5f, dice);
        for (var i = 0; i < count; i++)
            coins.Ring(dice.Near(2150, 0.06f) * MathF.Pow(slide, i), 0.3f, Coin, dice.Between(0.6f, 1), at: dice.Near(i * every, 0.03f));
        return coins.Below(9000).Room(0.1f).ToClip(0.38f);
    }

    /// <summary>A run of notes on wood; all small successes and failures are one.</summary>
    public static Clip Notes(Random dice, float every, params ReadOnlySpan<string> notes)
    {
        var run = new Tape(notes.Length * every + 0.8f, dice);
        for (var i = 0; i < notes.Length; i++)
            run.Add(BoardSounds.Mallet(dice, Shared.Notes.Pitch(notes[i]), i == notes.Length - 1 ? 0.6f : 0.35f), at: i * every);
        return run.Room(0.15f).ToClip(0.48f);
    }

    /// <summary>A card slides over the table, and lies down if it is let go.</summary>
    public static Clip Card(Random dice, bool upward)
    {
        var card = new Tape(0.4f, dice).Noise(dice.Near(upward ? 1500 : 3300), 0.13f, to: upward ? 3600 : 1400, attack: 0.03f);
        return (upward ? card : card.Tone(190, 0.06f, volume: 0.6f, to: 120, at: 0.11f)).ToClip(0.36f);
    }

    /// <summary>A lid jumps up, and what was below it shines.</summary>
    public static Clip Open(Random dice, params ReadOnlySpan<string> notes)
    {
        var box = new Tape(1.6f, dice).Tone(130, 0.14f, to: 240, bend: 0.06f).Noise(900, 0.07f, volume: 0.6f, to: 2200, attack: 0.015f);
        for (var i = 0; i < notes.Length; i++)
            box.Tone(Shared.Notes.Pitch(notes[i]), 1, volume: 0.35f, at: 0.1f + i * 0.06f, bright: 0.6f, ratio: 3.01f);
        return box.Room(0.2f, size: 1.4f).ToClip(0.5f);
    }

    /// <summary>Something rushes by.</summary>
    public static Clip Rush(Random dice, float from, float to, float seconds) => new Tape(seconds + 0.3f, dice)
        .Noise(from, seconds * 0.6f, to: to, attack: seconds * 0.4f, narrowness: 1.4f)
        .Room(0.2f)
        .ToClip(0.45f);

    /// <summary>Cloth unrolls, is pulled tight, and its flaps swing out.</summary>
    public static Clip Awning(Random dice) => new Tape(0.8f, dice)
        .Noise(dice.Near(900, 0.05f), 0.14f, to: 340, attack: 0.08f)
        .Tone(150, 0.1f, volume: 0.7f, to: 84, at: 0.17f)
        .Noise(520, 0.07f, volume: 0.8f, to: 260, attack: 0.006f, at: 0.17f)
        .Noise(700, 0.05f, volume: 0.3f, to: 420, attack: 0.02f, at: 0.3f)
        .Noise(620, 0.05f, volume: 0.18f, to: 380, attack: 0.02f, at: 0.41f)
        .Room(0.12f)
        .ToClip(0.4f);

    /// <summary>Two names meet: a drum, a crash of air, and a fifth that hangs above it.</summary>
    public static Clip Versus(Random dice) => new Tape(1.8f, dice)
        .Tone(110, 0.5f, to: 46, bend: 0.08f)
        .Noise(1600, 0.5f, volume: 0.5f, to: 600)
        .Tone(Shared.Notes.Pitch("g3"), 1.3f, volume: 0.4f, bright: 1.2f)
        .Tone(Shared.Notes.Pitch("d4"), 1.3f, volume: 0.35f, bright: 1.2f)
        .Room(0.3f, size: 1.7f)
        .ToClip(0.6f);

    public static Clip Win(Random dice)
    {
        var win = new Tape(3.2f, dice);
        (string Note, float At)[] notes =
            [("g4", 0), ("b4", 0.12f), ("d5", 0.24f), ("g5", 0.36f), ("d5", 0.6f), ("g5", 0.72f), ("b5", 0.72f), ("d6", 0.72f)];
        foreach (var (note, at) in notes)
            win.Add(BoardSounds.Mallet(dice, Shared.Notes.Pitch(note), at > 0.7f ? 1.4f : 0.4f), at)
                .Tone(Shared.Notes.Pitch(note) / 2, at > 0.7f ? 1.2f : 0.2f, volume: 0.3f, attack: 0.01f, at: at, bright: 1.4f);
        return win.Noise(5200, 0.9f, volume: 0.1f, at: 0.72f).Room(0.25f, size: 1.6f).ToClip(0.55f);
    }

    public static Clip Lose(Random dice)
    {
        var lose = new Tape(2.8f, dice);
        (string Note, float At)[] notes = [("d5", 0), ("b4", 0.22f), ("g4", 0.44f), ("e4", 0.72f), ("b3", 0.72f)];
        foreach (var (note, at) in notes)
            lose.Add(BoardSounds.Mallet(dice, Shared.Notes.Pitch(note), at > 0.7f ? 1.2f : 0.5f), at)
                .Tone(Shared.Notes.Pitch(note) / 2, at > 0.7f ? 1.1f : 0.25f, volume: 0.3f, attack: 0.02f, at: at, bright: 0.6f);
        return lose.Room(0.25f, size: 1.6f).ToClip(0.45f);
    }
}
