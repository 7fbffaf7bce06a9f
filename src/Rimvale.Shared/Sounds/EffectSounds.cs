/*
 * Creates sound effects from recipes that fill a SoundBuilder and turn it into a clip, and
 * provides the helpers that the recipes of both parts of the class share. Most recipes chain
 * tones, noise and ringing directly; loops place repeated hits by index or at random times. Speech
 * and animal calls go through Voice, which lets Add sing each syllable into the builder's samples,
 * while runs of notes go through Pluck. Filters and reverb work on what has been mixed so far, so
 * their place in a chain matters. The list near the end must stay below the properties it
 * collects, since static initializers run in textual order and would otherwise store null.
 */
namespace Rimvale.Shared;

/// <summary>
/// The sounds of the cards that don't change the hoop; things on the courts use some of them too. This file has the sounds of the cards
/// that affect balls, aiming, the clock, points or other cards.
/// </summary>
public static partial class EffectSounds
{
    /// <summary>
    /// Multiples of the base pitch given to Ring: a base of 560 gives partials at 560, about 1126,
    /// 1624 and 2464. The array is shared by many recipes, also in the other part of the class, and
    /// must not be written to, since that would change sounds generated later.
    /// </summary>
    internal static readonly float[] Bell = [1, 2.01f, 2.9f, 4.4f];
    /// <summary>
    /// Wider gaps than in Bell put more of the sound high up: a base of 2350 reaches about 15600
    /// with the last partial. A much higher base would push that partial out of hearing.
    /// </summary>
    static readonly float[] Glass = [1, 2.32f, 4.25f, 6.63f];

    // Sounds of the card "On Fire".
    public static ClipVariations Ignite { get; } = new(3, static random => new SoundBuilder(0.9f, random)
        .Tone(95, 0.3f, to: 48, bend: 0.1f).Noise(380, 0.45f, to: 1300, attack: 0.06f).Noise(2600, 0.5f, volume: 0.25f, attack: 0.1f)
        .Reverb(0.1f).ToClip(0.5f));
    /// <summary>
    /// The long hiss falls from 5200 to 2600, and the short low noise at the start marks the moment
    /// of contact.
    /// </summary>
    public static ClipVariations Hiss { get; } = new(2, static random => new SoundBuilder(1.1f, random)
        .Noise(5200, 0.8f, to: 2600, attack: 0.02f, volume: 0.8f).Noise(900, 0.12f, volume: 0.6f).Reverb(0.1f).ToClip(0.4f));
    /// <summary>
    /// Both syllables are pitched far below the high-pass at 700, so it weakens the fundamental and
    /// leaves mostly overtones, which makes the voice harsh and small.
    /// </summary>
    public static ClipVariations Caw { get; } = new(2, static random =>
        Voice(random, 0.8f, 3.5f, ("aa", 330, 290, 0.14f, 0), ("ae", 320, 250, 0.2f, 0.24f)).HighPass(700).ToClip(0.34f));

    // Sounds of the card "Rainbow".
    public static ClipVariations Harp { get; } = new(2, static random =>
        Pluck(random, ["c5", "d5", "e5", "g5", "a5", "c6", "d6", "e6"], 0.055f));
    public static ClipVariations Bleat { get; } = new(3, static random =>
    {
        // Calls Add in a loop instead of listing syllables for Voice, so it has to apply the drive
        // and reverb itself, after the last syllable.
        var bleat = new SoundBuilder(0.9f, random);
        // Drawn once, so that all six syllables belong to the same animal.
        var pitch = random.Near(360, 0.12f);
        // Odd syllables begin 5 % higher, and all end at 95 % of the pitch: 360 gives 360 to 342,
        // then 378 to 342. The start times are only 0.075 apart, so the syllables run into each
        // other and are heard as one trembling bleat.
        for (var i = 0; i < 6; i++) Add(bleat, random, "ee", pitch * (1 + 0.05f * (i % 2)), pitch * 0.95f, 0.06f, i * 0.075f);
        return bleat.Drive(1.5f).Reverb(0.1f).ToClip(0.3f);
    });

