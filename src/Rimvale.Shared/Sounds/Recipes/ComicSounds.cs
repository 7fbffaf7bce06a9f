/*
 * Synthesizes short comic clips, with the take number choosing the variant. The private methods
 * each fill a new SoundBuilder, either with its own tones and noise or by having a Throat write
 * voice-like sound straight into its samples. The public methods then add reverb, after a low-pass
 * filter for the spoken words, and finish with ToClip. Nothing mutable is shared between calls,
 * which matters because Sounds.Prepare generates clips in parallel.
 */
namespace Rimvale.Shared;

/// <summary>The funny sounds of a match: Otto, who talks in half words, and balls that hit nothing but air.</summary>
static class ComicSounds
{
    /// <summary>A syllable that goes from one vowel and pitch to another. A pause has no vowels.</summary>
    readonly record struct Syllable(string Vowels, float Pitch, float To, float Length);

    // The factor for the pitch of Otto's voice. He is an otter, so it comes from a small mouth.
    const float Smallness = 1.55f;

    /// <summary>
    /// Each row is one take, so the number of rows must cover the count that Sounds.OttoGlad
    /// passes, now 6. A take beyond the last row throws.
    /// </summary>
    static readonly Syllable[][] Joys =
    [
        [new("ee", 250, 290, 0.09f), new("ea", 370, 300, 0.2f)],
        [new("oo", 230, 250, 0.1f), new("ou", 390, 270, 0.26f)],
        [new("ii", 330, 350, 0.07f), new("", 0, 0, 0.04f), new("ii", 370, 390, 0.07f), new("", 0, 0, 0.04f), new("ie", 430, 360, 0.16f)],
        [new("ia", 220, 420, 0.28f)],
        [new("aa", 270, 270, 0.08f), new("", 0, 0, 0.03f), new("aa", 400, 380, 0.3f)],
        [new("uu", 200, 230, 0.12f), new("ui", 260, 440, 0.2f)],
    ];

    /// <summary>
    /// Sounds.OttoGrumbles counts these rows in the same way, now 7. Most syllables fall in pitch,
    /// while those in Joys often rise.
    /// </summary>
    static readonly Syllable[][] Grumbles =
    [
        [new("uo", 200, 140, 0.34f)],
        [new("oo", 230, 215, 0.12f), new("", 0, 0, 0.05f), new("ou", 210, 135, 0.32f)],
        [new("uu", 165, 150, 0.08f), new("ou", 180, 150, 0.08f), new("uu", 160, 140, 0.08f), new("uo", 150, 120, 0.14f)],
        [new("ao", 260, 160, 0.2f)],
        [new("eu", 190, 240, 0.14f), new("", 0, 0, 0.06f), new("eo", 200, 130, 0.24f)],
        [new("ue", 150, 170, 0.1f), new("eu", 220, 150, 0.12f), new("oo", 160, 115, 0.26f)],
        [new("ou", 175, 250, 0.3f)],
    ];

    public static Clip Glad(Random random, int take) => Say(random, Joys[take]).LowPass(5500).Reverb(0.12f).ToClip(0.42f);

    public static Clip Grumble(Random random, int take) => Say(random, Grumbles[take]).LowPass(3600).Reverb(0.12f).ToClip(0.4f);

    /// <summary>
    /// Every take other than 0, 1 and 2 gets the spring, so a new sound needs its own case above
    /// the default as well as a higher count in Sounds.Airball.
    /// </summary>
    public static Clip Airball(Random random, int take) => take switch
    {
        0 => SlideWhistle(random).Reverb(0.2f).ToClip(0.24f),
        1 => Trombone(random).Reverb(0.2f).ToClip(0.42f),
        2 => Duck(random).Reverb(0.2f).ToClip(0.42f),
        _ => Spring(random).Reverb(0.2f).ToClip(0.5f),
    };

    static SoundBuilder Say(Random random, Syllable[] word)
    {
        // The extra 0.35 seconds leave room for the last syllable to fade. The first word of Joys
        // gets 0.09 + 0.2 + 0.35 = 0.64 seconds.
        var speech = new SoundBuilder(word.Sum(static syllable => syllable.Length) + 0.35f, random);
        var throat = new Throat();
        var at = 0.01f;
        foreach (var (vowels, pitch, to, length) in word)
        {
            // The pattern matches exactly two vowels, so a pause with its empty string makes no
            // sound. A syllable with one or three letters would be silent too.
            if (vowels is [var from, var into])
                throat.Call(
                    speech.Samples, random, (int)(at * SoundBuilder.Rate), new(length * 0.7f, attack: 0.02f, hold: length * 0.5f), 1,
                    pitch * Smallness, to * Smallness, from, into);
            // Pauses move the time on as well. In the third word of Joys, the second "ii" starts
            // at 0.01 + 0.07 + 0.04 = 0.12 seconds.
            at += length;
        }
        return speech;
    }

    /// <summary>Returns the sound of a slide whistle that goes down, and of a soft landing.</summary>
    static SoundBuilder SlideWhistle(Random random) => new SoundBuilder(1, random)
        .Tone(1250, 0.3f, to: 330, bend: 0.45f, attack: 0.02f, hold: 0.35f, bright: 0.15f, ratio: 2)
        .Noise(1400, 0.3f, volume: 0.05f, to: 500, attack: 0.03f, hold: 0.3f, narrowness: 2)
        .Tone(130, 0.12f, to: 75, volume: 0.8f, at: 0.62f);

    /// <summary>Returns two notes of a trombone with a hand in front of its bell.</summary>
    static SoundBuilder Trombone(Random random)
    {
        var trombone = new SoundBuilder(1, random);
        ReadOnlySpan<(float Pitch, float To, float At, float Length)> notes = [(233, 226, 0, 0.2f), (220, 185, 0.27f, 0.4f)];
        foreach (var (pitch, to, at, length) in notes)
        {
            // Each note has its own builder with 0.25 seconds to spare, and is mixed in at its
            // start time. The second ends at 0.27 + 0.65 = 0.92, within the one second of the
            // whole.
            var note = new SoundBuilder(length + 0.25f, random);
            new Throat().Call(note.Samples, random, 0, new(0.2f, attack: 0.04f, hold: length * 0.7f), 1, pitch, to, 'u', 'a');
            trombone.Add(note, at);
        }
        return trombone.LowPass(2400);
    }

    static SoundBuilder Duck(Random random)
    {
        var duck = new SoundBuilder(0.7f, random);
        var throat = new Throat();
        // The second quack starts 0.2 seconds after the first and is 50 lower throughout: 280 to
        // 200 instead of 330 to 250.
        for (var i = 0; i < 2; i++)
            throat.Call(duck.Samples, random, (int)(i * 0.2f * SoundBuilder.Rate), new(0.12f, attack: 0.01f, hold: 0.06f), 1,
                330 - 50 * i, 250 - 50 * i, 'e', 'a');
        return duck.HighPass(500).Drive(3);
    }

    static SoundBuilder Spring(Random random)
    {
        var spring = new SoundBuilder(0.9f, random);
        // Even tones rise from 170 to 270 and odd ones fall back, so each begins at the pitch
        // where the one before ends. The volume shrinks by 0.72 each time, to about 0.14 for the
        // seventh.
        for (var i = 0; i < 7; i++)
            spring.Tone(i % 2 == 0 ? 170 : 270, 0.12f, volume: MathF.Pow(0.72f, i), to: i % 2 == 0 ? 270 : 170, bend: 0.05f, attack: 0.012f,
                at: i * 0.07f, bright: 1.1f, ratio: 2);
        return spring;
    }
}
