using System.Collections.Concurrent;
using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>Answers what changes nothing. It waits neither for the disk nor for those who write; a few are answered at the same time.</summary>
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
            // Whatever is written meanwhile, the answer tells of one moment.
            players!.File.Execute("BEGIN");
            var answer = work(players);
            // Nothing has changed, or this fails.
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
            // An error has ended it already.
        }
    }

    /// <summary>Nobody asks any more.</summary>
    public void Dispose()
    {
        foreach (var players in _free) players.File.Dispose();
        _places.Dispose();
    }
}