    // Sounds of the card "Rapid Fire".
    public static ClipVariations Toot { get; } = new(3, static random => new SoundBuilder(0.7f, random)
        .Tone(random.Near(620, 0.03f), 0.16f, attack: 0.02f, hold: 0.1f, bright: 0.8f, ratio: 2)
        .Tone(random.Near(780, 0.03f), 0.16f, volume: 0.8f, attack: 0.02f, hold: 0.1f, bright: 0.8f, ratio: 2)
        .Noise(3400, 0.22f, volume: 0.3f, attack: 0.03f).Reverb(0.15f).ToClip(0.3f));
    /// <summary>
    /// The low tone is the knock of the valve under the rising noise; it is much shorter, so it
    /// marks only the start of the puff.
    /// </summary>
    public static ClipVariations Steam { get; } = new(3, static random => new SoundBuilder(0.4f, random)
        .Noise(random.Near(1900, 0.1f), 0.22f, to: 4200, attack: 0.01f).Tone(170, 0.06f, to: 110, volume: 0.5f).ToClip(0.36f));
    /// <summary>
    /// Two pipes glide up together and keep nearly the same interval, 880 to 700 at first and 925
    /// to 740 at the end, about 1.25 both times. Changing one pitch alone would turn the chord
    /// sour.
    /// </summary>
    public static ClipVariations Whistle { get; } = new(1, static random => new SoundBuilder(1.7f, random)
        .Tone(700, 0.5f, to: 740, attack: 0.06f, hold: 0.6f, bright: 0.7f, ratio: 2)
        .Tone(880, 0.5f, to: 925, volume: 0.8f, attack: 0.06f, hold: 0.6f, bright: 0.7f, ratio: 2)
        .Noise(3600, 0.6f, volume: 0.25f, attack: 0.05f, hold: 0.5f).Reverb(0.25f, size: 1.6f).ToClip(0.32f));

    // Sounds of the card "Slow Delivery".
    public static ClipVariations CowBell { get; } = new(4, static random => new SoundBuilder(0.6f, random)
        .Ring(random.Near(560, 0.04f), 0.3f, Bell).Ring(random.Near(830, 0.04f), 0.2f, Bell, volume: 0.6f).Reverb(0.1f).ToClip(0.22f));
    /// <summary>
    /// The second syllable takes up the vowel and the pitch of 150 where the first leaves them, and
    /// starts at 0.34, before the first has faded. That makes one long call with a rise and a fall
    /// instead of two.
    /// </summary>
    public static ClipVariations Moo { get; } = new(2, static random =>
        Voice(random, 1.5f, 1.2f, ("uo", 118, 150, 0.35f, 0), ("ou", 150, 105, 0.7f, 0.34f)).LowPass(1500).ToClip(0.42f));

    // Sounds of the card "Flat Ball".
    public static ClipVariations Pfft { get; } = new(3, static random => new SoundBuilder(0.8f, random)
        .Noise(3600, 0.04f).Noise(random.Near(1500, 0.1f), 0.5f, to: 520, attack: 0.03f, narrowness: 1.6f)
        .Tone(190, 0.4f, to: 90, volume: 0.35f, attack: 0.04f, bright: 2).ToClip(0.42f));
    /// <summary>
    /// The tone at 0.28 is the gulp, placed where the rising noise is past its peak.
    /// </summary>
    public static ClipVariations Slurp { get; } = new(2,
        static random => new SoundBuilder(0.6f, random).Noise(500, 0.3f, to: 1900, attack: 0.1f, narrowness: 3)
            .Tone(240, 0.1f, to: 480, at: 0.28f).ToClip(0.36f));
    /// <summary>
    /// Two strokes 0.42 apart. The second is pitched a little higher, 560 to 980 after 520 to 900,
    /// as if the pressure had grown. Each stroke has a tone and a noise, which must start together.
    /// </summary>
    public static ClipVariations Pump { get; } = new(1, static random => new SoundBuilder(1.1f, random)
        .Tone(520, 0.14f, to: 900, bend: 0.12f, attack: 0.03f, bright: 0.8f).Noise(1400, 0.2f, volume: 0.4f, attack: 0.05f)
        .Tone(560, 0.14f, to: 980, bend: 0.12f, attack: 0.03f, at: 0.42f, bright: 0.8f)
        .Noise(1500, 0.2f, volume: 0.4f, attack: 0.05f, at: 0.42f).ToClip(0.3f));

