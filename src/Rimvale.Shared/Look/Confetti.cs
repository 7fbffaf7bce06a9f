namespace Rimvale.Shared;

/// <summary>The paper that flies when there is something to celebrate.</summary>
public static class Confetti
{
    /// <summary>The names of its pictures.</summary>
    public static IReadOnlyList<string> Names { get; } = [.. Enumerable.Range(1, 7).Select(static number => $"match/confetti-{number}")];

    public static IReadOnlyList<Picture> PicturesOf(Host host) => [.. Names.Select(name => host.Art[name])];

    /// <summary>Fires some up from below the screen of a menu.</summary>
    /// <param name="x">The cannon's place, in points from the middle.</param>
    /// <param name="bursts">When how many pieces fly.</param>
    /// <param name="seconds">How long it takes.</param>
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
