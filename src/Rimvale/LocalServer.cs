using Microsoft.Data.Sqlite;
using Rimvale.Server;

namespace Rimvale;

/// <summary>
/// The server for a player who hasn't chosen one. It runs inside the program, and handles requests on other threads, so that the first
/// frame doesn't wait for it. But while a separate server uses the data in the player's folder, the game plays on that one. When the
/// separate server starts or ends, the open game gets the new address, and goes on.
/// </summary>
/// <param name="describe">Makes the game's settings from a server's address and signing key.</param>
sealed class LocalServer(string playerFolder, string contentFolder, Func<string, string, ServerSettings> describe) : IDisposable
{
    // SQLite's error codes.
    const int ReadOnly = 8;
    const int DiskFailed = 10;
    const int ReadingFailed = DiskFailed | 1 << 8;
    const int Full = 13;
    const int CannotOpen = 14;

    /// <summary>The time between two checks whether a separate server has started or ended.</summary>
    static readonly TimeSpan Pause = TimeSpan.FromSeconds(0.25);

    /// <summary>The time before another attempt if no server can be started while the game is open, for instance on a full disk.</summary>
    static readonly TimeSpan LongPause = TimeSpan.FromSeconds(5);

    readonly string _data = Path.Combine(playerFolder, "Server", "players.db");
    readonly CancellationTokenSource _end = new();
    Task<ServerSettings>? _server;
    bool _hasToldDamage;

    /// <summary>Finds or starts the server, unless that has been done already. After a failure, tries again.</summary>
    public Task<ServerSettings> Begin() => _server is null or { IsFaulted: true } ? _server = Task.Run(FindOrStart) : _server;

    /// <summary>Finds or starts the server, if needed, and returns its settings. Damaged data are reported only the first time.</summary>
    public async Task<ServerSettings> GetSettings()
    {
        var settings = (await Begin()).Latest;
        var isNews = settings.AreDataDamaged && !_hasToldDamage;
        _hasToldDamage |= isNews;
        return settings with { AreDataDamaged = isNews };
    }

    public void Dispose()
    {
        _end.Cancel();
        // The last task is cancelled or has failed. By then, the server inside the program has ended.
        for (var next = _server; next is not null; next = next.IsCompletedSuccessfully ? next.Result.Next : null) Task.WaitAny(next);
    }

    async Task<ServerSettings> FindOrStart()
    {
        while (true)
        {
            if (!SeparateServer.HasClaimed(_data))
            {
                try
                {
                    var server = Start();
                    return describe(server.Address, server.SigningKey) with
                    {
                        AreDataDamaged = server.RescuedData is not null, CopyTime = server.RescuedData?.CopyTime, Next = Follow(server),
                    };
                }
                catch (UnwritableException) when (SeparateServer.HasClaimed(_data))
                {
                    // A separate server has started at the same moment, and was faster.
                }
            }
            else if (SeparateServer.FindAddress(_data) is { } address)
                return describe(address, await File.ReadAllTextAsync(ServerOptions.KeyFileOf(_data))) with { Next = Follow(null, address) };
            await Task.Delay(Pause, _end.Token);
        }
    }

    /// <summary>Waits until a separate server starts or ends, and then finds or starts the next server.</summary>
    /// <param name="own">The server inside the program, which then ends. Null while the game plays on a separate one.</param>
    /// <param name="separate">The address of that separate server.</param>
    async Task<ServerSettings> Follow(GameServer? own, string? separate = null)
    {
        using (own)
        {
            while (own is null ? IsStillAt(separate) : !SeparateServer.HasClaimed(_data)) await Task.Delay(Pause, _end.Token);
        }
        while (true)
        {
            try
            {
                return await FindOrStart();
            }
            catch (Exception error) when (error is not OperationCanceledException)
            {
                Log.Error($"The game's server can't be started again: {error.Message}");
                await Task.Delay(LongPause, _end.Token);
            }
        }
    }

    /// <summary>
    /// Returns whether the separate server is still the same. Another one may have followed between two checks, at another address.
    /// </summary>
    bool IsStillAt(string? separate) =>
        SeparateServer.HasClaimed(_data) && (SeparateServer.FindAddress(_data) is not { } address || address == separate);

    GameServer Start()
    {
        var options = new ServerOptions
        {
            Data = _data,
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
        DataInUseException => RVConstants.Alert_DataInUse,
        // A newer server has written the data.
        InvalidDataException => RVConstants.Alert_Ask_For_Latest_Version,
        SqliteException { SqliteErrorCode: ReadOnly or CannotOpen } => RVConstants.Alert_MayNotSave,
        // If there is no space for the files that SQLite keeps beside the database, it reports a general disk error instead of a full disk.
        SqliteException { SqliteErrorCode: Full }
        or SqliteException { SqliteErrorCode: DiskFailed, SqliteExtendedErrorCode: not ReadingFailed } => RVConstants.Alert_UnableToSave,
        _ => UnwritableException.FindAlert(error),
    };
}
