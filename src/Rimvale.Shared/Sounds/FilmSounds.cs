/*
 * Builds the music and sound effects of the short films from code, without audio files. Each
 * property is set once, when the class is initialized, to a ClipVariations that pairs a count with
 * a lambda. The lambda adds tones, noises and rings to a SoundBuilder, or starts from
 * EffectSounds.Voice, and ends with ToClip. The music goes through Tune, which turns a tempo and
 * two strings of notes into such a lambda. Times and lengths are in seconds, except in the melody
 * strings, which count beats.
 */
namespace Rimvale.Shared;

/// <summary>
/// The sounds of the game's short films, such as those that players watch for a reward. Sounds that last for a whole scene begin and end
/// softly.
/// </summary>
public static class FilmSounds
{
    /// <summary>
    /// Shared by Pick, Click and Bonk, so a change here alters the timbre of all three. Static
    /// initializers run from top to bottom, so it is filled before the properties below are set.
    /// </summary>
    static readonly float[] Wood = [1, 2.7f, 4.1f];

    // The music of the films. Each tune is only as long as its scene needs.
    public static ClipVariations Miners { get; } = Tune(124, "g3 g3 d4 g3 c4 c4 d4 g3",
        "g4:.5 b4:.5 d5:.5 b4:.5 c5:.5 e5:.5 g5:1 e5:.5 c5:.5 b4:.5 d5:.5 a4:.5 f#4:.5 g4:1");
    /// <summary>
    /// The bass has 20 beats and the melody 19, so the bass sets the length: 20 * 60 / 138 + 0.8,
    /// about 9.5 seconds.
    /// </summary>
    public static ClipVariations Accordion { get; } = Tune(
        138, "c3 g3 c3 g3 f3 c4 g3 d4 c3 g3 c3 g3 f3 g3 c3 c3 c3 g3 c3 g3",
        "e5:.5 f5:.5 g5:1 g5:1 a5:.5 g5:.5 f5:1 a5:1 g5:.5 f5:.5 e5:1 e5:.5 f5:.5 g5:1 c6:1 b5:.5 a5:.5 g5:1 d5:1 e5:.5 d5:.5 c5:2 e5:.5 g5:.5 c6:1", isReed: true);
    public static ClipVariations Rainy { get; } = Tune(92, "a3 e4 a3 e4 d4 a3 e4", "-:1 c5:.5 b4:.5 a4:1 -:1 e4:.5 f4:.5 e4:1");
    public static ClipVariations Sunny { get; } = Tune(126, "c4 g3 c4 g3 f3 c4 g3 c4",
        "g5:.5 e5:.5 c5:.5 e5:.5 g5:1 a5:.5 g5:.5 f5:.5 a5:.5 c6:1 b5:.5 d6:.5 c6:1");
    public static ClipVariations Show { get; } = Tune(112, "f3 c4", "a5:.5 c6:.5 f6:1");
    /// <summary>
    /// Here the melody outlasts the bass, with 6.5 beats against 6, so it sets the length: 6.5 * 60
    /// / 78 + 0.8 = 5.8 seconds.
    /// </summary>
    public static ClipVariations Lullaby { get; } = Tune(78, "f3 c4 f3 c4 bb3 f3", "a4:1 c5:.5 a4:.5 f4:1 g4:.5 a4:.5 bb4:1 a4:1.5");
    public static ClipVariations Starry { get; } = Tune(84, "e3 b3", "b4:.5 e5:.5 g5:1");
    public static ClipVariations Shrug { get; } = Tune(112, "e3 b3 e3", "e5:.5 -:.5 d#5:.5 e5:.5 -:.25 e4:.5");

    public static ClipVariations Pick { get; } = new(4, static random => new SoundBuilder(0.4f, random)
        .Ring(random.Near(620, 0.05f), 0.12f, Wood).Noise(1500, 0.04f).Tone(110, 0.1f, to: 70).LowPass(900).Reverb(0.2f).ToClip(0.4f));
    public static ClipVariations Click { get; } = new(1, static random => new SoundBuilder(0.3f, random).Noise(2900, 0.012f)
        .Noise(1700, 0.02f, at: 0.05f).Ring(2300, 0.14f, Wood, volume: 0.3f, at: 0.05f).ToClip(0.35f));
    public static ClipVariations Munch { get; } = new(5, static random => new SoundBuilder(0.22f, random)
        .Noise(random.Near(1500, 0.2f), 0.05f, attack: 0.008f).Noise(random.Near(700, 0.2f), 0.07f, at: 0.03f)
        .Tone(random.Near(190, 0.1f), 0.05f, to: 120, volume: 0.4f).ToClip(0.26f));

