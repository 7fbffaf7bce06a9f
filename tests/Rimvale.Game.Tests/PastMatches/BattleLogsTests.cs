using System.Text;

namespace Rimvale.Game.Tests;

public sealed class BattleLogsTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);
    readonly LocalFiles _files;

    public BattleLogsTests() => _files = new(_host.Files.Player);

    public void Dispose() => _host.Dispose();

    [Fact]
    public async Task The_last_15_matches_are_saved()
    {
        var logs = await Open();
        foreach (var id in Enumerable.Range(1, 17))
            logs.UpdateBattleLogDataToFile(() => new() { matchId = $"{id}", battleMetaData = new() { pc = [new("o14", true)] } });

        logs.Object.DestroyNow();
        var recent = (await Open()).battleLogList!.recent;
        Assert.Equal((15, "3", "17"), (recent.Count, recent[0].matchId, recent[^1].matchId));
        Assert.Equal(new CardData("o14", true), recent[0].battleMetaData.pc[0]);
    }

    [Fact]
    public async Task A_match_in_the_recent_and_favourite_lists_is_one_object_even_after_a_restart()
    {
        var logs = await Open();
        foreach (var id in (string[])["old", "kept", "new"]) logs.UpdateBattleLogDataToFile(() => new() { matchId = id });
        await logs.ReadDataFromFile();
        logs.MakeReplayAsFavourite(logs.battleLogList!.recent[1]);

        logs.Object.DestroyNow();
        logs = await Open();
        var kept = Assert.Single(logs.battleLogList!.favourite);
        Assert.Same(kept, logs.battleLogList.recent[1]);
        logs.RemoveReplay(kept);

        logs.Object.DestroyNow();
        logs = await Open();
        Assert.Empty(logs.battleLogList!.favourite);
        Assert.Equal(["old", "kept", "new"], logs.battleLogList.recent.Select(static match => match.matchId));
    }

    [Theory]
    [InlineData("""{"recent":[{"matchId":""")]
    [InlineData("""{"recent":null}""")]
    [InlineData("""{"recent":[null]}""")]
    [InlineData("""{"recent":[{"matchId":"1","battleMetaData":null}]}""")]
    public async Task A_damaged_file_of_past_matches_does_not_prevent_saving_the_next_ones(string file)
    {
        _files.Write("Logs/BattleLogs.json", Encoding.UTF8.GetBytes(file));
        var logs = await Open();
        logs.UpdateBattleLogDataToFile(static () => throw new InvalidOperationException());
        logs.UpdateBattleLogDataToFile(() => new() { matchId = "next" });

        logs.Object.DestroyNow();
        Assert.Equal("next", Assert.Single((await Open()).battleLogList!.recent).matchId);
    }

    async Task<BattleLogs> Open()
    {
        var logs = _host.Scenes.Persistent.Root.Add("Logs").Add(new BattleLogs(_files));
        await logs.ReadDataFromFile();
        return logs;
    }
}
