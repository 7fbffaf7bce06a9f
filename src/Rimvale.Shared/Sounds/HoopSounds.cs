/*
 * Builds the sound effects of the hoop cards from code, grouped by card. Each sound is a
 * ClipVariations, set once when the class is initialized, whose lambda layers tones, noises and
 * rings in a SoundBuilder, or starts from EffectSounds.Voice, and ends with ToClip. The list All
 * at the end collects them for preparation in advance. Static initializers run from top to bottom,
 * so All must stay below the sounds: one declared after it would still be null when the list is
 * filled. A new sound must also be added to All by hand.
 */
namespace Rimvale.Shared;

/// <summary>The sounds of the cards that change the hoop.</summary>
public static class HoopSounds
{
    /// <summary>
    /// Used by Creak, Clack and Munch. It is separate from the Wood of FilmSounds and has other
    /// values, so tuning one leaves the other alone.
    /// </summary>
    static readonly float[] Wood = [1, 2.6f, 5.1f];
    /// <summary>
    /// Used by Clasp, Hum, Clank and Clatter. Its four values, against three for Wood, give the
    /// metal a richer ring.
    /// </summary>
    static readonly float[] Iron = [1, 2.75f, 5.4f, 8.9f];

    // Sounds of the card "Giant Hoop".
    public static ClipVariations Creak { get; } = new(3, static random =>
    {
        // Each step uses i for the gap and then raises it, so the gaps shrink from 0.034 to about
        // 0.025 seconds over 15 slips, while the pitch climbs by about 31%. The gap would turn
        // negative after some 49 slips, when at is near 0.84, so a loop limit above that would
        // never be reached.
        var creak = new SoundBuilder(0.8f, random);
        var pitch = random.Near(210, 0.1f);
        // The wood sticks and slips, again and again and faster each time.
        for (var (at, i) = (0f, 0); at < 0.42f; at += 0.034f - 0.0007f * i++)
            creak.Ring(pitch * (1 + 0.022f * i), 0.05f, Wood, at: at).Noise(1500, 0.008f, volume: 0.35f, at: at);
        return creak.Reverb(0.12f).ToClip(0.34f);
    });
    /// <summary>
    /// Two knocks, 0.085 seconds apart. The second is lower and softer, so it sounds like a piece
    /// of wood that settles after the first hit.
    /// </summary>
    public static ClipVariations Clack { get; } = new(3, static random => new SoundBuilder(0.5f, random)
        .Ring(random.Near(430, 0.05f), 0.09f, Wood).Noise(1900, 0.012f).Ring(random.Near(360, 0.05f), 0.08f, Wood, volume: 0.7f, at: 0.085f)
        .Reverb(0.12f).ToClip(0.5f));
    /// <summary>
    /// The second click is higher than the first, 2350 against 1900, which makes the clasp sound as
    /// if it snaps shut.
    /// </summary>
    public static ClipVariations Clasp { get; } = new(2, static random => new SoundBuilder(0.4f, random)
        .Ring(1900, 0.09f, Iron, volume: 0.6f).Noise(2600, 0.012f).Ring(2350, 0.08f, Iron, volume: 0.5f, at: 0.09f).ToClip(0.24f));

    // Sounds of the card "Dr. Diet".
    public static ClipVariations Zip { get; } = new(2, static random =>
    {
        var zip = new SoundBuilder(0.5f, random);
        // The 30 teeth of the zip climb from 1500 to 4255. They are 0.0085 seconds apart but last
        // 0.009, so they merge into one rising buzz. The last one starts at 0.2465 seconds, just
        // before the tone at 0.25 finishes the movement.
        for (var i = 0; i < 30; i++) zip.Noise(1500 + 95 * i, 0.009f, at: i * 0.0085f);
        return zip.Tone(330, 0.06f, to: 720, at: 0.25f, volume: 0.6f, attack: 0.004f).ToClip(0.42f);
    });
    /// <summary>
    /// The sigh is a falling voice with a second builder mixed in quietly, which adds the breath.
    /// Both are 1.2 seconds long.
    /// </summary>
    public static ClipVariations Relief { get; } = new(3,
        static random => EffectSounds.Voice(random, 1.2f, 1.6f, ("ao", random.Near(290, 0.06f), 165, 0.5f, 0.02f))
            .Add(new SoundBuilder(1.2f, random).Noise(1300, 0.6f, to: 600, attack: 0.05f), volume: 0.12f).ToClip(0.36f));

