namespace Rimvale.Game.Tests;

public sealed class TeamSearchTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_late_answer_tells_nothing_about_the_team_that_is_chosen_now()
    {
        using var gate = new ManualResetEventSlim();
        _game.Server.Answer = question =>
        {
            var id = question.Path.Contains("clanId=first", StringComparison.Ordinal) ? "first" : "second";
            if (id == "first") gate.Wait();
            return (200, $$"""{"status":"success","clanInfo":{"clanId":"{{id}}","name":"{{id}}","imageId":"01","type":"1","joiningPoints":"40"} }""");
        };
        var search = new TeamSearch(_game.Root);
        var heard = new List<string?>();
        search.onDetails.Add(() => heard.Add(search.Details?.name));
        search.Choose(new("first", "First", "01"));
        _game.RunUntil(() => _game.Server.Questions.Count > 0);
        search.Choose(new("second", "Second", "02"));
        Assert.Null(search.Details);
        gate.Set();
        _game.RunUntil(() => heard.Count > 0);
        Assert.Equal(["second"], heard);
        Assert.Equal(40, search.MissingTrophies);
    }
}
