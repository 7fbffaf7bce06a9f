using System.Collections.Concurrent;
using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>
/// A few connections for requests that change nothing. They run at the same time, and don't wait for the disk or for changes.
/// </summary>
sealed class ReadConnectionPool : IDisposable
{
    readonly SemaphoreSlim _places;
    readonly ConcurrentBag<Players> _free = [];

    public ReadConnectionPool(string path, int count, PublicPlayers publicPlayers)
    {
        _places = new(count);
        for (var i = 0; i < count; i++) _free.Add(new(new(path, isReadOnly: true), publicPlayers));
    }

    public async Task<T> Run<T>(Func<Players, T> work)
    {
        await _places.WaitAsync();
        _free.TryTake(out var players);
        try
        {
            // All that a request reads comes from the same moment, even if changes are saved meanwhile.
            players!.File.Execute("BEGIN");
            var answer = work(players);
            // This throws if the request has changed anything. Otherwise, it keeps the loaded players in memory for the next requests.
            players.Save();
            return answer;
        }
        finally
        {
            players!.DiscardChanges();
            End(players.File);
            _free.Add(players);
            _places.Release();
        }
    }

    static void End(DataFile file)
    {
        try
        {
            file.Execute("ROLLBACK");
        }
        catch (SqliteException)
        {
            // The error has already ended the transaction.
        }
    }

    /// <summary>Closes the connections. Call this only after all requests have finished.</summary>
    public void Dispose()
    {
        foreach (var players in _free) players.File.Dispose();
        _places.Dispose();
    }
}
