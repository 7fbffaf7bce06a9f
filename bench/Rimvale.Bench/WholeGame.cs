using Microsoft.Xna.Framework.Graphics;
using Rimvale.Game;
using Rimvale.Server;

namespace Rimvale.Bench;

/// <summary>The whole game with its server, drawn in the benchmark's window and played with simulated input.</summary>
sealed class WholeGame : IDisposable
{
    /// <summary>After this time without a new notice in the menu, no further one will appear. In real seconds.</summary>
    const float Peace = 2;

    const float BetweenStrikes = 0.5f;

    /// <summary>The position of the button that closes a reward screen. The back key doesn't close such a screen.</summary>
    static readonly System.Numerics.Vector2 ContinueButton = new(960, 136);

    readonly GraphicsDevice _device;
    readonly GameServer _server;

    public WholeGame(GraphicsDevice device)
    {
        _device = device;
        Host = new(GameHost.Adapt(HostOptions.Headless) with { Window = (device.Viewport.Width, device.Viewport.Height) });
        Host.View.Fit(device.Viewport.Width, device.Viewport.Height);
        Renderer = new(Host, device);
        Input = new(Host);
        _server = GameServer.Start(new()
        {
            Data = Host.Files.Player.PathOf("server/players.db"), Content = Host.Files.Content.Path, SkipsLessons = true,
            Clock = new GameClock(Host.Clock),
        });
    }

    public Host Host { get; }

    public Renderer Renderer { get; }

    public SimulatedInput Input { get; }

    public MainGameHandler Game => MainGameHandler.Find(Host)!;

    public void Open()
    {
        RimvaleGame.Open(Host, () => Task.FromResult(new ServerSettings(_server.Address, _server.GameStateAddress, _server.SigningKey)));
        _ = Sounds.Prepare();
    }

    /// <summary>Closes the notices that open by themselves in the menu, one after the other, until no further one appears.</summary>
    /// <param name="frame">Runs a frame.</param>
    public void CloseNotices(Action frame)
    {
        var (last, next) = (Host.Clock.RealNow, 0.0);
        while (Host.Clock.RealNow < last + Peace)
        {
            frame();
            if (Host.Find<MainMenuManager>() is { IsIdleAtHome: true }) continue;
            last = Host.Clock.RealNow;
            if (last < next) continue;
            next = last + BetweenStrikes;
            if (Host.Find<RewardScreen>() is not null) Input.Tap(ContinueButton);
            else Input.Strike(Key.Back);
        }
    }

    /// <summary>Returns to the menu from a match's results. A won box is given up if there is no free slot for it.</summary>
    public void LeaveResults()
    {
        if (Game.rewardBoxes.BoxWithoutSlot is not null) Game.rewardBoxes.GiveUpMatchBox();
        Game.LoadScene(RVConstants.SCENE.MAINMENU);
    }

    public void Frame()
    {
        Host.Frame(1 / 60f);
        Renderer.Draw();
        _device.Present();
    }

    public void Dispose()
    {
        Renderer.Dispose();
        // Dispose the server first: the host deletes the game's folder, which contains the server's database.
        _server.Dispose();
        Host.Dispose();
    }

    /// <summary>
    /// A clock for the server that runs as fast as the simulated game. By the real clock, matches would be too short for the server to
    /// accept a win.
    /// </summary>
    sealed class GameClock(Clock clock) : TimeProvider
    {
        readonly DateTimeOffset _start = System.GetUtcNow();

        public override DateTimeOffset GetUtcNow() => _start.AddSeconds(clock.RealNow);
    }
}
