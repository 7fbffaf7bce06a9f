namespace Rimvale.Game.Tests;

public sealed class BattleLogPanelTests : IDisposable
{
    readonly TestGame _game = new();

    BattleLogs Logs => _game.Root.BattleLogs;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_list_of_past_matches_shows_results_and_keeps_matches_removed_from_the_favourites()
    {
        // The opponent left the match, so the player won although they were behind.
        Add("Ann <b>", isWin: true,
            new() { lps = 200, eps = 900, didWin = false, wtc = 12, ltc = 7, numThrown = [3, 0, 7], numMade = [1, 0, 7] });
        Add("Ben", isWin: false, new() { lps = 300, eps = 400, wtc = 12, ltc = 7 });
        var panel = Open("Ann <b>");
        string[] rows = [.. panel.Object.Texts()];
        Assert.True(Array.IndexOf(rows, "Ben") < Array.IndexOf(rows, "Ann <b>"));
        Assert.Contains("+12", rows);
        Assert.Contains("−7", rows);

        panel.Object.Press("Keep");
        // The button turns into "Remove". The second click of a double click doesn't press it.
        panel.Object.Press("Remove");
        Assert.Equal("Ben", Assert.Single(Logs.battleLogList!.favourite).matchId);
        _game.Host.RunFor(0.5f);
        var tabs = new List<Toggle>();
        panel.Object.CollectBelow(tabs);
        tabs[1].IsChecked = true;
        panel.Object.Press("Remove");
        Assert.Empty(Logs.battleLogList.favourite);
        Assert.Equal(2, Logs.battleLogList.recent.Count);
        // The match is still in the visible list, so the player can undo the removal.
        _game.Host.RunFor(0.5f);
        panel.Object.Press("Keep");
        Assert.Equal("Ben", Assert.Single(Logs.battleLogList.favourite).matchId);
        tabs[0].IsChecked = true;
        _game.Host.RunFor(0.1f);
        panel.Object.Press("Ann <b>");
        string[] shots = ["1/3", "34%", "0/0", "0%", "7/7", "100%"];
        _game.RunUntil(() => !shots.Except(panel.Object.Texts()).Any());
    }

    [Fact]
    public void An_empty_list_of_past_matches_explains_how_to_fill_it() => Open("Play a match, then watch it here");

    void Add(string name, bool isWin, MatchSummaryData summary) =>
        Logs.UpdateBattleLogDataToFile(() => new() { matchId = name, win = isWin, battleMetaData = summary with { en = name } });

    /// <summary>Opens the panel, and waits until it shows a text.</summary>
    BattleLogPanel Open(string text)
    {
        var panel = _game.Root.OpenPanel(new BattleLogPanel());
        _game.RunUntil(() => panel.Object.Texts().Contains(text));
        _game.Host.RunFor(1);
        return panel;
    }
}