    /// <summary>
    /// Three swells start at 0, 2.6 and 5.3 seconds. Their long attacks make each one rise slowly,
    /// and the uneven gaps and pitches keep them from sounding like one repeated wave.
    /// </summary>
    public static ClipVariations Waves { get; } = new(1, static random => new SoundBuilder(8, random)
        .Noise(420, 1.2f, to: 900, attack: 1.4f, narrowness: 1.2f).Noise(380, 1.6f, to: 800, attack: 1.5f, at: 2.6f, narrowness: 1.2f)
        .Noise(400, 1.4f, to: 850, attack: 1.3f, at: 5.3f, narrowness: 1.2f)
        .LowPass(2200).ToClip(0.2f));
    public static ClipVariations Beam { get; } = new(1, static random => new SoundBuilder(0.9f, random)
        .Tone(98, 0.3f, to: 131, bend: 0.3f, attack: 0.24f, bright: 2.2f, ratio: 2).Noise(700, 0.3f, to: 1900, attack: 0.22f, volume: 0.35f)
        .LowPass(2600).ToClip(0.34f));
    public static ClipVariations Flop { get; } = new(2, static random =>
        new SoundBuilder(0.6f, random).Noise(420, 0.16f, to: 260, attack: 0.01f).Tone(130, 0.1f, to: 70, volume: 0.5f).ToClip(0.42f));
    /// <summary>
    /// The two takes differ on purpose: take 0 is dull, quiet and full of echo, as if far away,
    /// while take 1 is bright, loud and close. A third take would get the values of take 1.
    /// </summary>
    public static ClipVariations Horn { get; } = new(2, static (random, take) => new SoundBuilder(1.5f, random)
        .Tone(92, 0.25f, attack: 0.08f, hold: 0.55f, bright: 2.4f)
        .Tone(138.6f, 0.25f, volume: 0.7f, attack: 0.08f, hold: 0.55f, bright: 2.4f)
        .LowPass(take == 0 ? 420 : 2200).Reverb(take == 0 ? 0.7f : 0.25f, size: 1.8f).ToClip(take == 0 ? 0.26f : 0.52f));
    public static ClipVariations Bonk { get; } = new(1, static random => new SoundBuilder(1.1f, random)
        .Ring(205, 0.45f, Wood).Tone(84, 0.3f, to: 48).Noise(950, 0.04f).Tone(310, 0.3f, to: 205, bend: 0.16f, volume: 0.35f, at: 0.02f)
        .Reverb(0.3f, size: 1.4f).ToClip(0.62f));

    /// <summary>A very small engine that passes at a very high speed.</summary>
    public static ClipVariations Racer { get; } = new(1, static random =>
    {
        // Each gear starts 0.04 to 0.06 seconds after the previous one ends, which makes the gear
        // changes audible. The first three rise in pitch, and the last falls from 430 to 250 as
        // the engine moves away.
        var racer = new SoundBuilder(2.1f, random);
        (float From, float To, float At, float Length)[] gears =
            [(190, 330, 0, 0.3f), (230, 400, 0.34f, 0.34f), (290, 470, 0.74f, 0.4f), (430, 250, 1.2f, 0.5f)];
        // Attack and hold together end 0.04 seconds before the gear does, so that the tone can
        // begin to fade. A gear must be longer than 0.06 seconds, or its hold would be negative.
        foreach (var (from, to, at, length) in gears)
            racer.Tone(from, 0.12f, to: to, bend: length, attack: 0.02f, hold: length - 0.06f, at: at, bright: 3.4f, ratio: 0.5f);
        return racer.LowPass(3200).ToClip(0.28f);
    });

