namespace Rimvale.Server;

/// <summary>A timer that regularly applies the due changes to players and shared records, without waiting for a request.</summary>
sealed class DueTimer(Database database, Func<Players, RequestContext> createContext, FaultLog faults) : IDisposable
{
    /// <summary>
    /// The maximum number of players and shared records that are updated together. Between two groups, requests get their turn.
    /// </summary>
    const int LargestGroup = 32;

    static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);

    readonly CancellationTokenSource _end = new();
    readonly SemaphoreSlim _check = new(1);
    Task _work = Task.CompletedTask;

    /// <summary>
    /// The time of the last check. It starts with the maximum, so that the first check acts as if the clock was set back: that may have
    /// happened while the server was off.
    /// </summary>
    DateTimeOffset _last = DateTimeOffset.MaxValue;

    public void Start() => _work = Task.Run(Work);

    /// <summary>
    /// Applies all changes that are due by now. If another check is running, waits for it first, because that one may still be applying
    /// some of them.
    /// </summary>
    public async Task ApplyDue()
    {
        await _check.WaitAsync();
        try
        {
            await Check();
        }
        finally
        {
            _check.Release();
        }
    }

    public void Dispose()
    {
        _end.Cancel();
        _work.GetAwaiter().GetResult();
        _end.Dispose();
        _check.Dispose();
    }

    async Task Check()
    {
        var due = await database.ForPlayers.Run<List<(string, Action<RequestContext>)>>(players =>
        {
            var now = createContext(players).Now;
            var wasSetBack = now < _last;
            _last = now;
            return
            [
                .. (wasSetBack ? players.FindDue(now).Union(players.FindAhead(now)) : players.FindDue(now)).Select(FindPlayer),
                .. players.SharedRecords.FindDue(wasSetBack ? DateTimeOffset.MaxValue : now).Select(FindSharedRecord),
            ];
        });
        foreach (var group in due.Chunk(LargestGroup))
        {
            if (_end.IsCancellationRequested) return;
            await Task.WhenAll(group.Select(ApplyDue));
        }

        static (string, Action<RequestContext>) FindPlayer(string id) =>
            (id, context => context.Players.Find(id)?.ApplyDue(context.Game, context.Now));

        static (string, Action<RequestContext>) FindSharedRecord((string Kind, string Key) it) =>
            ($"{it.Kind} {it.Key}", context => context.SharedRecords.Find(it.Kind, it.Key)?.ApplyDue(context));
    }

    async Task Work()
    {
        using var ticks = new PeriodicTimer(Pause);
        while (!_end.IsCancellationRequested)
        {
            try
            {
                await ticks.WaitForNextTickAsync(_end.Token);
                await ApplyDue();
            }
            catch (OperationCanceledException)
            {
                // The server is stopping.
            }
            catch (Exception error)
            {
                // Most likely the disk is unavailable, and it may be back in a second. Whatever the error, the timer must keep running.
                faults.Tell(nameof(DueTimer), error);
            }
        }
    }

    /// <summary>
    /// Applies the due changes to one player or shared record. An error is only logged, so that the others still get their changes.
    /// </summary>
    async Task ApplyDue((string Name, Action<RequestContext> ApplyChanges) due)
    {
        try
        {
            await database.Change(players =>
            {
                due.ApplyChanges(createContext(players));
                return true;
            });
        }
        catch (Exception error)
        {
            faults.Tell($"{nameof(DueTimer)} for {due.Name}", error);
        }
    }
}
