/*
 * Checks what the player sees when a change can't be saved, on the server or on this machine. Each
 * test causes a failure, counts the alerts, removes the cause and then calls the alert's callback
 * with "try_again", which must complete the change.
 */
namespace Rimvale.Game.Tests;

public sealed class DiskWatchTests : IDisposable
{
    readonly TestGame _game = new();

    public DiskWatchTests() => _game.Root.runTimeInfoHandler.gameLaunched = true;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(507, "Alert_Unable_to_save")]
    [InlineData(503, "Alert_No_internet")]
    public void A_failed_change_of_the_players_name_shows_one_alert_with_the_reason(int status, string alert)
    {
        _game.Server.Answer = _ => (status, """{"errorDescription":"Later."}""");
        bool? answer = null;
        _game.Session.UpdateNewUserName("Ann", isTaken => answer = isTaken);
        _game.RunUntil(() => _game.ShownAlerts.Count > 0);
        // Running on after the first alert gives repeated attempts time to show a second one,
        // which would fail the next check.
        _game.Host.RunFor(3);
        Assert.Equal([alert], _game.ShownAlerts.Select(static shown => shown.AnalyticsId));

        _game.Server.Answer = static _ => (200, """{"data":{"update":{"status":200,"validationResult":true}}}""");
        _game.ShownAlerts[0].CallBack!("try_again");
        _game.RunUntil(() => answer is not null);
        Assert.True(answer);
    }

    [Fact]
    public void Files_that_cannot_be_saved_are_reported_once_and_saved_later()
    {
        var folder = _game.Host.Files.Player;
        // A folder takes the name of the new file that the write needs, so each write of it.json
        // fails until the folder is deleted.
        var obstacle = Directory.CreateDirectory(folder.PathOf("GameDoc/it.json.new"));
        foreach (var text in (string[])["1", "2"])
            Assert.False(_game.Root.LocalFiles.Write("it.json", [.. text.Select(static letter => (byte)letter)]));
        _game.Host.RunFor(5);
        Assert.Equal(["Alert_May_not_save"], _game.ShownAlerts.Select(static shown => shown.AnalyticsId));

        // The obstacle must go before the retry. The file then holds "2", the later of the two
        // failed writes.
        obstacle.Delete();
        _game.ShownAlerts[0].CallBack!("try_again");
        Assert.Equal("2", folder.ReadText("GameDoc/it.json"));
        Assert.Null(folder.Fault);
    }
}
