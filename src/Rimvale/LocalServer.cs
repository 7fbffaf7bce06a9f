using Microsoft.Data.Sqlite;
using Rimvale.Server;

namespace Rimvale;

/// <summary>
/// The server that runs inside the program, unless the player chose another one. It starts and handles requests on other threads, so that
/// the first frame doesn't wait for it.
/// </summary>
sealed class LocalServer(string playerFolder, string contentFolder) : IDisposable
{
    // SQLite's error codes.
    const int ReadOnly = 8;
    const int DiskFailed = 10;
    const int ReadingFailed = DiskFailed | 1 << 8;
    const int Full = 13;
    const int CannotOpen = 14;

    Task<GameServer>? _server;
    bool _hasToldDamage;

    /// <summary>Starts the server, unless it has been started already. After a failed start, tries again.</summary>
    public Task<GameServer> Begin() => _server is null or { IsFaulted: true } ? _server = Task.Run(Start) : _server;

    /// <summary>Starts the server, if needed, and returns its addresses and key. Damaged data are reported only the first time.</summary>
    public async Task<ServerSettings> StartAndGetSettings()
    {
        var server = await Begin();
        var isNews = server.RescuedData is not null && !_hasToldDamage;
        _hasToldDamage |= isNews;
        return new(server.Address, server.GameStateAddress, server.SigningKey)
        {
            AreDataDamaged = isNews, CopyTime = isNews ? server.RescuedData?.CopyTime : null
        };
    }

    public void Dispose()
    {
        if (_server is null) return;
        Task.WaitAny(_server);
        // After a failed start, there is nothing to dispose.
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
            SkipsLessons = ServerOptions.AreLessonsUnwanted,
        };
        try
        {
            return GameServer.Start(options);
        }
        catch (Exception error) when (FindAlert(error) is { } alert)
        {
            throw new UnwritableException(alert, error);
        }
    }

    static string? FindAlert(Exception error) => error switch
    {
        SqliteException { SqliteErrorCode: ReadOnly or CannotOpen } => RVConstants.Alert_MayNotSave,
        // If there is no space for the files that SQLite keeps beside the database, it reports a general disk error instead of a full disk.
        SqliteException { SqliteErrorCode: Full }
        or SqliteException { SqliteErrorCode: DiskFailed, SqliteExtendedErrorCode: not ReadingFailed } => RVConstants.Alert_UnableToSave,
        _ => UnwritableException.FindAlert(error),
    };
}
