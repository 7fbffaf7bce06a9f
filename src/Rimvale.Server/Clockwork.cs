namespace Rimvale.Server;

/// <summary>Lets happen to the players and their gatherings what has come due, without anybody asking.</summary>
sealed class Clockwork(Database database, Func<Players, World> createWorld, FaultLog faults) : IDisposable
{
    /// <summary>So many go to the disk together. In between, those who ask have their turn.</summary>
    const int LargestGroup = 32;

    static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);

    readonly CancellationTokenSource _end = new();
    Task _work = Task.CompletedTask;

    /// <summary>When this looked last. Nobody knows what the clock showed before the start.</summary>
    DateTimeOffset _last = DateTimeOffset.MaxValue;

    public void Start() => _work = Task.Run(Work);

    public async Task Turn()
    {
        var due = await database.ForPlayers.Run<List<(string, Action<World>)>>(players =>
        {
            var now = createWorld(players).Now;
            var wasSetBack = now < _last;
            _last = now;
            return
            [
                .. (wasSetBack ? players.FindDue(now).Union(players.FindAhead(now)) : players.FindDue(now)).Select(FindPlayer),
                .. players.Gatherings.FindDue(wasSetBack ? DateTimeOffset.MaxValue : now).Select(FindGathering),
            ];
        });
        foreach (var group in due.Chunk(LargestGroup))
        {
            if (_end.IsCancellationRequested) return;
            await Task.WhenAll(group.Select(Turn));
        }

        static (string, Action<World>) FindPlayer(string id) => (id, world => world.Players.Find(id)?.Turn(world.Game, world.Now));

        static (string, Action<World>) FindGathering((string Kind, string Key) it) =>
            ($"{it.Kind} {it.Key}", world => world.Gatherings.Find(it.Kind, it.Key)?.Turn(world));
    }

    public void Dispose()
    {
        _end.Cancel();
        _work.GetAwaiter().GetResult();
        _end.Dispose();
    }

    async Task Work()
    {
        using var ticks = new PeriodicTimer(Pause);
        while (!_end.IsCancellationRequested)
        {
            try
            {
                await ticks.WaitForNextTickAsync(_end.Token);
                await Turn();
            }
            catch (OperationCanceledException)
            {
                // The server ends.
            }
            catch (Exception error)
            {
                // Most likely the disk is lost. It may be there again in a second, and whatever it was, others wait for what is due.
                faults.Tell(nameof(Clockwork), error);
            }
        }
    }

    /// <summary>Turns a player or a gathering. If that fails, the others go on.</summary>
    async Task Turn((string Name, Action<World> Turn) due)
    {
        try
        {
            await database.Change(players =>
            {
                due.Turn(createWorld(players));
                return true;
            });
        }
        catch (Exception error)
        {
            faults.Tell($"{nameof(Clockwork)} for {due.Name}", error);
        }
    }
}
