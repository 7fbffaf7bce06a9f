using System.Globalization;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>
/// The queue of updates that change the player's state on the server. Each update is saved to a file before it is sent, and deleted when
/// the server has handled it, perhaps in a later run. They are sent one after the other. Retries use the same nonce, so that the server
/// makes each change only once.
/// </summary>
public sealed class Outbox(MainGameHandler game) : Component
{
    const string FolderName = "Outbox";
    const double ShortestPause = 1;
    const double LongestPause = 30;

    /// <summary>An update that gets no response is retried for this long before the failure is reported, in real seconds.</summary>
    const double Patience = 3;

    /// <summary>An update is set aside after it has failed this often for a reason of its own.</summary>
    const int MaxFailures = 5;

    readonly Queue<Delivery> _waiting = [];
    Task<ServerReply>? _exchange;
    double? _firstTry;
    double _lastTry;
    double _nextTry;
    double _pause = ShortestPause;

    /// <summary>How often the oldest waiting update has failed for a reason of its own, and not because of the connection.</summary>
    int _failures;

    int _lastNumber;

    /// <summary>Raised after a failed attempt to send the oldest update, if <see cref="DeliveryFailure"/> is set.</summary>
    public event Action<WebRequestInfo>? Delayed;

    /// <summary>The updates that the server hasn't handled yet.</summary>
    public IReadOnlyCollection<Delivery> Waiting => _waiting;

    /// <summary>Why the oldest waiting update can't be delivered. Null if there is no failure to report.</summary>
    public WebRequestInfo? DeliveryFailure { get; private set; }

    /// <summary>The number of updates that were added in this run. If it has changed, so has the player's state.</summary>
    public int Count { get; private set; }

    /// <summary>How long the game waits for the server when it closes. Remaining updates are sent after the next start.</summary>
    public TimeSpan ShutdownTimeout { get; set; } = TimeSpan.FromSeconds(2);

    /// <summary>Whether updates can be sent. Before the login, the server wouldn't know whose they are.</summary>
    public bool IsOpen => game.PlayerIdentity.Account != "" && game.runTimeInfoHandler.gameCode != "";

    /// <summary>Adds an update. It will be delivered even if the game closes before that.</summary>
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

    /// <summary>Retries at once, without waiting for the end of the pause or for an attempt whose connection seems to be lost.</summary>
    public void TryAgain()
    {
        EndPause();
        if (_exchange is { IsCompleted: false } && Clock.RealNow - _lastTry >= Patience) _exchange = null;
    }

    /// <summary>Retries at once, and waits until all updates are delivered, or until one can't be delivered.</summary>
    public Wait Deliver()
    {
        EndPause();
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
                // Updates of another account wait until that account is open again.
                if (game.LocalFiles.Read(file, OutboxFormat.Default.OutgoingUpdate) is { } update
                    && update.asker == game.PlayerIdentity.Account)
                    _waiting.Enqueue(new(file, update));
            }
            catch (IOException error)
            {
                // The file stays, because a later start may be able to read it.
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

    void EndPause() => (_nextTry, DeliveryFailure) = (0, null);

    void Send()
    {
        _lastTry = Clock.RealNow;
        _firstTry ??= _lastTry;
        _exchange = game.webRequestHandler.Send(_waiting.Peek().Update);
    }

    /// <summary>Handles the reply to the oldest waiting update. Returns false if the update must be sent again.</summary>
    bool Take(ServerReply reply)
    {
        _exchange = null;
        var delivery = _waiting.Peek();
        var answer = game.webRequestHandler.CreateResult(WEB_REQUEST_TYPE.GRAPH_QUERY, delivery.Update.name, reply);
        if (!answer.isSuccess)
        {
            if (reply.IsCrash) _failures++;
            var isHopeless = _failures >= MaxFailures && (reply.IsCrash || reply.IsBlocked);
            if (!reply.IsRejection && !isHopeless)
            {
                // If there was no response, the connection may soon be back, so report this only after a while. Report any other failure at
                // once.
                if (!reply.IsLost || Clock.RealNow - _firstTry >= Patience * (1 + _failures)) DeliveryFailure = answer;
                _nextTry = answer.isServerDown ? double.PositiveInfinity : Clock.RealNow + _pause;
                _pause = Math.Min(LongestPause, _pause * 2);
                return false;
            }
            Log.Error($"The server will never accept this update, so it is set aside: {delivery.Update.query}");
            if (game.LocalFiles.Has(delivery.File)) game.LocalFiles.SetAside(delivery.File);
        }
        _waiting.Dequeue();
        (DeliveryFailure, _firstTry, _nextTry, _pause, _failures) = (null, null, 0, ShortestPause, 0);
        delivery.Answer = answer;
        game.LocalFiles.Delete(delivery.File);
        return true;
    }

    /// <summary>
    /// Counts a failure if a firewall blocks only this update, for example because of a word in it. In that case, a query still reaches the
    /// server. A hotel's login page blocks queries too, and the update only has to wait.
    /// </summary>
    IEnumerator<Wait> FindCause(Delivery delivery)
    {
        var (isServerReached, question) =
            (false, SessionPartAttribute.GetQuestion(typeof(TutorialProgress), game.ServerCompatibility.ServerVersion));
        yield return Wait.For(Run(game.webRequestHandler.Request(
            WEB_REQUEST_TYPE.GRAPH_QUERY,
            null,
            "findServer",
            reply => isServerReached = reply.isSuccess,
            query: $"{{{question}}}")));
        if (!isServerReached || !_waiting.TryPeek(out var first) || first != delivery) yield break;
        _failures++;
        _pause = ShortestPause;
        _nextTry = Math.Min(_nextTry, Clock.RealNow + ShortestPause);
    }
}

/// <summary>An update in the queue. It is done when the server has handled it or will never accept it.</summary>
public sealed class Delivery(string file, OutgoingUpdate update) : IPending
{
    public OutgoingUpdate Update => update;

    /// <summary>The server's response, or a failure if the server will never accept the update. Null until then.</summary>
    public WebRequestInfo? Answer { get; internal set; }

    public bool IsDone => Answer is not null;

    internal string File => file;
}

/// <summary>An update of the player's state. Every attempt sends the same content.</summary>
/// <param name="asker">The account that sends it.</param>
public sealed record OutgoingUpdate(string asker, string nonce, string userName, string name, string query);

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(OutgoingUpdate))]
sealed partial class OutboxFormat : JsonSerializerContext;
