/*
 * Builds short synthetic sound effects, each a static property holding a recipe. A recipe receives
 * a Random, layers tones, noise, ringing and voices in a SoundBuilder, may filter or reverberate
 * the whole mix, and ends with ToClip. Builder lengths and start times are in seconds. Voices and
 * the Bell ratios come from the other part of this class. Static initializers run in textual order
 * within one part, but the order between parts is undefined, so the list at the end must stay
 * below the properties it collects and hold those of this part alone. A new sound has to be added
 * to that list by hand.
 */
namespace Rimvale.Shared;

// The sounds of obstacles, weather and pranks. Continuous sounds start and end softly, so that they can be looped.
public static partial class EffectSounds
{
    /// <summary>
    /// Multiples of the base pitch that TinHit gives to Ring: a base of 520 puts the second partial
    /// at about 822 and the last at 1820. The gaps are uneven, which sounds like sheet metal rather
    /// than a clear note.
    /// </summary>
    static readonly float[] Tin = [1, 1.58f, 2.24f, 2.92f, 3.5f];

    // Sounds of the card "Brick Wall".
    public static ClipVariations Trowel { get; } = new(1, static random =>
    {
        // Six strokes start 0.08 apart, the last at 0.4. Each has a scrape of noise and, 0.03
        // later, a low tap, so the second half of the builder is left for the reverb to fade.
        var wall = new SoundBuilder(1, random);
        for (var i = 0; i < 6; i++)
            wall.Noise(random.Near(3100, 0.1f), 0.05f, to: 4600, at: i * 0.08f, attack: 0.01f, volume: 0.5f)
                .Tone(random.Near(170, 0.1f), 0.06f, to: 120, at: i * 0.08f + 0.03f);
        return wall.Reverb(0.1f).ToClip(0.45f);
    });
    public static ClipVariations BrickThud { get; } = new(3,
        static random => new SoundBuilder(0.5f, random).Tone(random.Near(120, 0.08f), 0.12f, to: 70).Noise(random.Near(700, 0.1f), 0.07f)
            .Noise(2600, 0.2f, volume: 0.2f, at: 0.03f).ToClip(0.55f));
    /// <summary>
    /// The first syllable rises towards 620 and the second falls to 430. Both pitches are drawn
    /// anew, so the jump between the syllables varies as well. Voice has already added its reverb,
    /// so the high-pass thins the echo too.
    /// </summary>
    public static ClipVariations Squawk { get; } = new(4, static random =>
        Voice(random, 0.8f, 4, ("aa", random.Near(480, 0.06f), 620, 0.06f, 0.08f), ("ao", random.Near(660, 0.06f), 430, 0.14f, 0.2f))
            .HighPass(600).ToClip(0.3f));

    // Sounds of the card "Low Ceiling".
    public static ClipVariations Beams { get; } = new(1, static random => new SoundBuilder(1.3f, random)
        .Tone(150, 0.4f, to: 230, bend: 0.3f, attack: 0.1f, bright: 5, ratio: 1.5f, volume: 0.5f)
        .Noise(900, 0.35f, narrowness: 6, attack: 0.1f, volume: 0.4f)
        .Tone(95, 0.25f, to: 50, at: 0.32f).Noise(420, 0.12f, at: 0.32f).Tone(100, 0.15f, to: 60, at: 0.6f, volume: 0.5f)
        .Reverb(0.2f).ToClip(0.5f));
    public static ClipVariations HollowKnock { get; } = new(4,
        static random => new SoundBuilder(0.5f, random).Ring(random.Near(240, 0.06f), 0.14f, [1, 2.7f, 4.1f])
            .Noise(900, 0.03f, volume: 0.5f).Reverb(0.25f).ToClip(0.5f));

    // Sounds of the card "Goalkeeper".
    public static ClipVariations Hup { get; } = new(2, static random =>
        Voice(random, 0.5f, 1.5f, ("au", random.Near(210, 0.05f), 340, 0.1f, 0)).ToClip(0.45f));
    public static ClipVariations Rubber { get; } = new(4, static random => new SoundBuilder(0.45f, random)
        .Tone(random.Near(150, 0.06f), 0.16f, to: 310, bend: 0.06f, bright: 1.5f, ratio: 2)
        .Tone(320, 0.08f, to: 180, at: 0.09f, volume: 0.5f).ToClip(0.45f));

