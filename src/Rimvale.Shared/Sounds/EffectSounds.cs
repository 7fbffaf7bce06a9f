namespace Rimvale.Shared;

/// <summary>What is heard of the cards that work on balls, aim, clock and hand.</summary>
public static partial class EffectSounds
{
    internal static readonly float[] Bell = [1, 2.01f, 2.9f, 4.4f];
    static readonly float[] Glass = [1, 2.32f, 4.25f, 6.63f];

    // On Fire.
    public static Takes Ignite { get; } = new(3, static dice => new Tape(0.9f, dice)
        .Tone(95, 0.3f, to: 48, bend: 0.1f).Noise(380, 0.45f, to: 1300, attack: 0.06f).Noise(2600, 0.5f, volume: 0.25f, attack: 0.1f).Room(0.1f).ToClip(0.5f));
    public static Takes Hiss { get; } = new(2, static dice => new Tape(1.1f, dice)
        .Noise(5200, 0.8f, to: 2600, attack: 0.02f, volume: 0.8f).Noise(900, 0.12f, volume: 0.6f).Room(0.1f).ToClip(0.4f));
    public static Takes Caw { get; } = new(2, static dice => Voice(dice, 0.8f, 3.5f, ("aa", 330, 290, 0.14f, 0), ("ae", 320, 250, 0.2f, 0.24f)).Above(700).ToClip(0.34f));

    // Rainbow.
    public static Takes Harp { get; } = new(2, static dice => Pluck(dice, ["c5", "d5", "e5", "g5", "a5", "c6", "d6", "e6"], 0.055f));
    public static Takes Bleat { get; } = new(3, static dice =>
    {
        var bleat = new Tape(0.9f, dice);
        var pitch = dice.Near(360, 0.12f);
        for (var i = 0; i < 6; i++) Add(bleat, dice, "ee", pitch * (1 + 0.05f * (i % 2)), pitch * 0.95f, 0.06f, i * 0.075f);
        return bleat.Drive(1.5f).Room(0.1f).ToClip(0.3f);
    });

    // Rapid Fire.
    public static Takes Toot { get; } = new(3, static dice => new Tape(0.7f, dice)
        .Tone(dice.Near(620, 0.03f), 0.16f, attack: 0.02f, hold: 0.1f, bright: 0.8f, ratio: 2).Tone(dice.Near(780, 0.03f), 0.16f, volume: 0.8f, attack: 0.02f, hold: 0.1f, bright: 0.8f, ratio: 2)
        .Noise(3400, 0.22f, volume: 0.3f, attack: 0.03f).Room(0.15f).ToClip(0.3f));
    public static Takes Steam { get; } = new(3, static dice => new Tape(0.4f, dice).Noise(dice.Near(1900, 0.1f), 0.22f, to: 4200, attack: 0.01f).Tone(170, 0.06f, to: 110, volume: 0.5f).ToClip(0.36f));
    public static Takes Whistle { get; } = new(1, static dice => new Tape(1.7f, dice)
        .Tone(700, 0.5f, to: 740, attack: 0.06f, hold: 0.6f, bright: 0.7f, ratio: 2).Tone(880, 0.5f, to: 925, volume: 0.8f, attack: 0.06f, hold: 0.6f, bright: 0.7f, ratio: 2)
        .Noise(3600, 0.6f, volume: 0.25f, attack: 0.05f, hold: 0.5f).Room(0.25f, size: 1.6f).ToClip(0.32f));

    // Slow Delivery.
    public static Takes CowBell { get; } = new(4, static dice => new Tape(0.6f, dice).Ring(dice.Near(560, 0.04f), 0.3f, Bell).Ring(dice.Near(830, 0.04f), 0.2f, Bell, volume: 0.6f).Room(0.1f).ToClip(0.22f));
    public static Takes Moo { get; } = new(2, static dice => Voice(dice, 1.5f, 1.2f, ("uo", 118, 150, 0.35f, 0), ("ou", 150, 105, 0.7f, 0.34f)).Below(1500).ToClip(0.42f));

    // Flat Ball.
    public static Takes Pfft { get; } = new(3, static dice => new Tape(0.8f, dice)
        .Noise(3600, 0.04f).Noise(dice.Near(1500, 0.1f), 0.5f, to: 520, attack: 0.03f, narrowness: 1.6f).Tone(190, 0.4f, to: 90, volume: 0.35f, attack: 0.04f, bright: 2).ToClip(0.42f));
    public static Takes Slurp { get; } = new(2, static dice => new Tape(0.6f, dice).Noise(500, 0.3f, to: 1900, attack: 0.1f, narrowness: 3).Tone(240, 0.1f, to: 480, at: 0.28f).ToClip(0.36f));
    public static Takes Pump { get; } = new(1, static dice => new Tape(1.1f, dice)
        .Tone(520, 0.14f, to: 900, bend: 0.12f, attack: 0.03f, bright: 0.8f).Noise(1400, 0.2f, volume: 0.4f, attack: 0.05f)
        .Tone(560, 0.14f, to: 980, bend: 0.12f, attack: 0.03f, at: 0.42f, bright: 0.8f).Noise(1500, 0.2f, volume: 0.4f, attack: 0.05f, at: 0.42f).ToClip(0.3f));

