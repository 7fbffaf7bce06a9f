namespace Rimvale.Shared;

/// <summary>The confetti for victories and other successes.</summary>
public static class Confetti
{
    /// <summary>The names of the pictures of the confetti's pieces.</summary>
    public static IReadOnlyList<string> Names { get; } = [.. Enumerable.Range(1, 7).Select(static number => $"match/confetti-{number}")];

    public static IReadOnlyList<Picture> PicturesOf(Host host) => [.. Names.Select(name => host.Art[name])];

    /// <summary>Fires confetti upwards from a cannon at the bottom of the screen.</summary>
    /// <param name="x">The horizontal position of the cannon, in points from the middle of the screen.</param>
    /// <param name="bursts">Times in seconds, each with the number of pieces that are fired then.</param>
    /// <param name="seconds">How long the cannon fires, in seconds.</param>
    public static void FireConfetti(this SceneObject on, float x, RandomRange direction, (float, int)[] bursts, float seconds)
    {
        var cannon = on.Add("Confetti");
        cannon.Position = new(x, -500);
        cannon.Add(new Particles
        {
            Pictures = PicturesOf(on.Host), Bursts = bursts, Duration = seconds, IsInRealTime = true,
            Direction = direction, Speed = (900, 2000),
            Gravity = new(0, -700), Drag = 0.7f, Life = (3, 5), Rotation = (0, 360), Spin = (-300, 300),
        });
    }
}
