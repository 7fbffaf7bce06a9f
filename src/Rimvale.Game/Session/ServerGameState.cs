using System.Text.Json;
using static Rimvale.Game.ServerGameStateConstants;

namespace Rimvale.Game;

/// <summary>
/// Talks to the server that keeps the players' state: reads it, downloads it at the start, and sends every change of it. Each call is
/// answered once, but for one that finds the server down: then the game can only start anew.
/// </summary>
public sealed partial class ServerGameState(MainGameHandler game) : Component
{
    /// <summary>Sends a change of the player's state.</summary>
    /// <param name="actionCallBack">Gets the parts of the state that were asked for, by name, or nothing when the change failed.</param>
    public void UpdateGameState(QueryData queryData, Action<IReadOnlyDictionary<string, JsonElement>?>? actionCallBack = null)
    {
        Send(queryData.ConstructQuery(), queryData.requestUpdateType.ToString(), reply =>
            actionCallBack?.Invoke(GetResult(reply) is { } result ? ReadUpdate(queryData, result) : null), isAwaited: actionCallBack is not null);
    }

    /// <summary>Reports a match whose result never reached the server.</summary>
    public void PendingGameResultAPI(string matchID, Action<bool> resultApiCallBack) => UpdateGameState(
        new(new PendingGameResultRequest(matchID)),
        parts => resultApiCallBack(parts is not null));

    /// <summary>The one result object of a query, if it succeeded.</summary>
    static JsonElement? GetResult(WebRequestInfo reply) =>
        reply.isSuccess && reply.responseObj.EnumerateObject().Last().Value is { ValueKind: JsonValueKind.Object } result ? result : null;

    /// <summary>The parts that an update asked for; nothing when it failed or the server refused it.</summary>
    Dictionary<string, JsonElement>? ReadUpdate(QueryData queryData, JsonElement result)
    {
        if (!result.TryGetProperty(STATUS, out var status) || status.ToString() != "200") return null;

        var isPurchase = queryData.requestUpdateType == SERVER_UPDATE_REQUEST_TYPE.ON_PURCHASE_ITEM;
        var isRefused = result.TryGetProperty(VALIDATION_RESULT, out var validation) && validation.ValueKind == JsonValueKind.False;
        if (isRefused && !isPurchase)
        {
            // Both sides no longer agree on what the player has. Only the server's word counts.
            Log.Warning($"The server refused the update {queryData.requestUpdateType}.");
            game.gameSessionManager.DisplayPopUP_withButtons(
                game.GetText(RVConstants.Alert_GameStateMismatched),
                game.GetText(RVConstants.Alert_Error),
                RVConstants.Alert_GameStateMismatched);
            return null;
        }

        var parts = new Dictionary<string, JsonElement>();
        // Who buys is told of the refusal, whether they asked or not.
        if (isRefused) parts[VALIDATION_RESULT] = validation;
        foreach (var name in queryData.statusResponseString)
        {
            if (!result.TryGetProperty(name, out var part)) continue;
            if (part.ValueKind != JsonValueKind.Null)
            {
                parts[name] = part;
            }
            else if (!isPurchase)
            {
                Log.Warning($"The server answered the update {queryData.requestUpdateType} without \"{name}\".");
                return null;
            }
        }
        return parts;
    }

    /// <param name="isAwaited">Whether a button that asks stays locked until the answer is there.</param>
    void Send(string query, string requestAPI, Action<WebRequestInfo> answer, string? userName = null, bool isAwaited = true)
    {
        var request = Run(game.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GRAPH_QUERY,
            game.Servers.GameStateUrl,
            requestAPI,
            reply =>
            {
                if (reply.isServerDown)
                {
                    game.gameSessionManager.DisplayPopUP_withButtons(
                        game.GetText(RVConstants.Alert_SERVER_DOWN), RVConstants.Server_Down_Title, RVConstants.Alert_Reset);
                }
                else
                {
                    answer(reply);
                }
            },
            query: query,
            userName: userName));
        if (isAwaited) Host.Errand?.Await(request);
    }
}