    public static ClipVariations Rain { get; } = new(1, static random =>
    {
        // The drops follow at random gaps of 0.02 to 0.09 seconds. The factor Math.Min(1, 5 - at)
        // fades them after second 4, for example to half at 4.5. The loop must end before second
        // 5, where the factor would reach zero and then turn negative.
        var rain = new SoundBuilder(5.2f, random).Noise(3600, 1.2f, attack: 0.2f, hold: 3.6f, volume: 0.16f);
        // Drops that fall on cloth.
        for (var at = 0.05f; at < 4.6f; at += random.Between(0.02f, 0.09f))
            rain.Tone(random.Between(230, 420), 0.03f, to: 180, at: at, volume: random.Between(0.15f, 0.6f) * Math.Min(1, 5 - at));
        return rain.ToClip(0.22f);
    });
    /// <summary>
    /// The pitch climbs with the take: 620 to 1250 for take 0, 750 to 1510 for take 1 and 880 to
    /// 1770 for take 2.
    /// </summary>
    public static ClipVariations Plip { get; } = new(3, static (random, take) =>
        new SoundBuilder(0.4f, random).Tone(620 + 130 * take, 0.06f, to: 1250 + 260 * take, bend: 0.03f).Reverb(0.2f).ToClip(0.42f));
    public static ClipVariations Quack { get; } = new(3, static random =>
        EffectSounds.Voice(random, 0.5f, 3.2f, ("ea", random.Near(340, 0.06f), 255, 0.13f, 0.01f)).HighPass(480).ToClip(0.42f));
    public static ClipVariations Hop { get; } = new(1, static random => new SoundBuilder(1.1f, random)
        .Tone(420, 0.2f, to: 1350, bend: 0.5f, attack: 0.03f, hold: 0.4f, bright: 0.15f, ratio: 2)
        .Noise(900, 0.2f, to: 2400, attack: 0.05f, hold: 0.3f, volume: 0.05f, narrowness: 2).ToClip(0.24f));
    public static ClipVariations Splash { get; } = new(1, static random =>
    {
        var splash = new SoundBuilder(1.2f, random).Noise(700, 0.4f, to: 2600, attack: 0.02f).Tone(140, 0.2f, to: 60);
        // Nine droplets fall back at random moments after the first impact, the latest at 0.75
        // seconds, which leaves them time to fade within the 1.2 seconds.
        for (var i = 0; i < 9; i++)
            splash.Tone(random.Between(500, 1000), 0.04f, to: random.Between(1100, 2000), at: random.Between(0.2f, 0.75f), volume: 0.3f);
        return splash.ToClip(0.46f);
    });

    /// <summary>A duck that hums in its bath.</summary>
    public static ClipVariations Humming { get; } = new(1, static random => EffectSounds.Voice(
        random, 2.6f, 1.6f, ("ue", 392, 392, 0.16f, 0), ("ue", 494, 494, 0.16f, 0.3f), ("ue", 587, 587, 0.3f, 0.6f),
        ("ue", 494, 494, 0.16f, 1.1f), ("ea", 587, 440, 0.22f, 1.45f)).HighPass(300).ToClip(0.22f));

    public static ClipVariations Poff { get; } = new(3,
        static random => new SoundBuilder(0.7f, random).Noise(random.Near(300, 0.1f), 0.22f, to: 620, attack: 0.012f)
            .Noise(2600, 0.3f, volume: 0.12f, attack: 0.05f).Tone(105, 0.12f, to: 62, volume: 0.6f).ToClip(0.46f));
    public static ClipVariations Purr { get; } = new(1, static random =>
    {
        var purr = new SoundBuilder(4.8f, random);
        // Four breaths start 1.15 seconds apart, alternately higher and lower. Each has 24 pulses
        // over about 0.97 seconds, which leaves a short pause. The sine makes a breath swell and
        // fade: the volume is about 0.13 at the first and last pulse and almost 1 in the middle.
        // Using i + 1 and 25 keeps both ends above zero.
        for (var breath = 0; breath < 4; breath++)
            for (var i = 0; i < 24; i++)
                purr.Noise(breath % 2 == 0 ? 210 : 170, 0.028f, at: 0.1f + breath * 1.15f + i * 0.042f, attack: 0.008f,
                    volume: MathF.Sin((i + 1) / 25f * MathF.PI))
                    .Tone(58, 0.03f, at: 0.1f + breath * 1.15f + i * 0.042f, attack: 0.008f, bright: 1.5f,
                        volume: 0.5f * MathF.Sin((i + 1) / 25f * MathF.PI));
        return purr.LowPass(900).ToClip(0.34f);
    });
    public static ClipVariations Crickets { get; } = new(1, static random =>
    {
        var night = new SoundBuilder(2.8f, random);
        // Two crickets seem to take turns: even chirps are higher and loud, odd ones lower and
        // half as loud. Each chirp is three quick pulses.
        for (var chirp = 0; chirp < 5; chirp++)
            for (var i = 0; i < 3; i++)
                night.Tone(chirp % 2 == 0 ? 4100 : 3650, 0.035f, at: 0.1f + chirp * 0.5f + i * 0.055f, attack: 0.012f,
                    volume: chirp % 2 == 0 ? 1 : 0.5f);
        return night.ToClip(0.09f);
    });

