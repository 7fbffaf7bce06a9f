using System.Globalization;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>
/// Brings the updates of the player's state to the server, come what may. Each is on file before it is sent and stays there until it was
/// answered, perhaps in a later run. They go one after the other, and each always goes with the same nonce, by which the server knows what
/// it did already.
/// </summary>
public sealed class Outbox(MainGameHandler game) : Component
{
    const string FolderName = "Outbox";
    const double ShortestPause = 1;
    const double LongestPause = 30;

    /// <summary>The real seconds in which an update is sent again before anybody hears of lost responses.</summary>
    const double Patience = 3;

    /// <summary>An update that fails this often, while the server takes other requests, will never arrive.</summary>
    const int MostFailures = 5;

    readonly Queue<Delivery> _waiting = [];
    Task<ServerReply>? _exchange;
    double? _firstTry;
    double _nextTry;
    double _pause = ShortestPause;

    /// <summary>The failures that are due to the first update alone.</summary>
    int _failures;

    int _lastNumber;

    /// <summary>Told when the first update doesn't get through.</summary>
    public event Action<WebRequestInfo>? Delayed;

    /// <summary>What the server doesn't know yet, or hasn't answered.</summary>
    public IReadOnlyCollection<Delivery> Waiting => _waiting;

    /// <summary>Why the first update doesn't get through; nothing while it may.</summary>
    public WebRequestInfo? DeliveryFailure { get; private set; }

    /// <summary>How many updates there have been in this run. When it is another than before, the state has changed since.</summary>
    public int Count { get; private set; }

    /// <summary>A game that ends waits no longer for the server. What is left arrives when it starts again.</summary>
    public TimeSpan ShutdownTimeout { get; set; } = TimeSpan.FromSeconds(2);

    /// <summary>Before the player has logged in, the server wouldn't know whose updates these are.</summary>
    public bool IsOpen => game.PlayerIdentity.Account != "" && game.runTimeInfoHandler.gameCode != "";

    /// <summary>Takes an update over. When this returns, it will arrive.</summary>
    public Delivery Add(string name, string query)
    {
        var update = new OutgoingUpdate(game.PlayerIdentity.Account, game.webRequestHandler.GetNonce(),
            game.gameSessionManager.UserID, name, query);
        var delivery = new Delivery($"{FolderName}/{++_lastNumber:D9}.json", update);
        game.LocalFiles.Write(delivery.File, update, OutboxFormat.Default.OutgoingUpdate);
        _waiting.Enqueue(delivery);
        Count++;
        return delivery;
    }

    /// <summary>Tries at once again, instead of after a while.</summary>
    public void TryAgain() => (_nextTry, DeliveryFailure) = (0, null);

    /// <summary>Tries at once, and waits until the server knows everything or can't be told.</summary>
    public Wait Deliver()
    {
        TryAgain();
        return Wait.Until(() => _waiting.Count == 0 || DeliveryFailure is not null || !IsOpen);
    }

    protected override void OnCreated()
    {
        foreach (var file in game.LocalFiles.List(FolderName))
        {
            if (!int.TryParse(Path.GetFileNameWithoutExtension(file), CultureInfo.InvariantCulture, out var number)) continue;
            _lastNumber = number;
            try
            {
                // Those of another account wait until it is back.
                if (game.LocalFiles.Read(file, OutboxFormat.Default.OutgoingUpdate) is { } update
                    && update.asker == game.PlayerIdentity.Account)
                    _waiting.Enqueue(new(file, update));
            }
            catch (IOException error)
            {
                // It stays there for a start at which it can be read.
                Log.Error($"An update of the player's state can't be read: {error.Message}");
            }
        }
    }

