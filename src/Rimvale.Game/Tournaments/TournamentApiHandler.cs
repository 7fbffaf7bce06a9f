using System.Text.Json;

namespace Rimvale.Game;

/// <summary>Asks the server how others do in the tournament. Whoever asks is answered once, with nothing when it failed, unless they are gone by then.</summary>
public class TournamentApiHandler(MainGameHandler game)
{
    static readonly JsonSerializerOptions Format = new() { RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true };

    /// <summary>Asks for the first hundred of the player's class, with all that the player did until now.</summary>
    public virtual void GetLeaderboardData(Component asker, Action<TournamentUsers?> answer)
    {
        asker.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            game.outbox.TryAgain();
            yield return Wait.Until(() => game.outbox.Waiting.Count == 0 || game.outbox.Obstacle is not null);
            Ask<TournamentLeaderBoardModel>(
                asker, "tournamentLB", board => answer(board is { status: "success" } ? board.tournamentUsers : null),
                ("username", game.gameSessionManager.UserID), ("page", "1"), ("limit", "100"));
        }
    }

    /// <summary>Asks what somebody scored in each of their matches.</summary>
    public virtual void FetchScoreCardInfo(Component asker, string userName, Action<List<int>?> answer) => Ask<ScoreCardModel>(
        asker, "getMatchScores", card => answer(card is { status: "success" } ? card.matchScores : null), ("username", userName));

    void Ask<T>(Component asker, string name, Action<T?> answer, params IEnumerable<(string, string)> values) where T : class =>
        asker.Run(game.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GET, RVWebRequestHandler.AddQuery($"{game.URL_PREFIX}/tournaments/{name}.json", values), name, reply => answer(Read<T>(reply))));

    static T? Read<T>(WebRequestInfo reply) where T : class
    {
        if (!reply.isSuccess) return null;
        try
        {
            return JsonSerializer.Deserialize<T>(reply.callBackData, Format);
        }
        catch (JsonException error)
        {
            Log.Warning($"The server's answer about the tournament can't be read: {error.Message}");
            return null;
        }
    }
}
