namespace Rimvale.Game.Tests;

/// <summary>Matches in which one of the players, or the server, can't be reached for a while.</summary>
public sealed class LostLineTests
{
    [Fact]
    public void A_match_continues_after_a_lost_connection_a_minimised_window_and_a_server_restart()
    {
        using var games = new LiveGames();
        var (ann, bob) = (games.Players[0], games.Players[1]);
        games.Meet();
        games.RunFor(3);
        ann.Line.IsCut = true;
        games.RunUntil(() => (ann.Opponent!.Absence, bob.Opponent!.Absence) == (Absence.Player, Absence.Opponent));
        games.RunForReal(4);
        ann.Line.IsCut = false;
        games.RunUntil(AreBothThere);
        games.RunFor(2);

        bob.Host.Pause();
        games.RunUntil(() => ann.Opponent!.Absence == Absence.Opponent);
        bob.Host.Resume();
        games.RunUntil(AreBothThere);
        games.RunFor(2);

        games.RestartServer();
        games.RunUntil(() => !AreBothThere());
        games.RunUntil(AreBothThere);
        games.Shorten(8);
        games.RunUntil(() => games.Players.TrueForAll(static player => player.Results?.IsComplete == true));
        Assert.Null(games.FindDifference(matches: 1));

        bool AreBothThere() => games.Players.TrueForAll(static player => player.Opponent is { Absence: Absence.None });
    }
}
