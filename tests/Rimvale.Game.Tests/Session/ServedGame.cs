using Microsoft.Data.Sqlite;
using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>
/// A game with a real server, for a player who has finished the lessons. Both use a clock that the test sets, and both can be restarted.
/// </summary>
sealed class ServedGame : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-served-");
    readonly RewardBoxesTests.SetClock _clock = new();
    GameServer _server = null!;
    TestGame? _game;
    string _machine = "game";
    string _serverName = "server";
    readonly List<string> _foldersOfOtherAddresses = [];

    /// <param name="isBehindProxy">Whether the game's requests go through a <see cref="SpoilingProxy"/>.</param>
    public ServedGame(bool isBehindProxy = false)
    {
        StartServer();
        if (isBehindProxy) Proxy = new(_server.Address);
    }

    public SpoilingProxy? Proxy { get; }

    public TestGame Game => _game ??= StartGame();

    public MainGameHandler Root => Game.Root;

    public DateTimeOffset Now => _clock.Now;

    /// <summary>Lets time pass for the server, and for the game if it runs.</summary>
    public void Pass(TimeSpan time)
    {
        if (_game is not null) Settle();
        _clock.Now += time;
        // Apply what is due now. By itself, the server would take up to a second.
        _server.ApplyDue().Wait();
        SetGameClock();
    }

    /// <summary>Leaves the window minimised for some time. The game must find out by itself how late it is.</summary>
    public void StayAway(TimeSpan time)
    {
        Settle();
        _clock.Now += time;
        _server.ApplyDue().Wait();
        Game.StayAway((int)time.TotalSeconds);
    }

    /// <summary>
    /// Lets the computer sleep, with the game and the server open. The game wakes up first: the server applies what is due up to a second
    /// later.
    /// </summary>
    public void Sleep(TimeSpan time)
    {
        Settle();
        // The server's clock stands still while the game runs. Without catching up, the server would be later each time.
        _clock.Now = DateTimeOffset.FromUnixTimeMilliseconds(Root.serverTimer.ServerTimeStampInMilliSec) + time;
        ((SteppedTime)Game.Host.Options.WallClock).Advance(time);
    }

    /// <summary>Closes the game. It starts again when the test next uses it.</summary>
    /// <param name="waits">Whether to wait until all changes from the game have reached the server.</param>
    public void Leave(bool waits = true)
    {
        if (waits) Settle();
        _game?.Dispose();
        _game = null;
    }

    /// <summary>Ends the game even if the server hasn't responded to all changes yet. It starts again when the test next uses it.</summary>
    public void Kill()
    {
        Root.Outbox.ShutdownTimeout = TimeSpan.Zero;
        _game!.Dispose();
        _game = null;
    }

    /// <summary>The game's folder on the current machine.</summary>
    public string Folder => Path.Combine(_folder.FullName, _machine);

    /// <summary>Closes the game and goes to another machine, which has files of its own.</summary>
    public void GoTo(string machine, bool waits = true)
    {
        Leave(waits);
        _machine = machine;
    }

    /// <summary>Copies the current machine's files to another machine. There, the game starts as if it had been killed now.</summary>
    public void CopyTo(string machine)
    {
        foreach (var file in Directory.EnumerateFiles(Path.Combine(Folder, LocalFiles.Root), "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(_folder.FullName, machine, Path.GetRelativePath(Folder, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }

    /// <summary>Closes the game and goes to the same server by another address, for which this machine has a new folder.</summary>
    public void GoToAddress(string folder)
    {
        _foldersOfOtherAddresses.Add(Folder);
        GoTo(folder);
    }

    /// <summary>Closes the game and starts a server with other data. The next game plays there.</summary>
    public void GoToServer(string name)
    {
        Leave();
        _server.Dispose();
        _serverName = name;
        StartServer();
    }

    /// <param name="pause">How long the game and the server are off.</param>
    public void RestartServer(TimeSpan pause = default)
    {
        Leave();
        _server.Dispose();
        _clock.Now += pause;
        StartServer();
    }

    /// <summary>
    /// Changes the player's state directly in the server's database, without any checks. The new state is an SQL expression.
    /// </summary>
    public void Change(string state)
    {
        Leave();
        _server.Dispose();
        using (var file = new SqliteConnection($"Data Source={Data};Pooling=False"))
        {
            file.Open();
            using var command = file.CreateCommand();
            command.CommandText = $"UPDATE players SET state = {state}";
            command.ExecuteNonQuery();
        }
        StartServer();
    }

    /// <summary>Records at the server that the player has done something that counts for quests.</summary>
    public void Do(QuestEventType deed, int times)
    {
        var account = Root.PlayerIdentity.Account;
        _server.Change(context =>
        {
            context.Players.Get(account).deeds.Add(deed, times);
            return true;
        }).Wait();
    }

    /// <summary>Plays a match that lasts a minute.</summary>
    /// <param name="match">The match, or null for a regular one on the first court.</param>
    public void Play(bool hasWon, CurrentMatch? match = null)
    {
        RewardBoxesTests.Play(Game, _clock, hasWon, match);
        Settle();
    }

    /// <summary>
    /// Plays a match without a connection. The connection returns after a pause, during which the game either stays open or is closed.
    /// </summary>
    public void PlayOffline(bool hasWon, CurrentMatch match, TimeSpan pause, bool isClosed)
    {
        Settle();
        Proxy!.Spoil = static _ => new(503, ReachesServer: false);
        RewardBoxesTests.Play(Game, _clock, hasWon, match);
        if (isClosed)
        {
            Root.Outbox.ShutdownTimeout = default;
            Game.Dispose();
            _game = null;
        }
        _clock.Now += pause;
        _server.ApplyDue().Wait();
        SetGameClock();
        Proxy.Spoil = static _ => null;
        Root.Outbox.TryAgain();
        Settle();
    }

    /// <summary>Waits until all changes from the game have reached the server.</summary>
    public void Settle() => Game.RunUntil(() => Root.Outbox.Waiting.Count == 0);

    /// <summary>Closes what was opened above the menu, such as rewards.</summary>
    public void ClosePanels() => RVPopupCanvas.Of(Game.Host).DestroyPopup();

    public void Dispose()
    {
        _game?.Dispose();
        Proxy?.Dispose();
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    string Data => Path.Combine(_folder.FullName, _serverName, "players.db");

    void StartServer()
    {
        _server = GameServer.Start(new()
        {
            Data = Data, Content = HostOptions.Headless.ContentFolder, Clock = _clock, SkipsLessons = true,
        });
        if (Proxy is not null) Proxy.Server = _server.Address;
    }

    TestGame StartGame()
    {
        var address = Proxy?.Address ?? _server.Address;
        var states = address + new Uri(_server.GameStateAddress).AbsolutePath;
        var servers = new ServerSettings(address, states, _server.SigningKey)
        {
            RoomsAddress = _server.Address, FoldersOfOtherAddresses = _foldersOfOtherAddresses,
        };
        var game = _game = new(servers, Folder);
        game.Root.InitVDOperations();
        game.RunUntil(() => game.Root.IsDestroyed || game.Root.runTimeInfoHandler.launchOperationsCompleted);
        // The game ends if the server doesn't know its player. The next start opens another of this machine's games, or a new one.
        if (game.Root.IsDestroyed)
        {
            game.Dispose();
            return StartGame();
        }
        SetGameClock();
        return game;
    }

    void SetGameClock()
    {
        if (_game is not null) _game.Root.serverTimer.ServerStartTimeInMilliSec = _clock.Now.ToUnixTimeMilliseconds();
    }
}
