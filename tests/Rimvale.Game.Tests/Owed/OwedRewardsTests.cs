namespace Rimvale.Game.Tests;

public sealed class OwedRewardsTests : IDisposable
{
    readonly ServedGame _served = new();

    public void Dispose() => _served.Dispose();

    [Fact]
    public void The_panel_with_unclaimed_prizes_explains_each_prize_and_gives_it_once()
    {
        Assert.NotNull(_served.Game);
        _served.Change("""
            json_set(state, '$.owed', json('{"prizes":[
                {"reason":1,"reward":"oc2-o1-50","number":3,"code":""},
                {"reason":1,"reward":"oc2-o2-2","number":1,"code":"o12"},
                {"reason":3,"reward":"oc23-o279-1","number":5,"code":"daily-win"},
                {"reason":2,"reward":"oc2-o2-3","number":3,"code":""}]}'))
            """);
        var owed = _served.Root.OwedRewards;
        Assert.True(owed.HasNews);
        var (coins, gems) = (_served.Game.Session.HudInfo.coins, _served.Game.Session.HudInfo.cash);

        var panel = owed.Show();
        _served.Game.Host.RunFor(1);
        Assert.Contains("Day 3 of the calendar", panel.Object.Texts());
        Assert.Contains("December, day 1", panel.Object.Texts());
        Assert.Contains("Win 5 matches", panel.Object.Texts());
        panel.Object.Press("Take it");
        _served.Game.RunUntil(() => panel.IsDone);

        Assert.True(_served.Game.Session.HudInfo.coins > coins + 50);
        Assert.True(_served.Game.Session.HudInfo.cash >= gems + 3);
        Assert.NotNull(owed.OpenBox());
        Assert.Null(owed.OpenBox());
        _served.ClosePanels();
        var known = RewardBoxesTests.Describe(_served.Game);
        _served.Leave();
        Assert.False(_served.Root.OwedRewards.HasNews);
        Assert.Equal(known, RewardBoxesTests.Describe(_served.Game));
    }

    [Fact]
    public void Hundreds_of_waiting_prizes_are_taken_with_a_single_claim()
    {
        const int Boxes = 300;
        var prizes = Enumerable.Repeat("""{"reason":3,"reward":"oc23-o281-1","number":5,"code":"win-50"}""", Boxes);
        _ = _served.Game;
        _served.Change($"json_set(state, '$.owed', json('{{\"prizes\":[{string.Join(',', prizes)}]}}'))");
        var owed = _served.Root.OwedRewards;
        Assert.Equal(Boxes, owed.Waiting.Count);

        Assert.True(_served.Game.Ask<bool>(owed.Claim));

        Assert.Empty(owed.Waiting);
        var known = RewardBoxesTests.Describe(_served.Game);
        _served.Leave();
        Assert.Empty(_served.Root.OwedRewards.Waiting);
        Assert.Equal(known, RewardBoxesTests.Describe(_served.Game));
    }
}
