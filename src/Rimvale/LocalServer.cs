using Rimvale.Server;

namespace Rimvale;

/// <summary>
/// The game's server within the program, for whoever plays alone. It starts and answers on threads of its own, so that the first
/// picture doesn't wait for it.
/// </summary>
sealed class LocalServer(string playerFolder, string contentFolder) : IDisposable
{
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
        // One that didn't start has said why.
        if (_server is { IsFaulted: false }) _server.GetAwaiter().GetResult().Dispose();
    }

    GameServer Start() => GameServer.Start(new ServerOptions
    {
        Data = Path.Combine(playerFolder, "Server", "players.db"),
        Content = contentFolder,
        Log = Log.Error,
    });
}
