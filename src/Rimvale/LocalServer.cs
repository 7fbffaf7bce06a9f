using Rimvale.Server;

namespace Rimvale;

/// <summary>
/// The game's server within the program, for whoever plays alone. It starts and answers on threads of its own, so that the first
/// picture doesn't wait for it.
/// </summary>
sealed class LocalServer(string playerFolder, string contentFolder) : IDisposable
{
    Task<GameServer?>? _server;

    /// <summary>Starts the server, unless it was started already.</summary>
    public void Start() => _server ??= Task.Run(() => Start(playerFolder, contentFolder));

    public void Dispose() => _server?.GetAwaiter().GetResult()?.Dispose();

    static GameServer? Start(string playerFolder, string contentFolder)
    {
        try
        {
            return GameServer.Start(new ServerOptions
            {
                Data = Path.Combine(playerFolder, "Server", "players.db"),
                Content = contentFolder,
                Log = Log.Error,
            });
        }
        catch (Exception error)
        {
            Log.Error($"The game's server can't start: {error.Message}");
            return null;
        }
    }
}
