using System.Text.Json;
using static Rimvale.Game.ServerGameStateConstants;

namespace Rimvale.Game;

/// <summary>
/// Talks to the server that keeps the players' state: reads it, downloads it at the start, and sends every change of it. Each call is
/// answered once, but for one that finds the server down: then the game can only start anew.
/// A change arrives whatever happens to the screen, the connection or the game. Reads of the player's own state wait for it.
/// </summary>
public sealed partial class ServerGameState(MainGameHandler game) : Component
{
    static readonly JsonSerializerOptions AnswerFormat = new()
    {
        RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true
    };

    /// <summary>An update that was refused has nothing of its own to give back.</summary>
    static readonly JsonSerializerOptions RefusalFormat = new();

    /// <summary>How many wait for the answer to an update.</summary>
    int _waiting;

    bool _isAskingToTryAgain;

    /// <summary>Sends a change of the player's state. It arrives once, whatever happens to the screen, the connection or the game.</summary>
    /// <param name="actionCallBack">
    /// Gets the answer, or nothing when the server didn't make the change. Here the session takes over what the server answers; the screen
    /// that asked may be gone by then.
    /// </param>
    /// <param name="isAwaited">Whether the player waits for the answer. If not, it comes when it can, and only when the change was made.</param>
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

    /// <summary>Reports a match whose result never reached the server.</summary>
    public void PendingGameResultAPI(string matchID, Action<bool> resultApiCallBack) => UpdateGameState(
        new PendingGameResultRequest(matchID),
        answer => resultApiCallBack(answer is not null));

    protected override void OnCreated()
    {
        game.Outbox.Delayed += OnUpdateDelayed;
        foreach (var delivery in game.Outbox.Waiting) Run(Hear(delivery));

        // The sender is gone with the last run, and the session, which isn't in yet, will be what the server knows.
        static IEnumerator<Wait> Hear(Delivery delivery)
        {
            yield return Wait.For(delivery);
            if (GetResult(delivery.Answer!) is { } result && IsRefused(result))
                Log.Warning($"The server refused an update of an earlier run: {delivery.Update.query}");
        }
    }

    static bool IsRefused(JsonElement result) =>
        result.TryGetProperty(VALIDATION_RESULT, out var validation) && validation.ValueKind == JsonValueKind.False;

    /// <summary>The one result object of a query, if it succeeded.</summary>
    static JsonElement? GetResult(WebRequestInfo reply) =>
        reply.isSuccess && reply.responseObj.EnumerateObject().Last().Value is { ValueKind: JsonValueKind.Object } result ? result : null;

    /// <summary>The answer to an update; nothing when it failed or the server refused it.</summary>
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
            Log.Warning($"The server's answer to the update {update.Kind} can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>Both sides no longer agree on what the player has. Only the server's word counts, so the game begins anew with it.</summary>
    public void TellMismatch() => game.gameSessionManager.DisplayPopUP_withButtons(
        RVConstants.Alert_GameStateMismatched, RVConstants.Alert_Error, RVConstants.Alert_GameStateMismatched);

    /// <summary>Tells the player that the game must load again. That would end a match, so the alert waits until they leave it.</summary>
    /// <param name="isAsked">Whether somebody waits for the server. On the results, they couldn't go on without the alert.</param>
    void TellServerDown(bool isAsked)
    {
        var hasEnded = Host.Find<GameManager>() is not { } match || match.gsm.DidGameEnd();
        if (!IsPlaying() || (isAsked && hasEnded)) Tell();
        else Run(TellLater());

        // Between a match and its rematch there is no match for a moment.
        bool IsPlaying() => IsInMatch || game.sceneSwitcher.GetCurrentlyLoadingLevel == GameScene.Name;

        IEnumerator<Wait> TellLater()
        {
            yield return Wait.Until(() => !IsPlaying());
            Tell();
        }

        void Tell() => game.gameSessionManager.DisplayPopUP_withButtons(
            RVConstants.Alert_SERVER_DOWN, RVConstants.Server_Down_Title, RVConstants.Alert_Reset);
    }

    /// <param name="isAwaited">Whether a button that asks stays locked until the answer is there.</param>
    void Update(string query, string requestAPI, bool isAwaited, Action<WebRequestInfo> answer)
    {
        var delivery = game.Outbox.Add(requestAPI, query);
        if (isAwaited)
        {
            _waiting++;
            // The player should soon get the answer, or hear why not.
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

    /// <summary>Updates arrive later by themselves. Only who waits for an answer must know that it takes longer.</summary>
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

    /// <summary>Reads the player's own state, once the server knows all that they did.</summary>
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
                // What the player did meanwhile may be missing in it.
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
        // A button that asks stays locked until the answer is there.
        Host.CurrentAction?.Await(request);
    }
}
