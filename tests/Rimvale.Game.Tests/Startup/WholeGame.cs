using Microsoft.Data.Sqlite;
using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>The whole game, from its launch on, with a real server behind a <see cref="Game.Tests.Gate"/>.</summary>
sealed class WholeGame : IDisposable
{
    /// <summary>The maximum time to wait for a condition, in minutes. It is long because the machine may be busy.</summary>
    const double Patience = 1;

    readonly GameServer _server;

    /// <param name="isNew">Whether the player has to play the lessons first. Most tests are about the game after them.</param>
    /// <param name="clock">The server's clock. The game adopts its time.</param>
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
        // This call notes that the calendar has opened today. Otherwise it would open in the menu.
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

    /// <summary>Presses a button of the current alert, after its animation has ended.</summary>
    public void Answer(string button)
    {
        Host.RunFor(0.5f);
        Root.popupController.Object.Press(button);
    }

    public void RunToMenu() => RunUntil(() => Scene == "MainMenu" && Host.Find<MainMenuManager>() is not null);

    /// <summary>Goes from the menu to a match, by repeatedly tapping the place where each step has its Play button.</summary>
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

    /// <summary>Waits in the main menu for a condition, and closes the panels that open there by themselves.</summary>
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

    /// <summary>Changes the players' saved state directly in the server's database.</summary>
    /// <param name="state">The SQLite expression for the new state, such as "json_set(state, '$.profile.scores.coins', 3000)".</param>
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
