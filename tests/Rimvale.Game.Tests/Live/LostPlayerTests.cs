namespace Rimvale.Game.Tests;

/// <summary>Matches in which one of the players leaves and doesn't come back.</summary>
public sealed class LostPlayerTests
{
    [Fact]
    public void A_player_whose_game_is_killed_loses_and_has_the_result_at_the_next_start()
    {
        using var games = new LiveGames();
        var (ann, bob) = (games.Players[0], games.Players[1]);
        games.Meet();
        games.RunFor(2);
        // Cut the connection first, so that the server isn't told that the game closes.
        bob.Line.IsCut = true;
        games.Close(bob);
        games.RunUntil(() => ann.Results?.IsComplete == true);
        Assert.Contains("Player",
            ann.Results!.Object.Texts().Single(static text => text.EndsWith("The win is yours.", StringComparison.Ordinal)));
        bob = games.Add(1);
        games.RunUntil(() => bob.Root.runTimeInfoHandler.launchOperationsCompleted);
        Assert.Null(games.FindDifference(matches: 1));
    }

    [Fact]
    public void Both_games_show_the_same_score_if_a_player_loses_by_leaving_too_often()
    {
        using var games = new LiveGames();
        var bob = games.Players[1];
        games.Meet();
        games.RunFor(2);
        // Bob's last points don't reach Ann's game any more.
        bob.Match!.gsm.PlayerScored(bob.Match.Own.State, 2, animationTime: 0);
        for (var i = 0; i < 12; i++)
        {
            bob.Host.Pause();
            bob.Host.Resume();
        }
        games.RunUntil(() => games.Players.TrueForAll(static player => player.Results?.IsComplete == true));
        Assert.Null(games.FindDifference(matches: 1));
    }
}
