/*
 * Tests the number of living particles over time by running a headless host for set spans. The
 * expected counts follow from rate, bursts and lifetime, with some room for how frames fall.
 */
namespace Rimvale.Engine.Tests;

public sealed class ParticlesTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Particles_follow_their_rate_bursts_and_lifetime()
    {
        var particles = Add(new Particles { Rate = 100, Bursts = [(0, 10), (0.5f, 20)], Duration = 1, Life = 0.2f });
        _host.RunFor(0.1f);
        // The burst at 0 gives 10 particles and 0.1 seconds at a rate of 100 give 10 more.
        Assert.InRange(particles.Count, 18, 21);
        _host.RunFor(0.45f);
        // At 0.55 seconds, the last 0.2 seconds of the rate give 20 particles and the second burst
        // 20 more. The first burst has expired.
        Assert.InRange(particles.Count, 38, 41);
        _host.RunFor(0.5f);
        Assert.False(particles.IsPlaying);
        _host.RunFor(0.2f);
        Assert.Equal(0, particles.Count);

        // Switching the object off and on restarts the effect, including its first burst.
        particles.Object.IsOn = false;
        particles.Object.IsOn = true;
        _host.RunFor(0.1f);
        Assert.InRange(particles.Count, 18, 21);
    }

    [Fact]
    public void Prewarmed_effects_start_with_particles_and_real_time_effects_ignore_freezes()
    {
        using var freeze = _host.Clock.Scale.Freeze();
        var still = Add(new Particles { Rate = 100, Loops = true, Life = 0.5f, IsWarm = true });
        var real = Add(new Particles { Rate = 100, Loops = true, Life = 0.5f, IsInRealTime = true });
        // No time has passed yet, so these are the 100 * 0.5 = 50 particles of a full lifetime.
        Assert.InRange(still.Count, 45, 55);
        var before = still.Count;
        _host.RunFor(0.2f);
        Assert.Equal(before, still.Count);
        Assert.InRange(real.Count, 18, 21);
    }

    Particles Add(Particles particles) => _host.Scenes.Persistent.Root.Add("Particles").Add(particles);
}
