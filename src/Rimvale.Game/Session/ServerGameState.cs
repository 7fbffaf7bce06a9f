using System.Text.Json;
using static Rimvale.Game.ServerGameStateConstants;

namespace Rimvale.Game;

/// <summary>
/// The client of the server that keeps the players' state. It downloads the player's state and sends every change of it. Each request that
/// the player waits for calls back once, unless the server is down and the game must reload. Changes reach the server even if the screen
/// closes, the connection is lost or the game ends. Before the game reads the player's own state, it waits until all changes have arrived.
/// </summary>
public sealed partial class ServerGameState(MainGameHandler game) : Component
{
    static readonly JsonSerializerOptions AnswerFormat = new()
    {
        RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true
    };

    /// <summary>Options for the response to a refused update, which lacks the fields of a normal one.</summary>
    static readonly JsonSerializerOptions RefusalFormat = new();

    /// <summary>The number of updates whose responses the player is waiting for.</summary>
    int _waiting;

    bool _isAskingToTryAgain;

    /// <summary>
    /// Sends a change of the player's state. It reaches the server even if the screen closes, the connection is lost or the game ends, and
    /// is never made twice.
    /// </summary>
    /// <param name="actionCallBack">
    /// Called with the response, or with null if the change failed. Requests with <see cref="UpdateAttribute.MayBeRefused"/> also get a
    /// response if the server refuses. Update the player's data here: the screen that sent the change may be closed by then.
    /// </param>
    /// <param name="isAwaited">
    /// Whether the player waits for the response. If not, the callback may come much later, and only if the change was made.
    /// </param>
    public void UpdateGameState<TAnswer>(UpdateRequest<TAnswer> request, Action<TAnswer?>? actionCallBack = null, bool isAwaited = true)
        where TAnswer : UpdateResult
    {
        var queryData = new QueryData(request);
        Update(queryData.ConstructQuery(game.ServerCompatibility.ServerVersion), queryData.Kind,
            isAwaited && actionCallBack is not null, reply =>
            {
                var answer = GetResult(reply) is { } result ? ReadAnswer<TAnswer>(queryData, result) : null;
                if (actionCallBack is not null && (isAwaited || answer is not null)) actionCallBack(answer);
                else if (!reply.isSuccess) TellMismatch();
            });
    }

    /// <summary>Ends a match on the server. Call this if its result may not have arrived there.</summary>
    public void PendingGameResultAPI(string matchID, Action<bool> resultApiCallBack) => UpdateGameState(
        new PendingGameResultRequest(matchID),
        answer => resultApiCallBack(answer is not null));

    protected override void OnCreated()
    {
        game.Outbox.Delayed += OnUpdateDelayed;
        foreach (var delivery in game.Outbox.Waiting) Run(Hear(delivery));

        // These updates are from an earlier run, so there is no callback. The session is only downloaded after them and includes their
        // changes.
        static IEnumerator<Wait> Hear(Delivery delivery)
        {
            yield return Wait.For(delivery);
            if (GetResult(delivery.Answer!) is { } result && IsRefused(result))
                Log.Warning($"The server refused an update from an earlier run: {delivery.Update.query}");
        }
    }

    static bool IsRefused(JsonElement result) =>
        result.TryGetProperty(VALIDATION_RESULT, out var validation) && validation.ValueKind == JsonValueKind.False;

    /// <summary>Returns the result object of a query, or null if the query failed.</summary>
    static JsonElement? GetResult(WebRequestInfo reply) =>
        reply.isSuccess && reply.responseObj.EnumerateObject().Last().Value is { ValueKind: JsonValueKind.Object } result ? result : null;

