namespace Rimvale.Shared;

// Obstacles, weather and pranks. What goes on until the card ends begins and ends softly, so that it can be played again and again.
public static partial class EffectSounds
{
    static readonly float[] Tin = [1, 1.58f, 2.24f, 2.92f, 3.5f];

    // Brick Wall.
    public static Takes Trowel { get; } = new(1, static dice =>
    {
        var wall = new Tape(1, dice);
        for (var i = 0; i < 6; i++) wall.Noise(dice.Near(3100, 0.1f), 0.05f, to: 4600, at: i * 0.08f, attack: 0.01f, volume: 0.5f).Tone(dice.Near(170, 0.1f), 0.06f, to: 120, at: i * 0.08f + 0.03f);
        return wall.Room(0.1f).ToClip(0.45f);
    });
    public static Takes BrickThud { get; } = new(3, static dice => new Tape(0.5f, dice).Tone(dice.Near(120, 0.08f), 0.12f, to: 70).Noise(dice.Near(700, 0.1f), 0.07f).Noise(2600, 0.2f, volume: 0.2f, at: 0.03f).ToClip(0.55f));
    public static Takes Squawk { get; } = new(4, static dice =>
        Voice(dice, 0.8f, 4, ("aa", dice.Near(480, 0.06f), 620, 0.06f, 0.08f), ("ao", dice.Near(660, 0.06f), 430, 0.14f, 0.2f)).Above(600).ToClip(0.3f));

    // Low Ceiling.
    public static Takes Beams { get; } = new(1, static dice => new Tape(1.3f, dice)
        .Tone(150, 0.4f, to: 230, bend: 0.3f, attack: 0.1f, bright: 5, ratio: 1.5f, volume: 0.5f).Noise(900, 0.35f, narrowness: 6, attack: 0.1f, volume: 0.4f)
        .Tone(95, 0.25f, to: 50, at: 0.32f).Noise(420, 0.12f, at: 0.32f).Tone(100, 0.15f, to: 60, at: 0.6f, volume: 0.5f).Room(0.2f).ToClip(0.5f));
    public static Takes HollowKnock { get; } = new(4, static dice => new Tape(0.5f, dice).Ring(dice.Near(240, 0.06f), 0.14f, [1, 2.7f, 4.1f]).Noise(900, 0.03f, volume: 0.5f).Room(0.25f).ToClip(0.5f));

    // Goalkeeper.
    public static Takes Hup { get; } = new(2, static dice => Voice(dice, 0.5f, 1.5f, ("au", dice.Near(210, 0.05f), 340, 0.1f, 0)).ToClip(0.45f));
    public static Takes Rubber { get; } = new(4, static dice => new Tape(0.45f, dice)
        .Tone(dice.Near(150, 0.06f), 0.16f, to: 310, bend: 0.06f, bright: 1.5f, ratio: 2).Tone(320, 0.08f, to: 180, at: 0.09f, volume: 0.5f).ToClip(0.45f));

    // UFO.
    public static Takes Hover { get; } = new(1, static dice =>
    {
        var hum = new Tape(1.6f, dice);
        for (var i = 0; i < 4; i++) hum.Tone(i % 2 == 0 ? 310 : 370, 0.16f, to: i % 2 == 0 ? 370 : 310, bend: 0.25f, attack: 0.16f, hold: 0.08f, at: i * 0.4f, bright: 0.7f, ratio: 1.5f);
        return hum.Below(1600).ToClip(0.2f);
    });
    public static Takes SuckedIn { get; } = new(2, static dice => new Tape(0.8f, dice)
        .Noise(600, 0.35f, to: 3200, attack: 0.15f, narrowness: 4).Tone(180, 0.3f, to: 900, bend: 0.3f, attack: 0.1f, volume: 0.6f).Tone(260, 0.07f, to: 520, at: 0.47f).ToClip(0.42f));
    public static Takes TinHit { get; } = new(3, static dice => new Tape(0.9f, dice).Ring(dice.Near(520, 0.05f), 0.4f, Tin).Noise(1900, 0.02f).Room(0.1f).ToClip(0.42f));
    public static Takes WhizzOff { get; } = new(1, static dice => new Tape(0.9f, dice).Tone(300, 0.5f, to: 1900, bend: 0.5f, attack: 0.05f, bright: 0.7f, ratio: 1.5f).ToClip(0.28f));

