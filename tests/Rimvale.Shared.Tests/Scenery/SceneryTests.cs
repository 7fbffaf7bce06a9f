/*
 * Runs a scenery at a week per second for one simulated second, then checks at normal speed that
 * its additive visuals still change their alpha between two frames.
 */
namespace Rimvale.Shared.Tests;

public sealed class SceneryTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Lights_still_twinkle_after_a_week()
    {
        var valley = _host.Scenes.Persistent.Root.Add("Valley").Add(new HastyScenery { Folder = "courts/valley" });
        valley.Speed = 7 * 24 * 3600;
        _host.RunFor(1);
        valley.Speed = 1;
        var lights = new List<Visual>();
        valley.Object.CollectBelow(lights);
        lights.RemoveAll(static light => !light.IsAdditive);
        _host.Frame(1 / 60f);
        var before = lights.ConvertAll(static light => light.Alpha);
        _host.Frame(1 / 60f);
        Assert.NotEqual(before, lights.ConvertAll(static light => light.Alpha));
    }

    sealed class HastyScenery : Scenery
    {
        /// <summary>
        /// Passes a value on to Pace, so the test can skip a week without running its frames.
        /// </summary>
        public float Speed { set => Pace = value; }
    }
}
