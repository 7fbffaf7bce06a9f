namespace Rimvale.Shared;

/// <summary>The sounds of the cards in a match: they get ready, are played and wear off.</summary>
static class CardSounds
{
    static readonly float[] Glass = [1, 2.32f, 4.25f, 6.63f];

    /// <summary>Returns the sound of a card that gets ready: its lock springs open, and it shines.</summary>
    public static Clip Ready(Random random) => new SoundBuilder(1.1f, random)
        .Noise(2600, 0.02f, volume: 0.7f)
        .Tone(240, 0.05f, to: 420, volume: 0.6f)
        .Add(BoardSounds.Mallet(random, Notes.Pitch("e5"), 0.4f), at: 0.07f)
        .Add(BoardSounds.Mallet(random, Notes.Pitch("b5"), 0.7f), at: 0.15f)
        .Ring(2900, 0.6f, Glass, volume: 0.25f, at: 0.15f)
        .Reverb(0.18f)
        .ToClip(0.45f);

    /// <summary>Returns the sound of an attack card that is thrown to the opponent's side and lands hard.</summary>
    public static Clip Attack(Random random) => new SoundBuilder(1.1f, random)
        .Noise(random.Near(900, 0.05f), 0.24f, to: 3400, attack: 0.16f, volume: 0.8f)
        .Tone(150, 0.3f, to: 62, bend: 0.05f, at: 0.25f)
        .Tone(Notes.Pitch("e3"), 0.5f, at: 0.25f, volume: 0.4f, bright: 2)
        .Tone(Notes.Pitch("bb3"), 0.5f, at: 0.25f, volume: 0.3f, bright: 2)
        .Noise(1800, 0.05f, at: 0.25f, volume: 0.5f)
        .Reverb(0.2f)
        .ToClip(0.55f);

    /// <summary>Returns the sound of a boost card that rises and begins to work.</summary>
    public static Clip Boost(Random random)
    {
        var boost = new SoundBuilder(1.3f, random).Noise(random.Near(1400, 0.05f), 0.3f, to: 5200, attack: 0.2f, volume: 0.5f);
        var at = 0.12f;
        foreach (var note in (ReadOnlySpan<string>)["g4", "c5", "e5", "g5"])
        {
            boost.Add(BoardSounds.Mallet(random, Notes.Pitch(note), 0.5f), at);
            at += 0.06f;
        }
        return boost.Reverb(0.2f).ToClip(0.48f);
    }

    /// <summary>Returns the sound for a basket that shortens the time of a card.</summary>
    public static Clip Break(Random random) => new SoundBuilder(0.6f, random)
        .Noise(random.Near(3100, 0.1f), 0.05f)
        .Noise(random.Near(1500, 0.1f), 0.08f, at: 0.05f, volume: 0.7f)
        .Ring(random.Near(1250, 0.05f), 0.3f, Glass, volume: 0.6f)
        .Reverb(0.12f)
        .ToClip(0.45f);

    /// <summary>Returns the ticking of a card's last seconds.</summary>
    public static Clip Expire(Random random)
    {
        var clock = new SoundBuilder(3.2f, random);
        for (var i = 0; i < 6; i++)
            clock.Ring(i % 2 == 0 ? 1700 : 1420, 0.08f, Glass, volume: 0.5f + 0.1f * i, at: i * 0.5f);
        return clock.Reverb(0.1f).ToClip(0.3f);
    }

    /// <summary>Returns the sound of a finger that knocks on a frozen card.</summary>
    public static Clip IceKnock(Random random) => new SoundBuilder(0.3f, random)
        .Tone(random.Near(320, 0.05f), 0.06f, to: 240)
        .Ring(random.Near(2100, 0.05f), 0.12f, Glass, volume: 0.35f)
        .ToClip(0.4f);
}
