namespace Rimvale.Game.Tests;

public sealed class BattleLogsTests
{
    [Fact]
    public void The_last_matches_are_on_file()
    {
        using var host = new Host(HostOptions.Headless);
        var files = new LocalFiles(host.Files.Player);
        var logs = host.Scenes.Kept.Root.Add("Logs").Add(new BattleLogs(files));
        foreach (var id in Enumerable.Range(1, 17)) logs.UpdateBattleLogDataToFile(() => new() { matchId = $"{id}", battleMetaData = new() { pc = [new("o14", true)] } });

        logs.Object.DestroyNow();
        var recent = new BattleLogs(files).battleLogList.recent;
        Assert.Equal((15, "3", "17"), (recent.Count, recent[0].matchId, recent[^1].matchId));
        Assert.Equal(new CardData("o14", true), recent[0].battleMetaData.pc[0]);
    }
}