    // Sounds of the card "Nursery Hoop".
    public static ClipVariations Poof { get; } = new(2, static random =>
    {
        var poof = new SoundBuilder(1.1f, random).Noise(700, 0.25f, to: 260, attack: 0.008f).Tone(120, 0.14f, to: 60, volume: 0.7f);
        // Six small bells sparkle after the puff, at even steps from 0.06 to 0.36 seconds but with
        // random pitches, so no two takes need to play the same melody.
        for (var i = 0; i < 6; i++) poof.Ring(random.Between(1500, 3200), 0.3f, EffectSounds.Bell, volume: 0.22f, at: 0.06f + 0.06f * i);
        return poof.Reverb(0.2f).ToClip(0.4f);
    });
    /// <summary>
    /// The first tone rises as the toy is squeezed, and the second, at 0.15 seconds, falls as it
    /// fills with air again.
    /// </summary>
    public static ClipVariations ToySqueak { get; } = new(4, static random => new SoundBuilder(0.5f, random)
        .Tone(random.Near(820, 0.08f), 0.09f, to: 1450, bend: 0.05f, attack: 0.01f, hold: 0.03f, bright: 1.3f, ratio: 2)
        .Tone(random.Near(1300, 0.08f), 0.1f, to: 760, bend: 0.09f, attack: 0.01f, at: 0.15f, volume: 0.7f, bright: 1.3f, ratio: 2)
        .ToClip(0.2f));

    // Sounds of the card "Magnet".
    public static ClipVariations Hum { get; } = new(1, static random => new SoundBuilder(1.6f, random)
        .Tone(100, 0.5f, attack: 0.12f, hold: 0.6f, bright: 1.6f, ratio: 2)
        .Tone(151, 0.5f, volume: 0.5f, attack: 0.2f, hold: 0.5f, bright: 1.4f, ratio: 3).Ring(620, 0.3f, Iron, volume: 0.6f).ToClip(0.28f));
    public static ClipVariations Crackle { get; } = new(3, static random =>
    {
        var sparks = new SoundBuilder(0.5f, random);
        // The nine sparks get independent random times within the first 0.18 seconds, so they can
        // overlap or leave gaps, which keeps the crackle irregular. The rising tone hums beneath
        // them.
        for (var i = 0; i < 9; i++) sparks.Noise(random.Between(1700, 4200), 0.012f, at: random.Between(0, 0.18f));
        return sparks.Tone(230, 0.16f, to: 480, volume: 0.35f, attack: 0.02f, bright: 3, ratio: 3.1f).ToClip(0.36f);
    });
    public static ClipVariations Clank { get; } = new(4, static random =>
        new SoundBuilder(0.9f, random).Ring(random.Near(740, 0.15f), 0.35f, Iron).Noise(2300, 0.015f).Reverb(0.12f).ToClip(0.34f));
    public static ClipVariations Clatter { get; } = new(3, static random =>
    {
        var iron = new SoundBuilder(1.1f, random);
        // The loop counts hits, not time. The step raises i after using it, so the gaps shrink
        // from 0.13 to about 0.04 seconds and the eighth hit falls at about 0.51. The volume drops
        // from 1 to 0.3 and would reach zero at an eleventh hit.
        for (var (at, i) = (0f, 0); i < 8; at += 0.13f / (1 + 0.35f * i++))
            iron.Ring(random.Between(600, 1500), 0.16f, Iron, volume: 1 - 0.1f * i, at: at).Noise(2300, 0.012f, volume: 0.5f, at: at);
        return iron.Reverb(0.12f).ToClip(0.36f);
    });

    // Sounds of the card "Runaway Hoop".
    public static ClipVariations LiftMotor { get; } = new(2, static random => new SoundBuilder(1.6f, random)
        .Tone(74, 0.5f, to: 112, bend: 0.4f, attack: 0.12f, hold: 0.6f, bright: 1.2f, ratio: 2)
        .Noise(420, 0.5f, volume: 0.2f, attack: 0.15f, hold: 0.5f).ToClip(0.2f));
    public static ClipVariations LiftBell { get; } = new(2, static random =>
        new SoundBuilder(1.2f, random).Ring(1568, 0.7f, EffectSounds.Bell).Reverb(0.15f).ToClip(0.26f));

