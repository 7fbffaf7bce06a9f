namespace Rimvale.Game.Tests;

/// <summary>The data of the player's team when responses arrive late or get lost.</summary>
public sealed class OwnTeamTests : IDisposable
{
    readonly TestGame _game = new();

    TeamAPIHandler Teams => _game.Root.teamAPIHandler;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_late_response_does_not_remove_the_player_from_a_new_team()
    {
        var gate = new TaskCompletionSource();
        _game.Server.Wait = question => question.Path.Contains("latest-version") ? gate.Task : null;
        _game.Server.Answer = static question => (200, question.Path.Contains("join")
            ? """{"status":"success","role":"0","clanName":"Goats","clanImageId":"07"}"""
            : """{"status":"success","clanId":"","role":""}""");
        var isAnswered = false;
        Teams.GetCurrentUserClanDetails(_ => isAnswered = true);
        _game.RunUntil(() => _game.Server.Questions.Count == 1);
        Assert.True(_game.Ask<bool>(answered => Teams.JoinUserToClan("7", answered)));
        gate.SetResult();
        _game.RunUntil(() => isAnswered);
        Assert.Equal("7", _game.Root.runTimeInfoHandler.currentUserClanId);
    }

    [Fact]
    public void If_the_response_to_creating_a_team_was_lost_the_coins_are_updated_later()
    {
        _game.Session.HudInfo.coins = 1000;
        _game.Server.Answer = static question => question.Path.Contains("create") ? null
            : question.Body.Contains("getUserProfile") ? (200, """{"data":{"getUserProfile":{"scores":{"coins":200}}}}""")
            : (200, """{"status":"success","clanId":"7","clanName":"Goats","clanImageId":"07","role":"2"}""");
        Assert.False(_game.Ask<bool>(answered => Teams.CreateTeam("Goats", 0, "Never", TeamType.Open, "07", answered)));
        Assert.True(_game.Ask<bool>(Teams.GetCurrentUserClanDetails));
        _game.RunUntil(() => _game.Session.HudInfo.coins == 200);
    }

    [Fact]
    public void A_late_response_does_not_replace_newer_team_data()
    {
        var (gate, answers) = (new TaskCompletionSource(), 0);
        var isFirst = true;
        _game.Server.Wait = question => question.Path.Contains("leaderboard") && isFirst ? gate.Task : null;
        _game.Root.OwnTeam.Load(_ => answers++);
        _game.RunUntil(() => _game.Server.Questions.Count == 1);
        isFirst = false;
        _game.Server.Answer = static _ => (200, """{"status":"success","clanInfo":{"clanId":"7","name":"New","imageId":"07"}}""");
        _game.Root.OwnTeam.Load(_ => answers++);
        _game.RunUntil(() => answers == 1);
        _game.Server.Answer = static _ => (200, """{"status":"success","clanInfo":{"clanId":"7","name":"Old","imageId":"07"}}""");
        gate.SetResult();
        _game.RunUntil(() => answers == 2);
        Assert.Equal("New", _game.Root.OwnTeam.Known!.clanInfo.name);
    }

    [Fact]
    public void The_previous_teams_data_is_dropped_when_the_player_changes_teams()
    {
        _game.Root.runTimeInfoHandler.currentUserClanId = "7";
        _game.Root.OwnTeam.ApplyServerData(new(new("7", "Goats", "01"), [new("ann", "Ann")]));
        _game.Server.Answer = static question => question.Path.Contains("latest-version")
            ? (200, """{"status":"success","clanId":"8","role":"0"}""")
            : null;
        Assert.True(_game.Ask<bool>(Teams.GetCurrentUserClanDetails));
        Assert.Null(_game.Root.OwnTeam.Known);
    }
}
