using System.Collections.Concurrent;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Server.Tests;

/// <summary>A real server on a free port, with its own data and a clock that tests set.</summary>
sealed class TestServer : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-server-");
    readonly SetClock _clock = new();
    readonly ConcurrentDictionary<string, string> _secrets = [];
    GameServer _server;

    /// <param name="data">The path of the data file, or null for a new file.</param>
    public TestServer(string? data = null)
    {
        Data = data ?? Path.Combine(_folder.FullName, "server", "players.db");
        _server = Start();
    }

    /// <summary>The trophies for a win on the first court.</summary>
    public static int TrophiesPerWin { get; } = GameCatalogue.Load(Content.Config).Courts[0].Win;

    public Uri Address => new(_server.Address);

    public string SigningKey => _server.SigningKey;

    /// <summary>The errors that the server has logged.</summary>
    public List<string> Log { get; } = [];

    public string Data { get; }

    public TestClient Connect() => new(_server.Address, _server.SigningKey) { Secrets = _secrets };

    /// <param name="set">Changes the default settings for this start.</param>
    /// <param name="meanwhile">Changes the data while no server is using them.</param>
    public void Restart(Func<ServerOptions, ServerOptions>? set = null, Action<DataFile>? meanwhile = null)
    {
        _server.Dispose();
        if (meanwhile is not null)
        {
            using var file = new DataFile(Data);
            meanwhile(file);
        }
        _server = Start(set);
    }

    public DateTimeOffset Now => _clock.Now;

    public void Pass(TimeSpan time) => _clock.Now += time;

    /// <summary>Applies all changes that are due now, instead of waiting for the server's timer.</summary>
    public Task ApplyDue() => _server.ApplyDue();

    /// <summary>Reads or changes a player's saved state directly, without the checks of a request.</summary>
    public Task<T> Look<T>(string id, Func<Player, T> look) => Change(context => look(context.Players.Get(id)));

    public Task<T> Change<T>(Func<RequestContext, T> change) => _server.Change(change);

    public void Dispose()
    {
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    GameServer Start(Func<ServerOptions, ServerOptions>? set = null)
    {
        var options = new ServerOptions
        {
            Data = Data, Content = Content.Root, Clock = _clock, BuildDate = new(2026, 12, 1, 0, 0, 0, TimeSpan.Zero), Log = Log.Add,
        };
        return GameServer.Start(set is null ? options : set(options));
    }

    sealed class SetClock : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2027, 1, 1, 12, 0, 0, TimeSpan.Zero);

        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

        public override DateTimeOffset GetUtcNow() => Now;
    }
}