    /// <summary>
    /// Returns the response to an update, or null if the update failed. If the server refuses an update that doesn't expect a refusal, the
    /// player is told that the game must reload.
    /// </summary>
    TAnswer? ReadAnswer<TAnswer>(QueryData update, JsonElement result) where TAnswer : UpdateResult
    {
        if (!result.TryGetProperty(STATUS, out var status) || status.ToString() != "200") return null;

        var isRefused = IsRefused(result);
        if (isRefused && !update.MayBeRefused)
        {
            Log.Warning($"The server refused the update {update.Kind}.");
            TellMismatch();
            return null;
        }
        try
        {
            return result.Deserialize<TAnswer>(isRefused ? RefusalFormat : AnswerFormat);
        }
        catch (JsonException error)
        {
            Log.Warning($"The server's response to the update {update.Kind} can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>Tells the player that the game must reload, because its data no longer match the server's.</summary>
    public void TellMismatch() => game.gameSessionManager.DisplayPopUP_withButtons(
        RVConstants.Alert_GameStateMismatched, RVConstants.Alert_Error, RVConstants.Alert_GameStateMismatched);

    /// <summary>
    /// Tells the player that the server is down and the game must reload. This would end a match, so the alert waits until the player
    /// leaves it.
    /// </summary>
    /// <param name="isAsked">
    /// Whether the player waits for the server. If so, the alert also appears on the results screen, because the player can't continue
    /// there without the server.
    /// </param>
    void TellServerDown(bool isAsked)
    {
        var hasEnded = Host.Find<GameManager>() is not { } match || match.gsm.DidGameEnd();
        if (!IsPlaying() || (isAsked && hasEnded)) Tell();
        else Run(TellLater());

        // Between a match and its rematch, no match is open for a moment.
        bool IsPlaying() => IsInMatch || game.sceneSwitcher.GetCurrentlyLoadingLevel == GameScene.Name;

        IEnumerator<Wait> TellLater()
        {
            yield return Wait.Until(() => !IsPlaying());
            Tell();
        }

        void Tell() => game.gameSessionManager.DisplayPopUP_withButtons(
            RVConstants.Alert_SERVER_DOWN, RVConstants.Server_Down_Title, RVConstants.Alert_Reset);
    }

    /// <param name="isAwaited">Whether the button that the player pressed stays locked until the response arrives.</param>
    void Update(string query, string requestAPI, bool isAwaited, Action<WebRequestInfo> answer)
    {
        var delivery = game.Outbox.Add(requestAPI, query);
        if (isAwaited)
        {
            _waiting++;
            // The player is waiting, so don't wait for the next retry.
            game.Outbox.TryAgain();
        }
        var hearing = Run(Hear());
        if (isAwaited) Host.CurrentAction?.Await(hearing);

        IEnumerator<Wait> Hear()
        {
            yield return Wait.For(delivery);
            if (isAwaited) _waiting--;
            answer(delivery.Answer!);
        }
    }

    /// <summary>
    /// Tells the player about a delay if they wait for a response, or if the server is down. Otherwise the updates just arrive later.
    /// </summary>
    void OnUpdateDelayed(WebRequestInfo reply)
    {
        if (reply.isServerDown)
        {
            TellServerDown(isAsked: _waiting > 0);
        }
        else if (_waiting > 0 && !_isAskingToTryAgain && !IsInMatch)
        {
            _isAskingToTryAgain = true;
            game.AskToTryAgain(() =>
            {
                _isAskingToTryAgain = false;
                game.Outbox.TryAgain();
            }, canLeave: false, holds: () => _waiting > 0);
        }
    }

    /// <summary>Reads the player's own state, after all updates have reached the server.</summary>
    void SendAfterUpdates(string query, string requestAPI, Action<WebRequestInfo> answer)
    {
        var steps = Run(Steps());
        Host.CurrentAction?.Await(steps);

        IEnumerator<Wait> Steps()
        {
            yield return game.Outbox.Deliver();
            if (game.Outbox.DeliveryFailure is { } obstacle)
            {
                if (obstacle.isServerDown) TellServerDown(isAsked: true);
                else answer(obstacle);
                yield break;
            }
            var known = game.Outbox.Count;
            Send(query, requestAPI, reply =>
            {
                // The response may lack updates that were added in the meantime, so ask again.
                if (reply.isSuccess && game.Outbox.Count != known) SendAfterUpdates(query, requestAPI, answer);
                else answer(reply);
            });
        }
    }

    void Send(string query, string requestAPI, Action<WebRequestInfo> answer, string? userName = null)
    {
        var request = Run(game.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GRAPH_QUERY,
            game.Servers.GameStateUrl,
            requestAPI,
            reply =>
            {
                if (reply.isServerDown) TellServerDown(isAsked: true);
                else answer(reply);
            },
            query: query,
            userName: userName));
        // The button that the player pressed stays locked until the response arrives.
        Host.CurrentAction?.Await(request);
    }
}
