using System.Runtime.CompilerServices;

namespace Rimvale.Game.Tests;

/// <summary>Tests that a screen can be garbage collected once it is closed, although it never unsubscribes or cancels anything.</summary>
public sealed class ClosedScreenTests : IDisposable
{
    readonly TestGame _game = new();
    readonly List<string> _heard = [];

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_closed_screen_is_garbage_collected_while_its_requests_are_pending()
    {
        using var gate = new ManualResetEventSlim();
        _game.Server.Answer = _ =>
        {
            gate.Wait();
            return (200, """{"data":{"getGlobalLeaderboard":{"leaderboardInfo":"all"}}}""");
        };
        var screen = Open();
        _game.Host.RunFor(1.5f);
        var input = new SimulatedInput(_game.Host);
        _game.Host.RunUntil(input.Tap(View.Size / 2), atMost: 1);
        input.Strike(Key.Tab);
        _game.Host.RunFor(0.5f);
        Assert.Equal(["3", "click"], _heard);

        Close();
        _game.Host.RunFor(0.1f);
        GC.Collect();
        Assert.False(screen.IsAlive);

        gate.Set();
        _game.RunUntil(() => _game.Server.Questions.Count > 0);
        _game.Session.UpdateHUDUI();
        _game.Host.RunFor(5);
        Assert.Equal(2, _heard.Count);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    WeakReference Open()
    {
        var area = _game.Host.Scenes.Persistent.Root.Screen("Leaders");
        area.Panel(Plain("Leaders"), 800, 600, static () => { });
        area.MainButton(Plain("Play"), () => _heard.Add("click")).At(0, 0);
        area.Switch(true, static _ => { }).At(0, 200);
        return new(area.Object.Add(new Leaders(_game.Root, _heard)));
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    void Close() => _game.Host.Scenes.Persistent.Root.Find("Leaders")!.Destroy();

    sealed class Leaders(MainGameHandler game, List<string> heard) : Component
    {
        protected override void OnCreated()
        {
            Listen(game.gameSessionManager.onHudValuesChanged, () => heard.Add($"{Object.Name} counts"));
            game.serverGameState.DownloadGlobalLB(OnceWhileAlive<string>(board => heard.Add($"{Object.Name} shows {board}")));
            game.timerManager.AddTimer(game.serverTimer.ServerTimeStamp, 3, () => heard.Add($"{Object.Name} is over"), (left, _) =>
            {
                if (left == 3) heard.Add("3");
            }, owner: this);
            DisposeAtEnd(Clock.Scale.Multiply(0.5f));
        }
    }
}
