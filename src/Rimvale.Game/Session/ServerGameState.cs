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

    /// <summary>
    /// Sends a change that the game has already made. It reaches the server even if the screen closes, the connection is lost or the game
    /// ends, and is never made twice. If only the server can decide, use SendAndWait.
    /// </summary>
    /// <param name="made">
    /// Called with the response if the server made the change, perhaps much later. Update the player's data here: the screen that sent the
    /// change may be closed by then.
    /// </param>
    /// <param name="failed">
    /// Called if the server will never make the change. By default, the player is told that the game must reload.
    /// </param>
    /// <returns>An object that is done when the server has responded.</returns>
    public IPending UpdateGameState<TAnswer>(UpdateRequest<TAnswer> request, Action<TAnswer>? made = null, Action? failed = null)
        where TAnswer : UpdateResult => Update(request, (answer, reply) =>
        {
            if (made is not null && answer is not null) made(answer);
            else if (!reply.isSuccess) (failed ?? TellMismatch)();
        });

    /// <summary>Ends a match on the server. Call this if its result may not have arrived there.</summary>
    public void PendingGameResultAPI(string matchID) =>
        UpdateGameState(new PendingGameResultRequest(matchID), failed: static () => { });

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

    /// <summary>
    /// Tells the player that the game must reload, because its data no longer match the server's. This would end a match, so the alert
    /// waits for the results.
    /// </summary>
    public void TellMismatch() => TellWhen(
        () => !IsPlaying() || Host.Find<GameManager>() is { animationManager.HasContinued: true },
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
        TellWhen(
            () => !IsPlaying() || (isAsked && hasEnded),
            RVConstants.Alert_SERVER_DOWN, RVConstants.Server_Down_Title, RVConstants.Alert_Reset);
    }

    /// <summary>Shows an alert after which the game reloads, as soon as a condition is met.</summary>
    void TellWhen(Func<bool> condition, Wording description, Wording title, string analyticsEvent)
    {
        if (condition()) Tell();
        else Run(TellLater());

        IEnumerator<Wait> TellLater()
        {
            yield return Wait.Until(condition);
            Tell();
        }

        void Tell() => game.gameSessionManager.DisplayPopUP_withButtons(description, title, analyticsEvent);
    }

    /// <summary>Whether a match or its results are open. Between a match and its rematch, no match is open for a moment.</summary>
    bool IsPlaying() => IsInMatch || game.sceneSwitcher.GetCurrentlyLoadingLevel == GameScene.Name;

    /// <param name="answered">
    /// Called once with the response, and with its content if the change was made. Requests with <see cref="UpdateAttribute.MayBeRefused"/>
    /// also get the content if the server refuses.
    /// </param>
    /// <returns>The routine that waits for the response and then calls back.</returns>
    Routine Update<TAnswer>(UpdateRequest<TAnswer> request, Action<TAnswer?, WebRequestInfo> answered) where TAnswer : UpdateResult
    {
        var query = new QueryData(request);
        var delivery = game.Outbox.Add(query.Kind, query.ConstructQuery(game.ServerCompatibility.ServerVersion));
        return Run(Hear());

        IEnumerator<Wait> Hear()
        {
            yield return Wait.For(delivery);
            var reply = delivery.Answer!;
            answered(GetResult(reply) is { } result ? ReadAnswer<TAnswer>(query, result) : null, reply);
        }
    }

    /// <summary>Tells the player if the server is down. Otherwise the updates just arrive later.</summary>
    void OnUpdateDelayed(WebRequestInfo reply)
    {
        if (reply.isServerDown) TellServerDown(isAsked: _waiting > 0);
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
            null,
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