    // Sounds of the card "UFO".
    public static ClipVariations Hover { get; } = new(1, static random =>
    {
        // The length equals four glides of 0.4, so the hum fills the whole builder without a gap
        // at the end.
        var hum = new SoundBuilder(1.6f, random);
        // Even glides rise from 310 to 370 and odd ones fall back, so each begins at the pitch
        // where the one before ended. The count must stay even: the last glide then ends at 310,
        // where the first begins, and a loop has no jump in pitch.
        for (var i = 0; i < 4; i++)
            hum.Tone(i % 2 == 0 ? 310 : 370, 0.16f, to: i % 2 == 0 ? 370 : 310, bend: 0.25f, attack: 0.16f, hold: 0.08f,
                at: i * 0.4f, bright: 0.7f, ratio: 1.5f);
        return hum.LowPass(1600).ToClip(0.2f);
    });
    /// <summary>
    /// The noise and the tone climb together for the pull, and the short tone at 0.47 is the gulp
    /// after it. Its start has to move if the climb is made longer.
    /// </summary>
    public static ClipVariations SuckedIn { get; } = new(2, static random => new SoundBuilder(0.8f, random)
        .Noise(600, 0.35f, to: 3200, attack: 0.15f, narrowness: 4).Tone(180, 0.3f, to: 900, bend: 0.3f, attack: 0.1f, volume: 0.6f)
        .Tone(260, 0.07f, to: 520, at: 0.47f).ToClip(0.42f));
    public static ClipVariations TinHit { get; } = new(3, static random =>
        new SoundBuilder(0.9f, random).Ring(random.Near(520, 0.05f), 0.4f, Tin).Noise(1900, 0.02f).Reverb(0.1f).ToClip(0.42f));
    public static ClipVariations WhizzOff { get; } = new(1, static random =>
        new SoundBuilder(0.9f, random).Tone(300, 0.5f, to: 1900, bend: 0.5f, attack: 0.05f, bright: 0.7f, ratio: 1.5f).ToClip(0.28f));

    // Sounds of the card "Airship Parade".
    public static ClipVariations BlowUp { get; } = new(3, static random => new SoundBuilder(0.8f, random)
        .Noise(700, 0.35f, to: 1500, attack: 0.1f)
        .Tone(random.Near(420, 0.06f), 0.25f, to: 760, bend: 0.2f, attack: 0.08f, bright: 2.5f, at: 0.12f, volume: 0.4f).ToClip(0.32f));
    public static ClipVariations BalloonSqueak { get; } = new(4, static random => new SoundBuilder(0.5f, random)
        .Tone(random.Near(190, 0.08f), 0.09f, to: 130)
        .Tone(random.Near(700, 0.1f), 0.1f, to: 1050, bend: 0.06f, attack: 0.02f, bright: 3, at: 0.04f, volume: 0.5f).ToClip(0.42f));
    public static ClipVariations BrassBand { get; } = new(1, static random =>
    {
        // The last melody note starts at 1 and holds for 0.3, so about half of the builder is left
        // for the reverb.
        var band = new SoundBuilder(2.6f, random);
        (string Note, float At, float Length)[] tune =
            [("c5", 0, 0.1f), ("c5", 0.2f, 0.06f), ("e5", 0.4f, 0.1f), ("g5", 0.6f, 0.1f), ("e5", 0.8f, 0.1f), ("g5", 1, 0.3f)];
        // Each note is doubled by a softer voice below it. The factor 0.501 is slightly more than
        // an exact octave down: 523 gives 262.0 instead of 261.5, so the two voices drift against
        // each other and sound like several players.
        foreach (var (note, at, length) in tune)
            band.Tone(Notes.Pitch(note), 0.14f, attack: 0.02f, hold: length, at: at, bright: 1.6f)
                .Tone(Notes.Pitch(note) * 0.501f, 0.14f, attack: 0.02f, hold: length, at: at, bright: 1.2f, volume: 0.6f);
        // The bass alternates between 131 and 98 at 0, 0.4, 0.8 and 1.2, with a burst of noise 0.2
        // after each. Both lie on the melody's grid of 0.2, so a change of tempo must alter all
        // three.
        for (var i = 0; i < 4; i++)
            band.Tone(i % 2 == 0 ? 131 : 98, 0.12f, attack: 0.02f, hold: 0.04f, at: i * 0.4f, bright: 1.5f)
                .Noise(5200, 0.05f, at: i * 0.4f + 0.2f, volume: 0.4f);
        return band.Reverb(0.2f).ToClip(0.32f);
    });
    public static ClipVariations AirOut { get; } = new(1, static random =>
    {
        var air = new SoundBuilder(1.1f, random).Noise(1500, 0.6f, to: 500, attack: 0.03f);
        // Fourteen overlapping blips sink from about 240 to about 123 (240 - 9 * 13) and start up
        // to 0.585, while the noise falls with them. From i = 27 on the pitch would be negative,
        // so more steps need a smaller drop.
        for (var i = 0; i < 14; i++) air.Tone(random.Near(240 - 9 * i, 0.1f), 0.04f, at: i * 0.045f, bright: 3, volume: 0.5f);
        return air.ToClip(0.42f);
    });