    // Sounds of the card "Eagle Eye".
    public static ClipVariations EagleCry { get; } = new(2, static random => new SoundBuilder(1.4f, random)
        .Tone(2300, 0.55f, to: 1500, bend: 0.35f, attack: 0.04f, hold: 0.1f, bright: 0.5f, ratio: 1.5f)
        .Noise(2500, 0.4f, volume: 0.12f, to: 1700, attack: 0.04f).Reverb(0.35f, size: 1.8f).ToClip(0.26f));

    // Sounds of the card "Foggy Glasses".
    public static ClipVariations Soup { get; } = new(3,
        static random => new SoundBuilder(0.7f, random)
            .Noise(random.Near(700, 0.1f), 0.35f, to: 1500, attack: 0.12f, hold: 0.05f, narrowness: 4).ToClip(0.3f));
    /// <summary>
    /// The noise falls from 1100 to 700 with a soft attack, which sets this breath apart from the
    /// rising noise of Soup.
    /// </summary>
    public static ClipVariations Blow { get; } = new(2, static random =>
        new SoundBuilder(0.6f, random).Noise(1100, 0.35f, to: 700, attack: 0.08f).ToClip(0.3f));
    public static ClipVariations Ping { get; } = new(1, static random =>
        new SoundBuilder(1, random).Ring(2350, 0.7f, Glass).Reverb(0.2f).ToClip(0.3f));

    // Sounds of the card "Double Score".
    public static ClipVariations SignUp { get; } = new(1, static random => new SoundBuilder(1.1f, random).Noise(1700, 0.03f)
        .Ring(1320, 0.6f, Bell, at: 0.08f).Ring(1980, 0.6f, Bell, volume: 0.6f, at: 0.16f).Reverb(0.15f).ToClip(0.36f));
    public static ClipVariations SignOff { get; } = new(1, static random =>
        new SoundBuilder(0.3f, random).Noise(1900, 0.02f).Noise(900, 0.03f, at: 0.07f).ToClip(0.36f));
    /// <summary>
    /// Uses the same helper as the harp but with four notes 0.05 apart, so the last one already
    /// starts at 0.15.
    /// </summary>
    public static ClipVariations Again { get; } = new(2, static random => Pluck(random, ["g5", "b5", "d6", "g6"], 0.05f));

    // Sounds of the card "Time Thief".
    public static ClipVariations Crunch { get; } = new(2, static random =>
    {
        // The loop's five bites get quieter, from 1 down to 0.52, and start until 0.18. The glass
        // ring has no start time, so it sounds with the first bite.
        var crunch = new SoundBuilder(0.6f, random);
        for (var i = 0; i < 5; i++) crunch.Noise(random.Near(2100, 0.3f), 0.05f, at: i * 0.045f, volume: 1 - 0.12f * i);
        return crunch.Ring(900, 0.2f, Glass, volume: 0.4f).ToClip(0.5f);
    });
    /// <summary>
    /// All pitches lie below the high-pass at 900, so mainly the overtones remain. The third
    /// syllable is the longest and the only one that falls, which ends the cry.
    /// </summary>
    public static ClipVariations Screech { get; } = new(2,
        static random => Voice(random, 1.2f, 4, ("ia", 520, 640, 0.2f, 0), ("ia", 560, 600, 0.16f, 0.28f), ("ie", 580, 480, 0.26f, 0.5f))
            .HighPass(900).ToClip(0.34f));

