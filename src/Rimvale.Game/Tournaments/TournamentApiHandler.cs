using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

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
            yield return game.outbox.Deliver();
            Ask(
                asker, "tournamentLB", TournamentFormat.Default.TournamentLeaderBoardModel, board => answer(board is { status: "success" } ? board.tournamentUsers : null),
                ("username", game.gameSessionManager.UserID), ("page", "1"), ("limit", "100"));
        }
    }

    /// <summary>Asks what somebody scored in each of their matches.</summary>
    public virtual void FetchScoreCardInfo(Component asker, string userName, Action<List<int>?> answer) => Ask(
        asker, "getMatchScores", TournamentFormat.Default.ScoreCardModel, card => answer(card is { status: "success" } ? card.matchScores : null), ("username", userName));

    void Ask<T>(Component asker, string name, JsonTypeInfo<T> format, Action<T?> answer, params IEnumerable<(string, string)> values) where T : class =>
        asker.Run(game.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GET, RVWebRequestHandler.AddQuery($"{game.URL_PREFIX}/tournaments/{name}.json", values), name,
            reply => answer(reply.Read(format, "The server's answer about the tournament"))));
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(TournamentLeaderBoardModel))]
[JsonSerializable(typeof(ScoreCardModel))]
sealed partial class TournamentFormat : JsonSerializerContext;