    // Sounds of the card "Wind". The flapping includes the howling, because both come in gusts.
    public static ClipVariations Flapping { get; } = new(1, static random =>
    {
        // Two bands of noise swell at different speeds, one rising in pitch and the other falling,
        // so the howl keeps changing. Both start at 0 with long attacks, which gives the soft
        // beginning.
        var wind = new SoundBuilder(3.6f, random).Noise(480, 0.9f, to: 820, attack: 0.7f, hold: 0.8f, narrowness: 7)
            .Noise(1300, 0.8f, to: 950, attack: 0.9f, hold: 0.6f, narrowness: 9, volume: 0.5f);
        // The random spacing is multiplied by i, so the first flap comes exactly at 0.5 and later
        // ones stray further from an even rhythm. Without deviation the last would start at 2.45.
        for (var i = 0; i < 16; i++)
            wind.Noise(random.Near(420, 0.2f), 0.05f, at: 0.5f + i * random.Near(0.13f, 0.04f), attack: 0.015f, volume: 0.8f);
        return wind.ToClip(0.36f);
    });

    // Sounds of the card "Heavy Ball".
    public static ClipVariations WeightOn { get; } = new(2, static random =>
        new SoundBuilder(0.7f, random).Ring(random.Near(330, 0.04f), 0.3f, Bell).Tone(130, 0.08f, to: 80).ToClip(0.36f));
    public static ClipVariations WeightOff { get; } = new(1,
        static random => new SoundBuilder(0.5f, random).Tone(240, 0.08f, to: 700, bend: 0.04f)
            .Ring(660, 0.25f, Bell, volume: 0.5f, at: 0.04f).ToClip(0.36f));
    public static ClipVariations FallingWhistle { get; } = new(2, static random =>
        new SoundBuilder(0.8f, random).Tone(random.Near(1500, 0.04f), 0.3f, to: 620, bend: 0.6f, attack: 0.1f, hold: 0.3f).ToClip(0.24f));
    public static ClipVariations CannonThud { get; } = new(3,
        static random => new SoundBuilder(1, random).Tone(random.Near(88, 0.06f), 0.35f, to: 34, bend: 0.08f).Noise(300, 0.18f)
            .Noise(1400, 0.05f, volume: 0.4f).Reverb(0.2f, size: 1.4f).ToClip(0.62f));