    protected override void OnFrame()
    {
        if (_exchange is { IsCompleted: true } exchange && !Take(exchange.Result))
        {
            if (exchange.Result.IsBlocked) Run(FindCause(_waiting.Peek()));
            if (DeliveryFailure is { } obstacle) Delayed?.Invoke(obstacle);
        }
        if (_exchange is null && _waiting.Count > 0 && IsOpen && Clock.RealNow >= _nextTry) Send();
    }

    protected override void OnDestroyed()
    {
        var end = DateTime.UtcNow + ShutdownTimeout;
        while (_waiting.Count > 0 && IsOpen && DeliveryFailure is null && end - DateTime.UtcNow is { Ticks: > 0 } left)
        {
            if (_exchange is null) Send();
            if (_exchange!.Wait(left) && !Take(_exchange.Result)) return;
        }
    }

    void Send()
    {
        _firstTry ??= Clock.RealNow;
        _exchange = game.webRequestHandler.Send(_waiting.Peek().Update);
    }

    /// <summary>Does what the reply to the first update asks for; answers false when the update must be sent again.</summary>
    bool Take(ServerReply reply)
    {
        _exchange = null;
        var delivery = _waiting.Peek();
        var answer = game.webRequestHandler.Judge(WEB_REQUEST_TYPE.GRAPH_QUERY, delivery.Update.name, reply);
        if (!answer.isSuccess)
        {
            if (reply.IsCrash) _failures++;
            var isHopeless = _failures >= MostFailures && (reply.IsCrash || reply.IsBlocked);
            if (!reply.IsRejection && !isHopeless)
            {
                // While the server can be reached, there is no connection to wait for.
                if (!reply.IsLost || Clock.RealNow - _firstTry >= Patience * (1 + _failures)) DeliveryFailure = answer;
                _nextTry = answer.isServerDown ? double.PositiveInfinity : Clock.RealNow + _pause;
                _pause = Math.Min(LongestPause, _pause * 2);
                return false;
            }
            Log.Error($"The server won't ever take this update, so it is set aside: {delivery.Update.query}");
            if (game.LocalFiles.Has(delivery.File)) game.LocalFiles.SetAside(delivery.File);
        }
        _waiting.Dequeue();
        (DeliveryFailure, _firstTry, _nextTry, _pause, _failures) = (null, null, 0, ShortestPause, 0);
        delivery.Answer = answer;
        game.LocalFiles.Delete(delivery.File);
        return true;
    }

    /// <summary>
    /// Finds out whether something on the way refuses only this update, such as a firewall that dislikes a word in it. Then a question
    /// still reaches the server. The login page of a hotel stops everything, and the update only has to wait.
    /// </summary>
    IEnumerator<Wait> FindCause(Delivery delivery)
    {
        var (isServerReached, question) =
            (false, SessionPartAttribute.GetQuestion(typeof(TutorialProgress), game.ServerCompatibility.ServerVersion));
        yield return Wait.For(Run(game.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GRAPH_QUERY,
            game.Servers.GameStateUrl,
            "findServer",
            reply => isServerReached = reply.isSuccess,
            query: $"{{{question}}}")));
        if (!isServerReached || !_waiting.TryPeek(out var first) || first != delivery) yield break;
        _failures++;
        _pause = ShortestPause;
        _nextTry = Math.Min(_nextTry, Clock.RealNow + ShortestPause);
    }
}

/// <summary>An update on its way to the server. It is done when it was answered.</summary>
public sealed class Delivery(string file, OutgoingUpdate update) : IPending
{
    public OutgoingUpdate Update => update;

    /// <summary>What the server said; a failure when it won't ever take the update.</summary>
    public WebRequestInfo? Answer { get; internal set; }

    public bool IsDone => Answer is not null;

    internal string File => file;
}

/// <summary>An update of the player's state as it is sent, be it once or many times.</summary>
/// <param name="asker">The account that sends it.</param>
public sealed record OutgoingUpdate(string asker, string nonce, string userName, string name, string query);

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(OutgoingUpdate))]
sealed partial class OutboxFormat : JsonSerializerContext;
