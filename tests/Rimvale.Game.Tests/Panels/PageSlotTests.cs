namespace Rimvale.Game.Tests;

public sealed class PageSlotTests
{
    [Fact]
    public void A_page_that_failed_to_load_can_be_loaded_again()
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless with { ThrowErrors = false }));
        MainGameHandler.Open(host, new("", "", ""));
        var tries = 0;
        var slot = host.Scenes.Persistent.Root.Screen("Menu")
            .Part("Page", View.Size.X, View.Size.Y).Object.Add(new PageSlot(() => new Shaky(tries++)));
        slot.Show(true);
        slot.Load();
        host.RunFor(0.5f);
        slot.Object.Press("Try again");
        host.RunFor(0.5f);
        Assert.Equal(["Here it is", "shown"], slot.Object.Texts());
    }

    sealed class Shaky(int before) : MenuPage
    {
        public override string panelName => "Shaky";

        public override IEnumerator<Wait> Build()
        {
            yield return Wait.NextFrame;
            if (before == 0) throw new InvalidOperationException("The first try fails.");
            this.Text("Here it is");
        }

        public override void ShowPanel() => this.Text("shown");
    }
}
