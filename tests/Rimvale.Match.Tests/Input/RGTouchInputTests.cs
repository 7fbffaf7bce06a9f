/*
 * Drags across an alert that takes touches and counts the touch starts that get through to the
 * match below.
 */
namespace Rimvale.Match.Tests;

public sealed class RGTouchInputTests
{
    [Fact]
    public void Touches_on_an_alert_do_not_reach_the_match()
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless));
        var match = host.Scenes.Persistent.Root.Add("Match");
        match.Add<PhysicsWorld>();
        var touches = 0;
        match.Add(new RGTouchInput { mainCamera = match.Add("Camera").Add(new Camera()) }).OnTouchStarted.Add(_ => touches++);
        var alert = host.Scenes.Persistent.Root.Screen("Alert").Part("Paper", 600, 400);
        alert.TakesTouches = true;

        var input = new SimulatedInput(host);
        // A drag belongs to where it starts: this one starts on the alert, so leaving it halfway
        // still doesn't start a touch in the match.
        host.RunUntil(input.Drag(0.2f, View.Size / 2, new(100, 100)));
        Assert.Equal(0, touches);
        host.RunUntil(input.Drag(0.2f, new(100, 100), View.Size / 2));
        Assert.Equal(1, touches);
    }
}
