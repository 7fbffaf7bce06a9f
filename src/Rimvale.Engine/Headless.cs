namespace Rimvale.Engine;

/// <summary>
/// Methods that run a host without a window, as fast as possible. All frames have the same length. With <see cref="HostOptions.Headless"/>,
/// the random numbers are the same in each run too. A <see cref="SimulatedInput"/> can play the game.
/// <code>
/// using var host = new Host(HostOptions.Headless);
/// host.Scenes.Load("Match");
/// host.RunFor(seconds: 1);
/// host.RunUntil(new SimulatedInput(host).Drag(0.3f, ball, basket));
/// </code>
/// </summary>
public static class Headless
{
    /// <summary>Runs as many frames as the game has in this time, according to <see cref="Host.FrameRate"/>.</summary>
    public static void RunFor(this Host host, float seconds)
    {
        for (var left = (double)seconds; left > 1e-6; left -= 1.0 / host.FrameRate) host.Frame(1f / host.FrameRate);
    }

    /// <summary>
    /// Runs frames until a condition is met. Throws if that takes longer than <paramref name="atMost"/> simulated seconds.
    /// </summary>
    public static void RunUntil(this Host host, Func<bool> condition, float atMost = 10)
    {
        var end = host.Clock.RealNow + atMost;
        while (!condition())
        {
            if (host.Clock.RealNow >= end) throw new TimeoutException($"The condition wasn't met within {atMost} s.");
            host.Frame(1f / host.FrameRate);
        }
    }

    /// <summary>Runs frames until a routine, a tween, a load or a drag is done.</summary>
    public static void RunUntil(this Host host, IPending work, float atMost = 10) => host.RunUntil(() => work.IsDone, atMost);
}
