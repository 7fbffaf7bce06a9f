namespace Rimvale.Game.Tests;

public sealed class TakenGiftsTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Cards_and_balls_from_team_members_are_added_once_and_only_after_the_server_confirms_them()
    {
        _game.Root.vdApiHandler.LearnGifts([new("1", 1, "o50", isBall: false), new("2", 2, "o84", isBall: true)]);
        _game.Server.Answer = static _ => (200, """{"status":"failed"}""");
        Take();
        Assert.Equal((0, 0, 0), Count());

        _game.Server.Answer = static _ => (200,
            """{"status":"success","donatedCardsList":[{"tid":"1","qty":1,"item":"o50_Card"},{"tid":"2","qty":2,"item":"o84_Ball"}]}""");
        _game.Root.runTimeInfoHandler.showCardsOnLaunch = true;
        Take();
        Assert.Equal((1, 2, 1), Count());

        _game.Root.runTimeInfoHandler.showCardsOnLaunch = true;
        Take();
        Assert.Equal((1, 2, 1), Count());
    }

    [Fact]
    public void Cards_from_team_members_are_added_even_if_the_player_leaves_the_menu_before_the_server_responds()
    {
        var gate = new TaskCompletionSource();
        _game.Server.Wait = _ => gate.Task;
        _game.Server.Answer = static _ =>
            (200, """{"status":"success","donatedCardsList":[{"tid":"1","qty":1,"item":"o50_Card"}]}""");
        _game.Root.vdApiHandler.LearnGifts([new("1", 1, "o50", isBall: false)]);
        var menu = _game.Host.Scenes.Persistent.Root.Add("Menu");
        menu.Add(new Tint()).Run(new GivenCards(_game.Root).Show());
        _game.RunUntil(() => _game.Server.Questions.Count > 0);
        menu.Destroy();
        gate.SetResult();
        _game.RunUntil(() => _game.Session.GetCardCount("o50") == 1);
    }

    void Take()
    {
        var routine = _game.Root.Run(new GivenCards(_game.Root).Show());
        _game.RunUntil(() => routine.IsDone || _game.ShownAlerts.Count > 0);
    }

    (int Cards, int Balls, int Alerts) Count() =>
        (_game.Session.GetCardCount("o50"), _game.Session.GetBallCardCount("o84"), _game.ShownAlerts.Count);
}