    // Sounds of the card "Freezer".
    public static ClipVariations Frost { get; } = new(3, static random =>
    {
        var frost = new SoundBuilder(0.8f, random);
        // Pitch and start time are both random, so the crystals come in no order and may coincide.
        // The latest start of 0.35 leaves room in the builder of 0.8 for the ring to fade.
        for (var i = 0; i < 9; i++) frost.Ring(random.Between(1800, 4200), 0.16f, Glass, volume: 0.5f, at: random.Between(0, 0.35f));
        return frost.Noise(5200, 0.35f, volume: 0.3f, attack: 0.1f).Reverb(0.15f).ToClip(0.36f);
    });
    public static ClipVariations IceCrack { get; } = new(2, static random => new SoundBuilder(0.5f, random).Noise(2700, 0.03f)
        .Noise(1600, 0.05f, at: 0.06f).Ring(1900, 0.25f, Glass, volume: 0.5f).ToClip(0.42f));
    public static ClipVariations Shatter { get; } = new(2, static random =>
    {
        // The noise at 0 is the blow itself; without it, the pieces would have no common
        // beginning, because their start times are random.
        var pieces = new SoundBuilder(1.1f, random).Noise(3400, 0.12f);
        // Pieces start within the first 0.4 of 1.1, so that even the last one can ring out.
        for (var i = 0; i < 14; i++) pieces.Ring(random.Between(1500, 5200), 0.25f, Glass, volume: 0.6f, at: random.Between(0, 0.4f));
        return pieces.Reverb(0.15f).ToClip(0.45f);
    });

    // Sounds of the card "Guard Dog".
    public static ClipVariations Bark { get; } = new(3,
        static random =>
            Voice(random, 0.8f, 2.5f, ("ao", random.Near(300, 0.05f), 170, 0.09f, 0), ("ao", random.Near(320, 0.05f), 165, 0.1f, 0.24f))
                .ToClip(0.5f));
    public static ClipVariations Patter { get; } = new(2, static random =>
    {
        // Eleven steps 0.1 apart reach 1.0, which leaves 0.3 for the end. The pitch alternates
        // between about 420 and 350, so the ear hears different paws instead of one repeated tap.
        var feet = new SoundBuilder(1.3f, random);
        for (var i = 0; i < 11; i++)
            feet.Tone(random.Near(i % 2 == 0 ? 420 : 350, 0.05f), 0.03f, at: i * 0.1f).Noise(1600, 0.015f, volume: 0.5f, at: i * 0.1f);
        return feet.ToClip(0.26f);
    });

    // Sounds of the card "Fast Forward".
    public static ClipVariations Squeak { get; } = new(5, static random => new SoundBuilder(0.35f, random)
        .Tone(random.Near(2300, 0.15f), 0.05f, to: 3100, attack: 0.01f)
        .Tone(random.Near(2500, 0.15f), 0.06f, to: 2000, at: 0.1f, attack: 0.01f).ToClip(0.16f));
    public static ClipVariations Whirr { get; } = new(1, static random =>
    {
        var wheel = new SoundBuilder(1.2f, random);
        // The centre of the noise climbs by 40 a click, from 1900 to 2820, so the wheel seems to
        // speed up although the clicks stay 0.045 apart.
        for (var i = 0; i < 24; i++) wheel.Noise(1900 + 40 * i, 0.02f, volume: 0.6f, at: i * 0.045f);
        return wheel.ToClip(0.18f);
    });

