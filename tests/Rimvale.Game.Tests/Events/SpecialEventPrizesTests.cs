using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

public sealed class SpecialEventPrizesTests : IDisposable
{
    readonly TestGame _game = new();
    readonly RGStreak _event;

    public SpecialEventPrizesTests()
    {
        var archive = GameCatalogue.Load(HostOptions.Headless.ContentFolder + "/config").ToArchive();
        _game.Root.InstallConfiguration(RG_VDDataRefiner.RefineArchive(archive.Zip));
        _game.Root.IntializeAllManagers();
        _event = _game.Root.rgVDDataHolder.streakEventsInfo[0];
        _game.Root.events.Run = new() { event_id = _event.code!, prizes = 1, is_over = true };
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_prize_holds_the_player_back_unless_the_server_is_away()
    {
        var panel = _game.Root.OpenPanel(_game.Root.specialEventsManager!.MakeLeftPrizes()!);
        _game.Host.RunFor(2);
        panel.Object.Press("Home");
        Assert.False(panel.IsClosing);

        _game.Server.Ping = "";
        panel.Object.Press("Claim");
        _game.RunUntil(() => _game.ShownAlerts.Count > 0);
        _game.Host.RunFor(1);
        _game.Host.Scenes.Kept.Root.Press("Cancel");
        _game.Host.RunFor(1);
        panel.Object.Press("Home");
        Assert.True(panel.IsClosing);
        // No other match comes before it is taken.
        Assert.IsType<SpecialEventGameOverScene>(_game.Root.specialEventsManager!.MakeScreen(_event));
    }
}