    // Airship Parade.
    public static Takes BlowUp { get; } = new(3, static dice => new Tape(0.8f, dice)
        .Noise(700, 0.35f, to: 1500, attack: 0.1f).Tone(dice.Near(420, 0.06f), 0.25f, to: 760, bend: 0.2f, attack: 0.08f, bright: 2.5f, at: 0.12f, volume: 0.4f).ToClip(0.32f));
    public static Takes BalloonSqueak { get; } = new(4, static dice => new Tape(0.5f, dice)
        .Tone(dice.Near(190, 0.08f), 0.09f, to: 130).Tone(dice.Near(700, 0.1f), 0.1f, to: 1050, bend: 0.06f, attack: 0.02f, bright: 3, at: 0.04f, volume: 0.5f).ToClip(0.42f));
    public static Takes BrassBand { get; } = new(1, static dice =>
    {
        var band = new Tape(2.6f, dice);
        (string Note, float At, float Length)[] tune = [("c5", 0, 0.1f), ("c5", 0.2f, 0.06f), ("e5", 0.4f, 0.1f), ("g5", 0.6f, 0.1f), ("e5", 0.8f, 0.1f), ("g5", 1, 0.3f)];
        foreach (var (note, at, length) in tune)
            band.Tone(Notes.Pitch(note), 0.14f, attack: 0.02f, hold: length, at: at, bright: 1.6f).Tone(Notes.Pitch(note) * 0.501f, 0.14f, attack: 0.02f, hold: length, at: at, bright: 1.2f, volume: 0.6f);
        for (var i = 0; i < 4; i++) band.Tone(i % 2 == 0 ? 131 : 98, 0.12f, attack: 0.02f, hold: 0.04f, at: i * 0.4f, bright: 1.5f).Noise(5200, 0.05f, at: i * 0.4f + 0.2f, volume: 0.4f);
        return band.Room(0.2f).ToClip(0.32f);
    });
    public static Takes AirOut { get; } = new(1, static dice =>
    {
        var air = new Tape(1.1f, dice).Noise(1500, 0.6f, to: 500, attack: 0.03f);
        for (var i = 0; i < 14; i++) air.Tone(dice.Near(240 - 9 * i, 0.1f), 0.04f, at: i * 0.045f, bright: 3, volume: 0.5f);
        return air.ToClip(0.42f);
    });

    // Wind. Its howling is part of the flapping, for it comes in gusts.
    public static Takes Flapping { get; } = new(1, static dice =>
    {
        var wind = new Tape(3.6f, dice).Noise(480, 0.9f, to: 820, attack: 0.7f, hold: 0.8f, narrowness: 7).Noise(1300, 0.8f, to: 950, attack: 0.9f, hold: 0.6f, narrowness: 9, volume: 0.5f);
        for (var i = 0; i < 16; i++) wind.Noise(dice.Near(420, 0.2f), 0.05f, at: 0.5f + i * dice.Near(0.13f, 0.04f), attack: 0.015f, volume: 0.8f);
        return wind.ToClip(0.36f);
    });

    // Heavy Ball.
    public static Takes WeightOn { get; } = new(2, static dice => new Tape(0.7f, dice).Ring(dice.Near(330, 0.04f), 0.3f, Bell).Tone(130, 0.08f, to: 80).ToClip(0.36f));
    public static Takes WeightOff { get; } = new(1, static dice => new Tape(0.5f, dice).Tone(240, 0.08f, to: 700, bend: 0.04f).Ring(660, 0.25f, Bell, volume: 0.5f, at: 0.04f).ToClip(0.36f));
    public static Takes FallingWhistle { get; } = new(2, static dice => new Tape(0.8f, dice).Tone(dice.Near(1500, 0.04f), 0.3f, to: 620, bend: 0.6f, attack: 0.1f, hold: 0.3f).ToClip(0.24f));
    public static Takes CannonThud { get; } = new(3, static dice => new Tape(1, dice).Tone(dice.Near(88, 0.06f), 0.35f, to: 34, bend: 0.08f).Noise(300, 0.18f).Noise(1400, 0.05f, volume: 0.4f).Room(0.2f, size: 1.4f).ToClip(0.62f));

    // Earthquake.
    public static Takes Quake { get; } = new(1, static dice =>
    {
        var quake = new Tape(2.4f, dice).Noise(95, 0.6f, attack: 0.3f, hold: 1.4f, narrowness: 1.5f);
        // The fence rattles along.
        for (var i = 0; i < 26; i++) quake.Noise(dice.Near(1500, 0.2f), 0.025f, at: 0.1f + i * 0.08f, volume: dice.Between(0.1f, 0.35f)).Tone(dice.Near(300, 0.2f), 0.03f, at: 0.1f + i * 0.08f, volume: 0.15f);
        return quake.ToClip(0.5f);
    });
    public static Takes Blast { get; } = new(2, static dice => new Tape(1.1f, dice)
        .Noise(1900, 0.02f).Tone(75, 0.4f, to: 32, at: 0.07f).Noise(520, 0.3f, to: 180, at: 0.07f).Noise(2600, 0.3f, at: 0.2f, volume: 0.2f).Room(0.2f, size: 1.5f).ToClip(0.55f));

