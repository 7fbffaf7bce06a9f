namespace Rimvale.Shared;

/// <summary>The sounds of the ball and of everything that it hits.</summary>
static class BallSounds
{
    // The pitches at which each material rings when it is struck, as multiples of the lowest one.
    static readonly float[] Skin = [1, 1.59f, 2.14f, 2.65f];
    static readonly float[] Steel = [1, 2.32f, 3.11f, 4.25f, 5.63f, 7.9f];
    static readonly float[] Glass = [1, 1.47f, 2.09f, 2.56f, 3.4f];

    public static Clip Bounce(Random random) => new SoundBuilder(0.45f, random)
        .Tone(random.Near(165), 0.2f, to: 78, bend: 0.05f)
        .Ring(random.Near(330), 0.16f, Skin, volume: 0.55f)
        .Noise(random.Near(1100), 0.025f, volume: 0.5f)
        .Reverb(0.12f)
        .ToClip(0.5f);

    /// <param name="pitch">The pitch of the rim in Hz. A real rim's pitch depends on where it is hit.</param>
    public static Clip Rim(Random random, float pitch) => new SoundBuilder(1.1f, random)
        .Ring(random.Near(pitch, 0.03f), 0.75f, Steel, volume: 0.8f, damping: 0.8f)
        // A second sound with a slightly higher pitch makes the steel shimmer.
        .Ring(random.Near(pitch * 1.009f, 0.002f), 0.6f, Steel, volume: 0.45f, damping: 1)
        .Tone(210, 0.08f, volume: 0.8f, to: 110)
        .Noise(2600, 0.02f, volume: 0.4f)
        .LowPass(6500)
        .Reverb(0.14f)
        .ToClip(0.62f);

    public static Clip Board(Random random) => new SoundBuilder(0.6f, random)
        .Tone(random.Near(190), 0.14f, volume: 0.8f, to: 120, bend: 0.04f)
        .Ring(random.Near(283), 0.34f, Glass, volume: 1.1f, damping: 0.7f)
        .Noise(1500, 0.03f, volume: 0.6f)
        .LowPass(4200)
        .Reverb(0.14f)
        .ToClip(0.6f);

    /// <summary>Returns the sound of the net's strings, which fly up and fall back.</summary>
    public static Clip Net(Random random)
    {
        var net = new SoundBuilder(0.75f, random)
            .Noise(random.Near(3400), 0.2f, to: 5200, attack: 0.035f, narrowness: 0.7f)
            .Noise(random.Near(2300), 0.34f, volume: 0.75f, to: 1200, attack: 0.06f, at: 0.07f, narrowness: 0.9f)
            .Noise(random.Near(700), 0.12f, volume: 0.35f, attack: 0.02f, at: 0.02f);
        for (var i = 0; i < 7; i++)
            net.Noise(random.Between(2500, 5000), 0.015f, random.Between(0.1f, 0.25f), at: random.Between(0.04f, 0.2f));
        return net.LowPass(8500).Reverb(0.1f).ToClip(0.72f);
    }

    public static Clip Throw(Random random) => new SoundBuilder(0.4f, random)
        .Noise(random.Near(480), 0.2f, to: 1500, attack: 0.05f, narrowness: 1.2f)
        .Tone(random.Near(150), 0.1f, volume: 0.25f, to: 260, attack: 0.01f)
        .ToClip(0.42f);

    /// <summary>Returns the creak of the slingshot's bands, which gets higher the farther they are pulled.</summary>
    /// <param name="step">The strength of the pull, from 0 to 4.</param>
    public static Clip Pull(Random random, int step) => new SoundBuilder(0.12f, random)
        .Tone(190 + 38 * step, 0.06f, to: 230 + 46 * step, bend: 0.03f, attack: 0.004f, bright: 0.8f, ratio: 2)
        .Noise(900 + 150 * step, 0.02f, volume: 0.3f)
        .ToClip(0.22f);

    public static Clip RubberRim(Random random) => new SoundBuilder(0.6f, random)
        .Tone(random.Near(140), 0.4f, to: 330, bend: 0.12f, bright: 1.2f, ratio: 2)
        .Noise(500, 0.03f, volume: 0.4f)
        .Reverb(0.12f)
        .ToClip(0.6f);
}
