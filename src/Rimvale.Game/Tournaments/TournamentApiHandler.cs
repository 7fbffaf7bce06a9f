namespace Rimvale.Game;

/// <summary>Asks the server how others do in the tournament. Whoever asks is answered once, with nothing when it failed, unless they are gone by then.</summary>
public class TournamentApiHandler(MainGameHandler game)
{
    /// <summary>Asks for the first hundred of the player's class, with all that the player did until now.</summary>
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

    /// <summary>Asks what somebody scored in each of their matches.</summary>
    public virtual void FetchScoreCardInfo(Component asker, string userName, Action<List<int>?> answer) =>
        game.webRequestHandler.SendRequest(new MatchScoresRequest(userName), card => answer(card?.matchScores), asker);
}