    // Eagle Eye.
    public static Takes EagleCry { get; } = new(2, static dice => new Tape(1.4f, dice)
        .Tone(2300, 0.55f, to: 1500, bend: 0.35f, attack: 0.04f, hold: 0.1f, bright: 0.5f, ratio: 1.5f).Noise(2500, 0.4f, volume: 0.12f, to: 1700, attack: 0.04f).Room(0.35f, size: 1.8f).ToClip(0.26f));

    // Foggy Glasses.
    public static Takes Soup { get; } = new(3, static dice => new Tape(0.7f, dice).Noise(dice.Near(700, 0.1f), 0.35f, to: 1500, attack: 0.12f, hold: 0.05f, narrowness: 4).ToClip(0.3f));
    public static Takes Blow { get; } = new(2, static dice => new Tape(0.6f, dice).Noise(1100, 0.35f, to: 700, attack: 0.08f).ToClip(0.3f));
    public static Takes Ping { get; } = new(1, static dice => new Tape(1, dice).Ring(2350, 0.7f, Glass).Room(0.2f).ToClip(0.3f));

    // Double Score.
    public static Takes SignUp { get; } = new(1, static dice => new Tape(1.1f, dice).Noise(1700, 0.03f).Ring(1320, 0.6f, Bell, at: 0.08f).Ring(1980, 0.6f, Bell, volume: 0.6f, at: 0.16f).Room(0.15f).ToClip(0.36f));
    public static Takes SignOff { get; } = new(1, static dice => new Tape(0.3f, dice).Noise(1900, 0.02f).Noise(900, 0.03f, at: 0.07f).ToClip(0.36f));
    public static Takes Again { get; } = new(2, static dice => Pluck(dice, ["g5", "b5", "d6", "g6"], 0.05f));

    // Time Thief.
    public static Takes Crunch { get; } = new(2, static dice =>
    {
        var crunch = new Tape(0.6f, dice);
        for (var i = 0; i < 5; i++) crunch.Noise(dice.Near(2100, 0.3f), 0.05f, at: i * 0.045f, volume: 1 - 0.12f * i);
        return crunch.Ring(900, 0.2f, Glass, volume: 0.4f).ToClip(0.5f);
    });
    public static Takes Screech { get; } = new(2, static dice => Voice(dice, 1.2f, 4, ("ia", 520, 640, 0.2f, 0), ("ia", 560, 600, 0.16f, 0.28f), ("ie", 580, 480, 0.26f, 0.5f)).Above(900).ToClip(0.34f));

    // Freezer.
    public static Takes Frost { get; } = new(3, static dice =>
    {
        var frost = new Tape(0.8f, dice);
        for (var i = 0; i < 9; i++) frost.Ring(dice.Between(1800, 4200), 0.16f, Glass, volume: 0.5f, at: dice.Between(0, 0.35f));
        return frost.Noise(5200, 0.35f, volume: 0.3f, attack: 0.1f).Room(0.15f).ToClip(0.36f);
    });
    public static Takes IceCrack { get; } = new(2, static dice => new Tape(0.5f, dice).Noise(2700, 0.03f).Noise(1600, 0.05f, at: 0.06f).Ring(1900, 0.25f, Glass, volume: 0.5f).ToClip(0.42f));
    public static Takes Shatter { get; } = new(2, static dice =>
    {
        var pieces = new Tape(1.1f, dice).Noise(3400, 0.12f);
        for (var i = 0; i < 14; i++) pieces.Ring(dice.Between(1500, 5200), 0.25f, Glass, volume: 0.6f, at: dice.Between(0, 0.4f));
        return pieces.Room(0.15f).ToClip(0.45f);
    });

    // Guard Dog.
    public static Takes Bark { get; } = new(3, static dice => Voice(dice, 0.8f, 2.5f, ("ao", dice.Near(300, 0.05f), 170, 0.09f, 0), ("ao", dice.Near(320, 0.05f), 165, 0.1f, 0.24f)).ToClip(0.5f));
    public static Takes Patter { get; } = new(2, static dice =>
    {
        var feet = new Tape(1.3f, dice);
        for (var i = 0; i < 11; i++) feet.Tone(dice.Near(i % 2 == 0 ? 420 : 350, 0.05f), 0.03f, at: i * 0.1f).Noise(1600, 0.015f, volume: 0.5f, at: i * 0.1f);
        return feet.ToClip(0.26f);
    });

