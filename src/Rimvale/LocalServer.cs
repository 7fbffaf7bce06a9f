using Microsoft.Data.Sqlite;
using Rimvale.Server;

namespace Rimvale;

/// <summary>
/// The game's server within the program, for whoever plays alone. It starts and answers on threads of its own, so that the first
/// picture doesn't wait for it.
/// </summary>
sealed class LocalServer(string playerFolder, string contentFolder) : IDisposable
{
    // As SQLite counts its errors.
    const int Damaged = 11;
    const int NoDatabase = 26;

    Task<GameServer>? _server;

    /// <summary>Starts the server and tells where it is. When that failed before, it is tried anew.</summary>
    public async Task<ServerSettings> Find()
    {
        if (_server is null or { IsFaulted: true }) _server = Task.Run(Start);
        var server = await _server;
        return new(server.Address, server.GameStateAddress, server.SigningKey);
    }

    public void Dispose()
    {
        if (_server is null) return;
        Task.WaitAny(_server);
        // One that didn't start has said why.
        if (_server.IsCompletedSuccessfully) _server.Result.Dispose();
    }

    GameServer Start()
    {
        var folder = Path.Combine(playerFolder, "Server");
        var options = new ServerOptions
        {
            Data = Path.Combine(folder, "players.db"),
            Content = contentFolder,
            Log = Log.Error,
            SkipsLessons = Environment.GetEnvironmentVariable("RIMVALE_SKIP_LESSONS") is "1",
        };
        try
        {
            return GameServer.Start(options);
        }
        catch (SqliteException error) when (error.SqliteErrorCode is Damaged or NoDatabase)
        {
            // With these data nobody could ever play again. The player begins anew, and they are kept.
            var aside = $"{folder} {DateTime.UtcNow:yyyy-MM-dd HHmmss}.aside";
            Directory.Move(folder, aside);
            Log.Error($"The server's data are damaged and were kept as \"{aside}\": {error.Message}");
            return GameServer.Start(options);
        }
    }
}