    // Sounds of the card "Wrong Hoop".
    public static ClipVariations Giggle { get; } = new(3, static random => EffectSounds.Voice(random, 1, 2.2f,
        ("ie", random.Near(520, 0.05f), 560, 0.05f, 0), ("ie", 580, 600, 0.05f, 0.12f), ("ie", 560, 540, 0.05f, 0.24f),
        ("ie", 500, 430, 0.09f, 0.36f)).HighPass(400).ToClip(0.36f));
    /// <summary>
    /// The pitch first drops from about 250 to 105, then jumps up from 130 to 320 at 0.12 seconds.
    /// The soft noise at 0.1 covers the seam between the two.
    /// </summary>
    public static ClipVariations Gulp { get; } = new(3, static random => new SoundBuilder(0.6f, random)
        .Tone(random.Near(250, 0.06f), 0.08f, to: 105, bend: 0.06f, attack: 0.006f, bright: 0.6f)
        .Tone(130, 0.1f, to: 320, bend: 0.08f, attack: 0.01f, at: 0.12f, bright: 0.6f)
        .Noise(500, 0.06f, volume: 0.3f, at: 0.1f).ToClip(0.5f));

    // Sounds of the card "Feather Board".
    public static ClipVariations Puff { get; } = new(4,
        static random => new SoundBuilder(0.5f, random).Noise(random.Near(620, 0.1f), 0.14f, to: 260, attack: 0.012f)
            .Tone(105, 0.09f, to: 62, volume: 0.8f, attack: 0.004f).ToClip(0.42f));
    public static ClipVariations Honk { get; } = new(3,
        static random => EffectSounds.Voice(random, 0.9f, 4, ("oa", random.Near(270, 0.05f), 350, 0.1f, 0), ("ao", 340, 250, 0.14f, 0.2f))
            .HighPass(450).ToClip(0.3f));

    // Sounds of the card "Woodworm".
    public static ClipVariations Munch { get; } = new(2, static random =>
    {
        var munch = new SoundBuilder(1.2f, random);
        // Five bites start 0.17 seconds apart. The four crunches of a bite are scattered over 0.06
        // seconds, while its four wooden rings start together, so each bite has a clear beginning
        // and a ragged end.
        for (var bite = 0; bite < 5; bite++)
            for (var i = 0; i < 4; i++)
                munch.Noise(random.Between(900, 2400), 0.022f, at: 0.17f * bite + random.Between(0, 0.06f))
                    .Ring(random.Between(240, 420), 0.03f, Wood, volume: 0.4f, at: 0.17f * bite);
        return munch.ToClip(0.46f);
    });
    public static ClipVariations Burp { get; } = new(2, static random =>
        EffectSounds.Voice(random, 0.8f, 3, ("oe", random.Near(105, 0.06f), 78, 0.2f, 0)).LowPass(1600).ToClip(0.5f));

    // Sounds of the card "Nose Up".
    public static ClipVariations Snooty { get; } = new(3,
        static random =>
            EffectSounds.Voice(random, 0.9f, 1.4f, ("uu", random.Near(210, 0.04f), 255, 0.1f, 0), ("uu", 250, 190, 0.22f, 0.17f))
                .LowPass(900).ToClip(0.4f));
    /// <summary>
    /// A quick upward sweep gives the pop of the hat, and the noise with its slower attack follows
    /// as a brush of air.
    /// </summary>
    public static ClipVariations HatOff { get; } = new(2,
        static random => new SoundBuilder(0.5f, random).Tone(260, 0.06f, to: 620, bend: 0.05f, attack: 0.004f)
            .Noise(1200, 0.1f, volume: 0.3f, attack: 0.03f).ToClip(0.4f));

    // Sounds of the card "Droopy Hoop".
    public static ClipVariations Sink { get; } = new(1, static random => new SoundBuilder(1.3f, random)
        .Tone(980, 0.4f, to: 310, bend: 0.75f, attack: 0.03f, hold: 0.45f, bright: 0.3f, ratio: 2)
        .Noise(2200, 0.4f, to: 900, volume: 0.1f, attack: 0.05f, hold: 0.3f).Reverb(0.2f).ToClip(0.26f));
    public static ClipVariations Drip { get; } = new(3, static random =>
    {
        var drips = new SoundBuilder(0.9f, random);
        // The random delay of at most 0.05 seconds is smaller than the step of 0.13, so the drops
        // stay in order but fall unevenly. Their volumes are 1, 0.85, 0.7 and 0.55.
        for (var i = 0; i < 4; i++)
            drips.Tone(random.Between(700, 1100), 0.05f, to: random.Between(1500, 2100), bend: 0.04f, attack: 0.002f,
                at: 0.13f * i + random.Between(0, 0.05f), volume: 1 - 0.15f * i);
        return drips.Reverb(0.25f).ToClip(0.3f);
    });