    // Sounds of other cards, most of which change rules or points.
    public static ClipVariations Pop { get; } = new(3,
        static random => new SoundBuilder(0.3f, random).Tone(random.Near(300, 0.06f), 0.07f, to: 720, bend: 0.03f)
            .Noise(1500, 0.03f, volume: 0.4f).ToClip(0.4f));
    public static ClipVariations Ding { get; } = new(2, static random =>
        new SoundBuilder(1, random).Ring(1760, 0.7f, Bell).Reverb(0.15f).ToClip(0.34f));
    /// <summary>
    /// The slow bend, the high brightness and the ratio of 1.5 give the tone its rough, woody
    /// strain. The narrow noise beneath it adds friction.
    /// </summary>
    public static ClipVariations Creak { get; } = new(2,
        static random => new SoundBuilder(1, random)
            .Tone(210, 0.5f, to: 320, bend: 0.3f, attack: 0.1f, bright: 4, ratio: 1.5f, volume: 0.6f)
            .Noise(1200, 0.4f, volume: 0.3f, attack: 0.1f, narrowness: 5).ToClip(0.28f));
    public static ClipVariations Knock { get; } = new(4,
        static random => new SoundBuilder(0.3f, random).Tone(random.Near(210, 0.08f), 0.08f, to: 150)
            .Noise(random.Near(1100, 0.1f), 0.03f, volume: 0.6f).ToClip(0.45f));
    public static ClipVariations Flap { get; } = new(3, static random =>
    {
        // Four beats start at 0, 0.13, 0.26 and 0.39, and each gets its own pitch, so the wings
        // don't sound mechanical.
        var wings = new SoundBuilder(0.8f, random);
        for (var i = 0; i < 4; i++) wings.Noise(random.Near(600, 0.1f), 0.07f, at: i * 0.13f, attack: 0.02f);
        return wings.ToClip(0.42f);
    });
    public static ClipVariations Whoosh { get; } = new(2, static random =>
        new SoundBuilder(0.5f, random).Noise(600, 0.2f, to: 3800, attack: 0.12f).ToClip(0.4f));
    public static ClipVariations Boing { get; } = new(3, static random =>
    {
        // The glides swing between 190 and 300, each starting at the pitch the one before was
        // heading for. The volume shrinks by 0.7 a swing: 1, 0.7, 0.49 and so on to about 0.17,
        // like a spring coming to rest.
        var spring = new SoundBuilder(0.8f, random);
        for (var i = 0; i < 6; i++)
            spring.Tone(i % 2 == 0 ? 190 : 300, 0.1f, volume: MathF.Pow(0.7f, i), to: i % 2 == 0 ? 300 : 190, bend: 0.05f, attack: 0.01f,
                at: i * 0.06f, bright: 1.2f, ratio: 2);
        return spring.ToClip(0.45f);
    });
    public static ClipVariations Polish { get; } = new(1, static random =>
    {
        // Strokes alternate between rising from 1500 to 1900 and falling from 1250 to 1000, the
        // two directions of rubbing.
        var cloth = new SoundBuilder(1, random);
        for (var i = 0; i < 4; i++)
            cloth.Tone(i % 2 == 0 ? 1500 : 1250, 0.09f, to: i % 2 == 0 ? 1900 : 1000, attack: 0.03f, bright: 0.8f,
                at: i * 0.19f, volume: 0.6f);
        return cloth.ToClip(0.2f);
    });
    /// <summary>
    /// Each click is a little lower than the one before, and the last is longer, which closes the
    /// phrase.
    /// </summary>
    public static ClipVariations TutTut { get; } = new(2, static random => new SoundBuilder(0.6f, random).Noise(2500, 0.03f, narrowness: 3)
        .Noise(2300, 0.03f, at: 0.2f, narrowness: 3).Noise(2100, 0.04f, at: 0.4f, narrowness: 3).ToClip(0.5f));
    public static ClipVariations Thud { get; } = new(2, static random => new SoundBuilder(0.8f, random).Tone(90, 0.3f, to: 42, bend: 0.06f)
        .Noise(500, 0.07f, volume: 0.6f).Ring(420, 0.3f, Bell, volume: 0.3f).Reverb(0.12f).ToClip(0.55f));
    public static ClipVariations Chain { get; } = new(1, static random =>
    {
        var chain = new SoundBuilder(0.9f, random);
        // The starts are even, and only the pitch of each link varies. At 0.07 a link rings
        // slightly longer than the gap of 0.06, so the chain has no holes.
        for (var i = 0; i < 10; i++) chain.Ring(random.Near(1300, 0.2f), 0.07f, Bell, at: i * 0.06f);
        return chain.ToClip(0.48f);
    });
    public static ClipVariations Ratchet { get; } = new(2, static random =>
    {
        var ratchet = new SoundBuilder(0.6f, random);
        // The pitch climbs from 400 to 550 in seven steps, as if something were being tightened.
        // Tone and noise share the start time, so that each pair is heard as one click.
        for (var i = 0; i < 7; i++) ratchet.Tone(400 + 25 * i, 0.02f, at: i * 0.055f).Noise(1700, 0.015f, at: i * 0.055f);
        return ratchet.ToClip(0.5f);
    });
    public static ClipVariations PopPop { get; } = new(2, static random =>
    {
        var corn = new SoundBuilder(0.7f, random);
        // Start times are random up to 0.4, so pops may cluster or overlap, unlike the even clicks
        // of Ratchet.
        for (var i = 0; i < 7; i++) corn.Tone(random.Near(700, 0.3f), 0.03f, to: 1300, at: random.Between(0, 0.4f));
        return corn.ToClip(0.32f);
    });
    /// <summary>
    /// With 0.11 between notes the run is twice as slow as the harp, and Pluck makes the builder 5
    /// * 0.11 + 1.2 = 1.75 long.
    /// </summary>
    public static ClipVariations Chimes { get; } = new(1, static random => Pluck(random, ["e6", "g6", "b6", "d7", "g7"], 0.11f));
    public static ClipVariations Flip { get; } = new(4, static random => new SoundBuilder(0.25f, random)
        .Noise(random.Near(2300, 0.1f), 0.05f, to: 3600, attack: 0.01f).Tone(260, 0.03f, volume: 0.4f, at: 0.05f).ToClip(0.46f));
    public static ClipVariations Collapse { get; } = new(2, static random =>
    {
        var fall = new SoundBuilder(0.9f, random);
        // Pieces are placed at random up to 0.45, half of the builder, so the clatter ends before
        // the clip does.
        for (var i = 0; i < 12; i++) fall.Noise(random.Near(2200, 0.3f), 0.04f, at: random.Between(0, 0.45f));
        return fall.ToClip(0.52f);
    });
    public static ClipVariations Rumble { get; } = new(2,
        static random => new SoundBuilder(1.1f, random).Noise(120, 0.7f, attack: 0.2f, narrowness: 2)
            .Tone(55, 0.6f, attack: 0.2f, volume: 0.7f).ToClip(0.42f));
    /// <summary>
    /// Three drops 0.22 apart, each starting and ending lower than the one before. Each glides
    /// upwards, which is what makes a short tone sound like water.
    /// </summary>
    public static ClipVariations Drip { get; } = new(2,
        static random => new SoundBuilder(0.7f, random).Tone(700, 0.05f, to: 1300, bend: 0.03f)
            .Tone(620, 0.05f, to: 1150, bend: 0.03f, at: 0.22f).Tone(560, 0.05f, to: 1000, bend: 0.03f, at: 0.44f).ToClip(0.3f));
    public static ClipVariations Burst { get; } = new(1, static random =>
        new SoundBuilder(0.9f, random).Tone(110, 0.25f, to: 50).Noise(900, 0.35f, to: 3200, volume: 0.8f).Reverb(0.15f).ToClip(0.48f));
    /// <summary>
    /// The bite closes in three quick steps at 0, 0.02 and 0.09; wider gaps would be heard as
    /// separate hits.
    /// </summary>
    public static ClipVariations Chomp { get; } = new(3,
        static random => new SoundBuilder(0.4f, random).Noise(random.Near(1300, 0.1f), 0.05f).Tone(170, 0.08f, to: 90, at: 0.02f)
            .Noise(2400, 0.04f, at: 0.09f, volume: 0.6f).ToClip(0.5f));
    /// <summary>
    /// Built like Moo, with a rise and then an overlapping fall, but at 60 to 95 and with a lower
    /// low-pass, so that it growls.
    /// </summary>
    public static ClipVariations Hunger { get; } = new(2, static random =>
        Voice(random, 1, 1.5f, ("uo", 70, 95, 0.3f, 0), ("ou", 90, 60, 0.4f, 0.28f)).LowPass(900).ToClip(0.38f));

