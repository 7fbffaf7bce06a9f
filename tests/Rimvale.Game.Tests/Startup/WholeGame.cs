using Microsoft.Data.Sqlite;
using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>The game from the double click on, with its real server behind a <see cref="Game.Tests.Gate"/>.</summary>
sealed class WholeGame : IDisposable
{
    /// <summary>The minutes that a busy machine may take for anything.</summary>
    const double Patience = 1;

    readonly GameServer _server;

    /// <param name="isNew">Whether a new player has their lessons before them. Most tests are about what comes later.</param>
    /// <param name="clock">The server's, by which the game goes too.</param>
    public WholeGame(string folder, HostOptions? options = null, int failedStarts = 0, bool isNew = false, TimeProvider? clock = null)
    {
        _server = GameServer.Start(new()
        {
            Data = Path.Combine(folder, "Server", "players.db"), Content = HostOptions.Headless.ContentFolder, SkipsLessons = !isNew,
            Clock = clock ?? WeekdayClock.Running,
        });
        Gate = new(_server.Address);
        var servers = new ServerSettings(Gate.Address, Gate.Address + new Uri(_server.GameStateAddress).AbsolutePath,
            _server.SigningKey) { RoomsAddress = _server.Address };
        Host = new((options ?? HostOptions.Headless) with { PlayerFolder = folder });
        // The calendar has greeted the player today.
        ArrivalPopups.IsDayChanged(Host.Settings, Host.Clock.UtcNow);
        RimvaleGame.Open(Host, () => failedStarts-- > 0
            ? Task.FromException<ServerSettings>(new IOException("The disk is full."))
            : Task.FromResult(servers));
    }

    public Gate Gate { get; }

    public Host Host { get; }

    public MainGameHandler Root => MainGameHandler.Find(Host)!;

    public string? Scene => Host.Scenes.Open is [var only] ? only.Name : null;

    /// <summary>The alert that the player sees.</summary>
    public AlertContainer? Alert => MainGameHandler.Find(Host)?.popupController.CurrentAlertInfo;

    /// <summary>Presses a button of the alert, once it has arrived.</summary>
    public void Answer(string button)
    {
        Host.RunFor(0.5f);
        Root.popupController.Object.Press(button);
    }

    public void RunToMenu() => RunUntil(() => Scene == "MainMenu" && Host.Find<MainMenuManager>() is not null);

    /// <summary>Leaves the menu as somebody in a hurry does: Play is always at the same place.</summary>
    public void RunToMatch()
    {
        Host.Scenes.Open[0].Root.Press("Play");
        RunUntil(() =>
        {
            if (Scene == "MainMenu") Host.RunUntil(new SimulatedInput(Host).Tap(new(View.Size.X / 2, 196)));
            return Host.Find<AnimationManager>()?.Continue is not null;
        });
    }

    public void RunUntil(Func<bool> condition)
    {
        var time = System.Diagnostics.Stopwatch.StartNew();
        while (!condition())
        {
            Assert.True(time.Elapsed.TotalMinutes < Patience,
                $"What the test waits for didn't happen in a minute. The scene is \"{Scene}\", the alert \"{Alert?.Description.Text}\".");
            Host.Frame(0.02f);
            Thread.Sleep(1);
        }
    }

    /// <summary>Waits for something that comes at home, and closes whatever else greets the player there.</summary>
    public void RunAtHomeUntil(Func<bool> condition)
    {
        var last = Host.Clock.RealNow;
        RunUntil(() =>
        {
            if (condition()) return true;
            if (Host.Clock.RealNow - last < 2) return false;
            last = Host.Clock.RealNow;
            if (Host.Find<MainMenuManager>() is { IsIdleAtHome: false } && Host.Find<LeagueDivisionsManager>() is null)
                new SimulatedInput(Host).Strike(Key.Back);
            return false;
        });
    }

    /// <summary>Changes what the server keeps of the player, past all rules, as SQLite changes a document.</summary>
    public static void Change(string folder, string state)
    {
        using var file = new SqliteConnection($"Data Source={Path.Combine(folder, "Server", "players.db")};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        command.CommandText = $"UPDATE players SET state = {state}";
        command.ExecuteNonQuery();
    }

    public void Dispose()
    {
        Host.Dispose();
        Gate.Dispose();
        _server.Dispose();
    }
}