    // Fast Forward.
    public static Takes Squeak { get; } = new(5, static dice => new Tape(0.35f, dice)
        .Tone(dice.Near(2300, 0.15f), 0.05f, to: 3100, attack: 0.01f).Tone(dice.Near(2500, 0.15f), 0.06f, to: 2000, at: 0.1f, attack: 0.01f).ToClip(0.16f));
    public static Takes Whirr { get; } = new(1, static dice =>
    {
        var wheel = new Tape(1.2f, dice);
        for (var i = 0; i < 24; i++) wheel.Noise(1900 + 40 * i, 0.02f, volume: 0.6f, at: i * 0.045f);
        return wheel.ToClip(0.18f);
    });

    // Rules and points.
    public static Takes Pop { get; } = new(3, static dice => new Tape(0.3f, dice).Tone(dice.Near(300, 0.06f), 0.07f, to: 720, bend: 0.03f).Noise(1500, 0.03f, volume: 0.4f).ToClip(0.4f));
    public static Takes Ding { get; } = new(2, static dice => new Tape(1, dice).Ring(1760, 0.7f, Bell).Room(0.15f).ToClip(0.34f));
    public static Takes Creak { get; } = new(2, static dice => new Tape(1, dice).Tone(210, 0.5f, to: 320, bend: 0.3f, attack: 0.1f, bright: 4, ratio: 1.5f, volume: 0.6f).Noise(1200, 0.4f, volume: 0.3f, attack: 0.1f, narrowness: 5).ToClip(0.28f));
    public static Takes Knock { get; } = new(4, static dice => new Tape(0.3f, dice).Tone(dice.Near(210, 0.08f), 0.08f, to: 150).Noise(dice.Near(1100, 0.1f), 0.03f, volume: 0.6f).ToClip(0.45f));
    public static Takes Flap { get; } = new(3, static dice =>
    {
        var wings = new Tape(0.8f, dice);
        for (var i = 0; i < 4; i++) wings.Noise(dice.Near(600, 0.1f), 0.07f, at: i * 0.13f, attack: 0.02f);
        return wings.ToClip(0.42f);
    });
    public static Takes Whoosh { get; } = new(2, static dice => new Tape(0.5f, dice).Noise(600, 0.2f, to: 3800, attack: 0.12f).ToClip(0.4f));
    public static Takes Boing { get; } = new(3, static dice =>
    {
        var spring = new Tape(0.8f, dice);
        for (var i = 0; i < 6; i++) spring.Tone(i % 2 == 0 ? 190 : 300, 0.1f, volume: MathF.Pow(0.7f, i), to: i % 2 == 0 ? 300 : 190, bend: 0.05f, attack: 0.01f, at: i * 0.06f, bright: 1.2f, ratio: 2);
        return spring.ToClip(0.45f);
    });
    public static Takes Polish { get; } = new(1, static dice =>
    {
        var cloth = new Tape(1, dice);
        for (var i = 0; i < 4; i++) cloth.Tone(i % 2 == 0 ? 1500 : 1250, 0.09f, to: i % 2 == 0 ? 1900 : 1000, attack: 0.03f, bright: 0.8f, at: i * 0.19f, volume: 0.6f);
        return cloth.ToClip(0.2f);
    });
    public static Takes TutTut { get; } = new(2, static dice => new Tape(0.6f, dice).Noise(2500, 0.03f, narrowness: 3).Noise(2300, 0.03f, at: 0.2f, narrowness: 3).Noise(2100, 0.04f, at: 0.4f, narrowness: 3).ToClip(0.5f));
    public static Takes Thud { get; } = new(2, static dice => new Tape(0.8f, dice).Tone(90, 0.3f, to: 42, bend: 0.06f).Noise(500, 0.07f, volume: 0.6f).Ring(420, 0.3f, Bell, volume: 0.3f).Room(0.12f).ToClip(0.55f));
    public static Takes Chain { get; } = new(1, static dice =>
    {
        var chain = new Tape(0.9f, dice);
        for (var i = 0; i < 10; i++) chain.Ring(dice.Near(1300, 0.2f), 0.07f, Bell, at: i * 0.06f);
        return chain.ToClip(0.48f);
    });
    public static Takes Ratchet { get; } = new(2, static dice =>
    {
        var ratchet = new Tape(0.6f, dice);
        for (var i = 0; i < 7; i++) ratchet.Tone(400 + 25 * i, 0.02f, at: i * 0.055f).Noise(1700, 0.015f, at: i * 0.055f);
        return ratchet.ToClip(0.5f);
    });
    public static Takes PopPop { get; } = new(2, static dice =>
    {
        var corn = new Tape(0.7f, dice);
        for (var i = 0; i < 7; i++) corn.Tone(dice.Near(700, 0.3f), 0.03f, to: 1300, at: dice.Between(0, 0.4f));
        return corn.ToClip(0.32f);
    });
    public static Takes Chimes { get; } = new(1, static dice => Pluck(dice, ["e6", "g6", "b6", "d7", "g7"], 0.11f));
    public static Takes Flip { get; } = new(4, static dice => new Tape(0.25f, dice).Noise(dice.Near(2300, 0.1f), 0.05f, to: 3600, attack: 0.01f).Tone(260, 0.03f, volume: 0.4f, at: 0.05f).ToClip(0.46f));
    public static Takes Collapse { get; } = new(2, static dice =>
    {
        var fall = new Tape(0.9f, dice);
        for (var i = 0; i < 12; i++) fall.Noise(dice.Near(2200, 0.3f), 0.04f, at: dice.Between(0, 0.45f));
        return fall.ToClip(0.52f);
    });
    public static Takes Rumble { get; } = new(2, static dice => new Tape(1.1f, dice).Noise(120, 0.7f, attack: 0.2f, narrowness: 2).Tone(55, 0.6f, attack: 0.2f, volume: 0.7f).ToClip(0.42f));
    public static Takes Drip { get; } = new(2, static dice => new Tape(0.7f, dice).Tone(700, 0.05f, to: 1300, bend: 0.03f).Tone(620, 0.05f, to: 1150, bend: 0.03f, at: 0.22f).Tone(560, 0.05f, to: 1000, bend: 0.03f, at: 0.44f).ToClip(0.3f));
    public static Takes Burst { get; } = new(1, static dice => new Tape(0.9f, dice).Tone(110, 0.25f, to: 50).Noise(900, 0.35f, to: 3200, volume: 0.8f).Room(0.15f).ToClip(0.48f));
    public static Takes Chomp { get; } = new(3, static dice => new Tape(0.4f, dice).Noise(dice.Near(1300, 0.1f), 0.05f).Tone(170, 0.08f, to: 90, at: 0.02f).Noise(2400, 0.04f, at: 0.09f, volume: 0.6f).ToClip(0.5f));
    public static Takes Hunger { get; } = new(2, static dice => Voice(dice, 1, 1.5f, ("uo", 70, 95, 0.3f, 0), ("ou", 90, 60, 0.4f, 0.28f)).Below(900).ToClip(0.38f));

