using System.Collections.Concurrent;
using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>Tells what went wrong inside the server: each fault when it comes first, and from then on once a minute, however often it comes.</summary>
sealed class FaultLog(Action<string> log, TimeProvider clock)
{
    static readonly TimeSpan Pause = TimeSpan.FromMinutes(1);

    readonly ConcurrentDictionary<string, DateTimeOffset> _told = [];

    public void Tell(string request, Exception error)
    {
        // A disk that fails, fails all requests alike.
        var (fault, text) = error is SqliteException data
            ? ($"data {data.SqliteErrorCode}", $"Changes can't be kept: {data.Message}")
            : ($"{request} {error.GetType()}", $"{request} failed: {error}");
        var now = clock.GetUtcNow();
        if (_told.TryGetValue(fault, out var last) ? (now - last).Duration() >= Pause && _told.TryUpdate(fault, now, last) : _told.TryAdd(fault, now)) log(text);
    }
}
