namespace Rimvale.Game;

/// <summary>
/// The requests for the results of the tournament's players. Each callback is called once, with null after a failure. It isn't called if
/// the asker has been destroyed by then.
/// </summary>
public class TournamentApiHandler(MainGameHandler game)
{
    /// <summary>
    /// Requests the ranking of the 100 players and bots in the player's group. Sends the player's pending updates first, so that they are
    /// included. For players who aren't in the tournament, the server sends a group of their class once nobody can join any more.
    /// </summary>
    public virtual void GetLeaderboardData(Component asker, Action<TournamentUsers?> answer)
    {
        asker.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return game.Outbox.Deliver();
            game.webRequestHandler.SendRequest(new TournamentPlacesRequest(game.gameSessionManager.UserID, 1, 100),
                board => answer(board?.tournamentUsers), asker);
        }
    }

    /// <summary>Requests a player's score in each of their matches.</summary>
    public virtual void FetchScoreCardInfo(Component asker, string userName, Action<List<int>?> answer) =>
        game.webRequestHandler.SendRequest(new MatchScoresRequest(userName), card => answer(card?.matchScores), asker);
}