    /// <summary>All sounds of this file, so that <see cref="Sounds.Prepare"/> can generate them in advance.</summary>
    public static IReadOnlyList<ClipVariations> All { get; } =
    [
        Ignite, Hiss, Caw, Harp, Bleat, Toot, Steam, Whistle, CowBell, Moo, Pfft, Slurp, Pump, EagleCry, Soup,
        Blow, Ping, SignUp, SignOff, Again, Crunch, Screech, Frost, IceCrack, Shatter, Bark, Patter, Squeak, Whirr, Pop, Ding, Creak,
        Knock, Flap, Whoosh, Boing, Polish, TutTut, Thud, Chain, Ratchet, PopPop, Chimes, Flip, Collapse,
        Rumble, Drip, Burst, Chomp, Hunger,
    ];

    /// <summary>
    /// Returns the voice of a person or an animal. Each syllable has two vowels, the pitches at which it begins and ends, a length and a
    /// start time.
    /// </summary>
    internal static SoundBuilder Voice(Random random, float length, float drive,
        params ReadOnlySpan<(string Vowels, float Pitch, float To, float Length, float At)> syllables)
    {
        // The length has to cover the start of the last syllable and its fading, since the builder
        // isn't sized from the syllables. Voice returns the builder and not a clip, so callers can
        // still filter it or add to it.
        var voice = new SoundBuilder(length, random);
        foreach (var (vowels, pitch, to, seconds, at) in syllables) Add(voice, random, vowels, pitch, to, seconds, at);
        // The drive follows all syllables, so that overlapping ones are distorted together, and
        // precedes the reverb, so that the echo itself stays undistorted.
        return voice.Drive(drive).Reverb(0.15f);
    }