    public static ClipVariations Wind { get; } = new(1, static random => new SoundBuilder(3.4f, random)
        .Noise(380, 1.1f, to: 640, attack: 0.9f, hold: 0.6f, narrowness: 6)
        .Noise(820, 0.9f, to: 610, attack: 1.2f, hold: 0.3f, narrowness: 8, volume: 0.4f).ToClip(0.2f));
    public static ClipVariations Hoo { get; } = new(2, static random =>
        EffectSounds.Voice(random, 1, 1.1f, ("uu", 330, 345, 0.1f, 0), ("uo", 350, 460, 0.26f, 0.2f)).LowPass(1300).ToClip(0.36f));
    public static ClipVariations Drums { get; } = new(1, static random =>
    {
        // The gap is added before it shrinks, so the beats fall at 0.02, 0.28, 0.50 and so on,
        // eight in all. Since the gaps shrink by a constant factor, at can't pass 0.02 + 0.26 / (1
        // - 0.84), about 1.65. A loop limit above that would never be reached.
        var drums = new SoundBuilder(1.6f, random);
        // The drums come closer: the beats get louder and follow each other faster.
        for (var (at, gap, volume) = (0.02f, 0.26f, 0.35f); at < 1.2f; at += gap, gap *= 0.84f, volume += 0.08f)
            drums.Tone(92, 0.16f, to: 54, at: at, volume: volume).Noise(260, 0.05f, at: at, volume: volume);
        return drums.Reverb(0.3f, size: 1.6f).ToClip(0.5f);
    });
    public static ClipVariations Flutter { get; } = new(1, static random =>
    {
        var wings = new SoundBuilder(1.5f, random);
        // The sine lets the wing beats swell from about 0.14 to full volume and back. The last one
        // starts at 1.26 seconds.
        for (var i = 0; i < 22; i++)
            wings.Noise(random.Near(2300, 0.1f), 0.02f, at: i * 0.06f, attack: 0.008f, volume: MathF.Sin((i + 1) / 23f * MathF.PI));
        return wings.ToClip(0.16f);
    });

    /// <summary>
    /// Returns a melody over a bass note on each beat. It is played on an accordion if isReed is true, and otherwise on wooden bars.
    /// </summary>
    static ClipVariations Tune(float tempo, string bass, string melody, bool isReed = false) => new(1, random =>
    {
        var beat = 60 / tempo;
        // Every bass note lasts exactly one beat, so its index is also its beat. The names must be
        // separated by single spaces, because Split would return an empty name between two.
        var roots = bass.Split(' ');
        // The array allows both the look at the last note below and the loop over the melody. The
        // melody needs at least one note, or notes[^1] throws.
        var notes = Part.Read(melody.Split(' ')).ToArray();
        // The longer of the two voices sets the length, and the extra 0.8 seconds leave room for
        // the last notes and the reverb to fade.
        var tune = new SoundBuilder(Math.Max(roots.Length, notes[^1].At + notes[^1].Beats) * beat + 0.8f, random);
        for (var i = 0; i < roots.Length; i++)
        {
            var (root, at) = (Notes.Pitch(roots[i]), i * beat);
            // The chord below uses 2.52 and 3 times the root, a major third and a fifth one octave
            // up, so every root gets a major chord. For c3, about 131 Hz, these are about 330 and
            // 392 Hz.
            tune.Tone(root, beat * 0.5f, volume: 0.55f, attack: 0.008f, at: at, bright: isReed ? 1.4f : 0.6f);
            // The accordion answers each bass note with a chord, as in "oom-pah".
            if (isReed)
                tune.Tone(root * 2.52f, 0.08f, volume: 0.22f, attack: 0.01f, at: at + beat / 2, bright: 1.2f)
                    .Tone(root * 3, 0.08f, volume: 0.22f, attack: 0.01f, at: at + beat / 2, bright: 1.2f);
        }
        foreach (var (start, pitch, beats) in notes)
        {
            var (at, length) = (start * beat, beats * beat);
            // Short notes still ring for at least 0.4 seconds on the wooden bars: half a beat at
            // tempo 124 is only 0.24 seconds. The reeds instead hold for 75% of the note, which
            // separates repeated notes.
            if (!isReed) tune.Add(BoardSounds.Mallet(random, pitch, Math.Max(0.4f, length)), at, 0.6f);
            // Two reeds that are slightly out of tune make the sound of an accordion.
            else
                tune.Tone(pitch, 0.08f, volume: 0.3f, attack: 0.025f, hold: length * 0.75f, at: at, bright: 1.3f, ratio: 2)
                    .Tone(pitch * 1.006f, 0.08f, volume: 0.3f, attack: 0.025f, hold: length * 0.75f, at: at, bright: 1.3f, ratio: 2);
        }
        return tune.LowPass(5200).Reverb(0.16f).ToClip(0.34f);
    });
}
