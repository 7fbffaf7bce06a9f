namespace Rimvale.Game.Tests;

public sealed class HyperlinksTouchTests
{
    [Fact]
    public void A_link_in_a_text_opens_only_if_the_link_itself_is_tapped()
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless));
        var opened = new List<string>();
        var text = host.Scenes.Persistent.Root.Screen("Screen")
            .Text("<link=https://rimvale.example/news>Read more</link> or leave it").Sized(800, 40);
        text.Align = Align.Start;
        text.Object.Add(new HyperlinksTouch(opened.Add));
        host.RunFor(0.1f);

        var input = new SimulatedInput(host);
        host.RunUntil(input.Tap(View.Size / 2));
        Assert.Empty(opened);
        host.RunUntil(input.Tap(View.Size / 2 + new Vector2(-370, 0)));
        Assert.Equal(["https://rimvale.example/news"], opened);
    }
}