    // Sounds of the card "Earthquake".
    public static ClipVariations Quake { get; } = new(1, static random =>
    {
        // Attack, hold and fall add up to 2.3, just inside the builder's 2.4. The 26 rattles start
        // from 0.1 to 2.1, so they span nearly the whole rumble; a change of length should keep
        // the two together.
        var quake = new SoundBuilder(2.4f, random).Noise(95, 0.6f, attack: 0.3f, hold: 1.4f, narrowness: 1.5f);
        // The fence rattles too.
        for (var i = 0; i < 26; i++)
            quake.Noise(random.Near(1500, 0.2f), 0.025f, at: 0.1f + i * 0.08f, volume: random.Between(0.1f, 0.35f))
                .Tone(random.Near(300, 0.2f), 0.03f, at: 0.1f + i * 0.08f, volume: 0.15f);
        return quake.ToClip(0.5f);
    });
    /// <summary>
    /// The click at 0 comes first, the boom follows at 0.07 and the thin noise of debris at 0.2.
    /// The small gap keeps the click from being drowned by the boom.
    /// </summary>
    public static ClipVariations Blast { get; } = new(2, static random => new SoundBuilder(1.1f, random)
        .Noise(1900, 0.02f).Tone(75, 0.4f, to: 32, at: 0.07f).Noise(520, 0.3f, to: 180, at: 0.07f).Noise(2600, 0.3f, at: 0.2f, volume: 0.2f)
        .Reverb(0.2f, size: 1.5f).ToClip(0.55f));

    // Sounds of the card "Cheese Cloud".
    public static ClipVariations CellarOpens { get; } = new(1,
        static random => new SoundBuilder(0.9f, random)
            .Tone(230, 0.3f, to: 340, bend: 0.2f, attack: 0.06f, bright: 4, ratio: 1.5f, volume: 0.5f).Noise(600, 0.06f, at: 0.32f)
            .Tone(110, 0.12f, to: 70, at: 0.32f).ToClip(0.45f));
    public static ClipVariations CellarShuts { get; } = new(1, static random => new SoundBuilder(0.6f, random).Tone(105, 0.16f, to: 55)
        .Noise(650, 0.08f).Ring(500, 0.12f, Bell, volume: 0.4f).Reverb(0.1f).ToClip(0.55f));
    public static ClipVariations GasHiss { get; } = new(1,
        static random => new SoundBuilder(1.6f, random).Noise(3300, 0.7f, to: 1500, attack: 0.2f, hold: 0.3f)
            .Tone(92, 0.3f, to: 70, attack: 0.05f, bright: 3, at: 0.1f, volume: 0.3f).ToClip(0.34f));
    public static ClipVariations Cough { get; } = new(5, static random =>
    {
        // Drawn once and used for both syllables, so that the two coughs come from the same
        // throat. For 200 the first falls from 240 to 160 and the second from 260 to 150.
        var pitch = random.Between(130, 250);
        // The bursts of breath start at 0 and 0.2 like the syllables, and must move with them.
        // They are added after Voice has applied its drive and reverb, so they stay dry and crisp.
        return Voice(random, 0.7f, 2, ("ao", pitch * 1.2f, pitch * 0.8f, 0.06f, 0), ("ao", pitch * 1.3f, pitch * 0.75f, 0.08f, 0.2f))
            .Add(new SoundBuilder(0.4f, random).Noise(1300, 0.06f).Noise(1200, 0.08f, at: 0.2f), volume: 0.5f).ToClip(0.32f);
    });

    // Sounds of the card "Blindfold".
    public static ClipVariations Snore { get; } = new(1, static random =>
    {
        var snore = new SoundBuilder(3.2f, random);
        // Pulses 0.045 apart are close enough to merge into a rattle. Their volume follows half a
        // sine wave: 0 at i = 0, full at i = 11 and about 0.14 at i = 21. Dividing by 22f matters,
        // because integer division would give 0 for each pulse and silence the snore.
        for (var i = 0; i < 22; i++)
            snore.Tone(random.Near(78, 0.04f), 0.05f, at: 0.3f + i * 0.045f, attack: 0.012f, bright: 4,
                volume: MathF.Sin(i / 22f * MathF.PI));
        // The breath out begins at 1.8, after the last pulse at 1.245. The low-pass comes last so
        // that it muffles both.
        return snore.Noise(900, 0.5f, attack: 0.4f, at: 1.8f, volume: 0.35f).LowPass(1200).ToClip(0.34f);
    });
    public static ClipVariations BubblePop { get; } = new(3,
        static random => new SoundBuilder(0.25f, random).Tone(random.Near(520, 0.1f), 0.05f, to: 1500, bend: 0.02f)
            .Noise(3200, 0.02f, volume: 0.5f).ToClip(0.42f));
    public static ClipVariations SoftPuff { get; } = new(1, static random =>
        new SoundBuilder(0.6f, random).Noise(520, 0.3f, to: 1400, attack: 0.04f).ToClip(0.4f));

