/*
 * Checks how TeamSearch deals with answers that come late or repeat known teams, using a scripted
 * server. One test holds back the first of two answers, the other changes the list of suggestions
 * between searches.
 */
namespace Rimvale.Game.Tests;

public sealed class TeamSearchTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_late_response_about_another_team_is_ignored()
    {
        using var gate = new ManualResetEventSlim();
        _game.Server.Answer = question =>
        {
            var id = question.Path.Contains("clanId=first", StringComparison.Ordinal) ? "first" : "second";
            // Only the answer about the first team waits for the gate, so the player can choose
            // the second team while the first request is still open.
            if (id == "first") gate.Wait();
            return (200,
                $$"""{"status":"success","clanInfo":{"clanId":"{{id}}","name":"{{id}}","imageId":"01","type":"1","joiningPoints":"40"} }""");
        };
        var search = new TeamSearch(_game.Root);
        var heard = new List<string?>();
        search.OnDetails.Add(() => heard.Add(search.Details?.name));
        search.Choose(new("first", "First", "01"));
        _game.RunUntil(() => _game.Server.Questions.Count > 0);
        search.Choose(new("second", "Second", "02"));
        Assert.Null(search.Details);
        gate.Set();
        _game.RunUntil(() => heard.Count > 0);
        Assert.Equal(["second"], heard);
        Assert.Equal(new Wording("find_teams_missing", Parameter: 40L), search.FindHindrance(search.Details!));
    }

    [Fact]
    public void Newly_found_teams_are_added_after_those_that_are_already_shown()
    {
        var (found, more) = ("", 0);
        // The lambda reads found at each request, so assigning it later changes the next answer.
        // Other requests, which don't concern suggestions, get a bare success.
        _game.Server.Answer = question =>
            (200, question.Path.Contains("suggestions") ? $$"""{"status":"success","clans":[{{found}}]}""" : """{"status":"success"}""");
        var search = new TeamSearch(_game.Root);
        search.OnMore.Add(() => more++);
        search.Find();
        _game.RunUntil(() => !search.IsWaiting);
        found = Tell("2");
        search.FindMore();
        _game.RunUntil(() => search.Chosen?.clanId == "2");
        found = $"{Tell("1")},{Tell("2")},{Tell("3")}";
        search.FindMore();
        _game.RunUntil(() => more > 0);
        // Team 2 was found first and keeps its place and the selection. Of the later answer 1, 2,
        // 3, only 1 and 3 are appended.
        Assert.Equal(["2", "1", "3"], search.Teams!.Select(static team => team.clanId));
        Assert.Equal("2", search.Chosen!.clanId);

        static string Tell(string id) => $$"""{"clanId":"{{id}}","name":"Team","imageId":"01"}""";
    }
}
