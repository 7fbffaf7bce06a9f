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
    const int ReadOnly = 8;
    const int DiskFailed = 10;
    const int ReadingFailed = DiskFailed | 1 << 8;
    const int Full = 13;
    const int CannotOpen = 14;

    Task<GameServer>? _server;
    bool _hasToldDamage;

    /// <summary>Lets the server get ready. When that failed before, it is tried anew.</summary>
    public Task<GameServer> Begin() => _server is null or { IsFaulted: true } ? _server = Task.Run(Start) : _server;

    /// <summary>Starts the server, if need be, and tells the game where it is.</summary>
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
        // When what lies beside the data finds no room, it only says that the disk didn't do something.
        SqliteException { SqliteErrorCode: Full }
        or SqliteException { SqliteErrorCode: DiskFailed, SqliteExtendedErrorCode: not ReadingFailed } => RVConstants.Alert_UnableToSave,
        _ => UnwritableException.FindAlert(error),
    };
}