    /// <summary>All of them, to be made ahead.</summary>
    public static IReadOnlyList<Takes> All { get; } =
    [
        Ignite, Hiss, Caw, Harp, Bleat, Toot, Steam, Whistle, CowBell, Moo, Pfft, Slurp, Pump, EagleCry, Soup, Blow, Ping, SignUp, SignOff, Again,
        Crunch, Screech, Frost, IceCrack, Shatter, Bark, Patter, Squeak, Whirr, Pop, Ding, Creak, Knock, Flap, Whoosh, Boing, Polish,
        TutTut, Thud, Chain, Ratchet, PopPop, Chimes, Flip, Collapse, Rumble, Drip, Burst, Chomp, Hunger,
    ];

    /// <summary>An animal says something, of syllables with two vowels, two pitches, a length and a time.</summary>
    internal static Tape Voice(Random dice, float length, float drive, params ReadOnlySpan<(string Vowels, float Pitch, float To, float Length, float At)> syllables)
    {
        var voice = new Tape(length, dice);
        foreach (var (vowels, pitch, to, seconds, at) in syllables) Add(voice, dice, vowels, pitch, to, seconds, at);
        return voice.Drive(drive).Room(0.15f);
    }

    static void Add(Tape voice, Random dice, string vowels, float pitch, float to, float length, float at) =>
        new Throat().Call(voice.Samples, dice, (int)(at * Tape.Rate), new(length * 0.6f, attack: 0.02f, hold: length * 0.6f), 1, pitch, to, vowels[0], vowels[1]);

    static Clip Pluck(Random dice, string[] notes, float every)
    {
        var harp = new Tape(notes.Length * every + 1.2f, dice);
        for (var i = 0; i < notes.Length; i++) harp.Tone(Notes.Pitch(notes[i]), 0.8f, volume: 0.6f + 0.05f * i, at: i * every, bright: 0.5f, ratio: 2);
        return harp.Room(0.25f, size: 1.4f).ToClip(0.3f);
    }
}