    // Cheese Cloud.
    public static Takes CellarOpens { get; } = new(1, static dice => new Tape(0.9f, dice).Tone(230, 0.3f, to: 340, bend: 0.2f, attack: 0.06f, bright: 4, ratio: 1.5f, volume: 0.5f).Noise(600, 0.06f, at: 0.32f).Tone(110, 0.12f, to: 70, at: 0.32f).ToClip(0.45f));
    public static Takes CellarShuts { get; } = new(1, static dice => new Tape(0.6f, dice).Tone(105, 0.16f, to: 55).Noise(650, 0.08f).Ring(500, 0.12f, Bell, volume: 0.4f).Room(0.1f).ToClip(0.55f));
    public static Takes GasHiss { get; } = new(1, static dice => new Tape(1.6f, dice).Noise(3300, 0.7f, to: 1500, attack: 0.2f, hold: 0.3f).Tone(92, 0.3f, to: 70, attack: 0.05f, bright: 3, at: 0.1f, volume: 0.3f).ToClip(0.34f));
    public static Takes Cough { get; } = new(5, static dice =>
    {
        var pitch = dice.Between(130, 250);
        return Voice(dice, 0.7f, 2, ("ao", pitch * 1.2f, pitch * 0.8f, 0.06f, 0), ("ao", pitch * 1.3f, pitch * 0.75f, 0.08f, 0.2f)).Add(new Tape(0.4f, dice).Noise(1300, 0.06f).Noise(1200, 0.08f, at: 0.2f), volume: 0.5f).ToClip(0.32f);
    });

    // Blindfold.
    public static Takes Snore { get; } = new(1, static dice =>
    {
        var snore = new Tape(3.2f, dice);
        for (var i = 0; i < 22; i++) snore.Tone(dice.Near(78, 0.04f), 0.05f, at: 0.3f + i * 0.045f, attack: 0.012f, bright: 4, volume: MathF.Sin(i / 22f * MathF.PI));
        return snore.Noise(900, 0.5f, attack: 0.4f, at: 1.8f, volume: 0.35f).Below(1200).ToClip(0.34f);
    });
    public static Takes BubblePop { get; } = new(3, static dice => new Tape(0.25f, dice).Tone(dice.Near(520, 0.1f), 0.05f, to: 1500, bend: 0.02f).Noise(3200, 0.02f, volume: 0.5f).ToClip(0.42f));
    public static Takes SoftPuff { get; } = new(1, static dice => new Tape(0.6f, dice).Noise(520, 0.3f, to: 1400, attack: 0.04f).ToClip(0.4f));

    // Disco Night.
    public static Takes LightsOut { get; } = new(1, static dice => new Tape(0.9f, dice).Noise(1700, 0.02f).Tone(400, 0.5f, to: 60, bend: 0.4f, bright: 1).ToClip(0.42f));
    public static Takes Beat { get; } = new(1, static dice =>
    {
        const float Quarter = 0.5f;
        var beat = new Tape(8 * Quarter, dice);
        string[] bass = ["a2", "a2", "c3", "a2", "d3", "d3", "e3", "g2"];
        for (var i = 0; i < 8; i++)
        {
            var at = i * Quarter;
            beat.Tone(130, 0.16f, to: 46, bend: 0.03f, at: at, volume: 1.2f).Noise(7000, 0.05f, at: at + Quarter / 2, volume: 0.35f);
            if (i % 2 == 1) beat.Noise(1800, 0.09f, at: at, volume: 0.5f);
            beat.Tone(Notes.Pitch(bass[i]), 0.1f, at: at + Quarter / 2, hold: 0.05f, attack: 0.005f, bright: 2, volume: 0.6f).Tone(2 * Notes.Pitch(bass[i]), 0.06f, at: at + 0.75f * Quarter, attack: 0.005f, bright: 2, volume: 0.35f);
        }
        // It takes the place of the music.
        return beat.ToClip(0.5f);
    });

    // Poker Face.
    public static Takes Shuffle { get; } = new(1, static dice =>
    {
        var cards = new Tape(1, dice);
        for (var i = 0; i < 20; i++) cards.Noise(dice.Near(2900, 0.15f), 0.018f, at: i * 0.026f, volume: 0.4f + 0.03f * i);
        return cards.Noise(1900, 0.05f, at: 0.62f).ToClip(0.36f);
    });
    public static Takes Ahem { get; } = new(2, static dice => Voice(dice, 0.7f, 1.5f, ("ae", 125, 115, 0.06f, 0), ("ee", 150, 118, 0.13f, 0.17f)).ToClip(0.36f));

    /// <summary>All of them, to be made ahead.</summary>
    public static IReadOnlyList<Takes> Obstacles { get; } =
    [
        Trowel, BrickThud, Squawk, Beams, HollowKnock, Hup, Rubber, Hover, SuckedIn, TinHit, WhizzOff, BlowUp, BalloonSqueak, BrassBand, AirOut, Flapping, WeightOn, WeightOff,
        FallingWhistle, CannonThud, Quake, Blast, CellarOpens, CellarShuts, GasHiss, Cough, Snore, BubblePop, SoftPuff, LightsOut, Beat, Shuffle, Ahem,
    ];
}
