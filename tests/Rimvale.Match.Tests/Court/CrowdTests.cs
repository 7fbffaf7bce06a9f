namespace Rimvale.Match.Tests;

public sealed class CrowdTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));
    readonly Crowd _crowd;

    public CrowdTests() => _crowd = _host.Scenes.Kept.Root.Add("Backdrop").Add(new Backdrop { Folder = "courts/valley" }).Object.Get<Crowd>();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_clean_shot_gets_more_people_off_their_feet_and_for_longer()
    {
        var lucky = CheeringAfter(0.4f, isClean: false);
        Assert.InRange(lucky, 1, 30);
        Assert.Equal(0, CheeringAfter(1.2f, isClean: false));
        Assert.True(CheeringAfter(0.4f, isClean: true) > lucky);
        Assert.True(CheeringAfter(1.2f, isClean: true) > lucky);
    }

    int CheeringAfter(float seconds, bool isClean)
    {
        _host.RunFor(10);
        _crowd.Cheer(forOpponent: false, isClean);
        // The host isn't in a match, so its seconds aren't a match's.
        _host.RunFor(seconds * RimvaleConstants.timeScaleCorrection);
        return _crowd.Cheering;
    }
}