    // Sounds of the card "Disco Night".
    public static ClipVariations LightsOut { get; } = new(1, static random =>
        new SoundBuilder(0.9f, random).Noise(1700, 0.02f).Tone(400, 0.5f, to: 60, bend: 0.4f, bright: 1).ToClip(0.42f));
    public static ClipVariations Beat { get; } = new(1, static random =>
    {
        // Half a second is 120 beats a minute. All start times below derive from it, but the tone
        // lengths do not, so a much faster tempo would make them overlap.
        const float Quarter = 0.5f;
        var beat = new SoundBuilder(8 * Quarter, random);
        // One note for each quarter. The loop reads eight entries, so a shorter list would throw.
        string[] bass = ["a2", "a2", "c3", "a2", "d3", "d3", "e3", "g2"];
        for (var i = 0; i < 8; i++)
        {
            // Within a quarter the drum comes first, the hi-hat and bass note at half, and the
            // bass an octave higher at three quarters. For i = 3 that is 1.5, 1.75 and 1.875.
            var at = i * Quarter;
            beat.Tone(130, 0.16f, to: 46, bend: 0.03f, at: at, volume: 1.2f).Noise(7000, 0.05f, at: at + Quarter / 2, volume: 0.35f);
            // Odd quarters are the second and fourth beat of each bar of four, where the snare
            // gives the backbeat.
            if (i % 2 == 1) beat.Noise(1800, 0.09f, at: at, volume: 0.5f);
            beat.Tone(Notes.Pitch(bass[i]), 0.1f, at: at + Quarter / 2, hold: 0.05f, attack: 0.005f, bright: 2, volume: 0.6f)
                .Tone(2 * Notes.Pitch(bass[i]), 0.06f, at: at + 0.75f * Quarter, attack: 0.005f, bright: 2, volume: 0.35f);
        }
        // This beat takes the place of the match's music, which the card turns down.
        return beat.ToClip(0.5f);
    });

    // Sounds of the card "Poker Face".
    public static ClipVariations Shuffle { get; } = new(1, static random =>
    {
        var cards = new SoundBuilder(1, random);
        // The volume grows from 0.4 to 0.97 while the cards fall at an even pace until 0.494. The
        // softer burst at 0.62 then sounds like squaring the deck.
        for (var i = 0; i < 20; i++) cards.Noise(random.Near(2900, 0.15f), 0.018f, at: i * 0.026f, volume: 0.4f + 0.03f * i);
        return cards.Noise(1900, 0.05f, at: 0.62f).ToClip(0.36f);
    });
    /// <summary>
    /// The pitches are fixed here, so variation can come only from the Random that Voice hands on.
    /// </summary>
    public static ClipVariations Ahem { get; } = new(2, static random =>
        Voice(random, 0.7f, 1.5f, ("ae", 125, 115, 0.06f, 0), ("ee", 150, 118, 0.13f, 0.17f)).ToClip(0.36f));

    /// <summary>All sounds of this file, so that <see cref="Sounds.Prepare"/> can generate them in advance.</summary>
    public static IReadOnlyList<ClipVariations> Obstacles { get; } =
    [
        Trowel, BrickThud, Squawk, Beams, HollowKnock, Hup, Rubber, Hover, SuckedIn, TinHit, WhizzOff, BlowUp, BalloonSqueak, BrassBand,
        AirOut, Flapping, WeightOn, WeightOff, FallingWhistle, CannonThud, Quake, Blast, CellarOpens, CellarShuts, GasHiss, Cough, Snore,
        BubblePop, SoftPuff, LightsOut, Beat, Shuffle, Ahem,
    ];
}