    /// <summary>
    /// Sings one syllable into the builder's samples, starting at the sample index that the start
    /// time gives, rounded down. The envelope scales with the length except for the fixed attack:
    /// 0.35 gives 0.02 of attack and 0.21 of hold. The string needs at least two letters, the
    /// vowels at the beginning and the end, or the index throws; repeating a letter keeps the vowel
    /// still. Each syllable gets a new Throat, so no state carries over from the one before.
    /// </summary>
    static void Add(SoundBuilder voice, Random random, string vowels, float pitch, float to, float length, float at) =>
        new Throat().Call(voice.Samples, random, (int)(at * SoundBuilder.Rate), new(length * 0.6f, attack: 0.02f, hold: length * 0.6f), 1,
            pitch, to, vowels[0], vowels[1]);

    /// <summary>
    /// Plays the notes one after another and lets them ring into each other. The caller chooses the
    /// notes and the time between them, and the rest of the sound is the same for harp, chimes and
    /// the like.
    /// </summary>
    static Clip Pluck(Random random, string[] notes, float every)
    {
        // The last note starts one step before notes.Length * every, so at least 1.2 remains for
        // its fading of 0.8 and the reverb. Eight notes at 0.055 give 1.64, with the last starting
        // at 0.385.
        var harp = new SoundBuilder(notes.Length * every + 1.2f, random);
        // Each note is 0.05 louder than the one before, so the run swells towards its end: eight
        // notes go from 0.6 to 0.95. Long runs would grow well past 1.
        for (var i = 0; i < notes.Length; i++)
            harp.Tone(Notes.Pitch(notes[i]), 0.8f, volume: 0.6f + 0.05f * i, at: i * every, bright: 0.5f, ratio: 2);
        return harp.Reverb(0.25f, size: 1.4f).ToClip(0.3f);
    }
}