    // Sounds of the card "Swim Ring".
    public static ClipVariations Inflate { get; } = new(1, static random => new SoundBuilder(1, random)
        .Noise(1300, 0.2f, to: 2200, attack: 0.05f).Noise(1500, 0.2f, to: 2600, attack: 0.05f, at: 0.2f)
        .Tone(300, 0.12f, to: 900, bend: 0.12f, attack: 0.02f, at: 0.4f, bright: 0.7f).ToClip(0.34f));
    public static ClipVariations Quack { get; } = new(4, static random =>
        EffectSounds.Voice(random, 0.6f, 5, ("ea", random.Near(330, 0.08f), 230, 0.12f, 0)).HighPass(600).ToClip(0.42f));
    public static ClipVariations Deflate { get; } = new(2, static random =>
    {
        // The flaps start every 0.03 seconds, shifted by up to 0.008. From first to last, their
        // pitch falls from 260 to 128 and their volume from 0.7 to about 0.2, as if the pressure
        // drops. More than 46 flaps would make the volume negative.
        var air = new SoundBuilder(1.6f, random).Noise(3300, 0.6f, to: 1500, attack: 0.02f, hold: 0.5f, volume: 0.6f);
        // The rim of the valve flaps while the air escapes.
        for (var i = 0; i < 34; i++)
            air.Tone(260 - 4 * i, 0.02f, at: 0.03f * i + random.Between(0, 0.008f), bright: 2.2f, volume: 0.7f - 0.015f * i);
        return air.ToClip(0.36f);
    });

    // Sounds of the card "Nothing But Net".
    public static ClipVariations Snore { get; } = new(3, static random =>
    {
        var snore = new SoundBuilder(2.2f, random);
        // The 26 pulses, 0.026 seconds apart, make the rattle of breathing in. Their volume starts
        // at 0.3, reaches 1 at the middle pulse and sinks again, so the rattle never drops to
        // silence.
        for (var i = 0; i < 26; i++)
            snore.Noise(random.Near(420, 0.1f), 0.02f, at: 0.026f * i, volume: 0.3f + 0.7f * MathF.Sin(MathF.PI * i / 26));
        // Breathing out is a smooth noise from 0.95 seconds on, after a pause, as the last pulse
        // starts at 0.65.
        return snore.Noise(900, 0.5f, to: 1300, volume: 0.35f, attack: 0.25f, at: 0.95f, narrowness: 2).LowPass(1900).ToClip(0.2f);
    });
    public static ClipVariations Pop { get; } = new(3, static random => new SoundBuilder(0.25f, random)
        .Tone(random.Near(520, 0.1f), 0.04f, to: 1300, bend: 0.02f, attack: 0.001f).Noise(3000, 0.012f, volume: 0.6f).ToClip(0.42f));
    /// <summary>
    /// The voice climbs from about 190 to 300 and then, from 0.3 seconds on, sinks from 295 to 150.
    /// The close pitches at the join make it one long yawn.
    /// </summary>
    public static ClipVariations Yawn { get; } = new(2, static random =>
        EffectSounds.Voice(random, 1.6f, 1.4f, ("ua", random.Near(190, 0.05f), 300, 0.35f, 0), ("ao", 295, 150, 0.5f, 0.3f)).ToClip(0.32f));

    /// <summary>All sounds of this class, so that <see cref="Sounds.Prepare"/> can generate them in advance.</summary>
    public static IReadOnlyList<ClipVariations> All { get; } =
    [
        Creak, Clack, Clasp, Zip, Relief, Poof, ToySqueak, Hum, Crackle, Clank, Clatter, LiftMotor, LiftBell, Giggle, Gulp, Puff, Honk,
        Munch, Burp, Snooty, HatOff, Sink, Drip, Inflate, Quack, Deflate, Snore, Pop, Yawn,
    ];
}
