/*
 * Checks that what a component holds, such as signal subscriptions, a frozen clock and one-time
 * callbacks, ends when the component is destroyed, switched off or told to release it. The tests
 * watch this from outside: `_heard` collects what listeners receive, and the clock's scale is 0
 * while a freeze lasts and 1 otherwise.
 */
using System.Runtime.CompilerServices;

namespace Rimvale.Engine.Tests;

public sealed class KeepingTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);
    readonly Signal<Action<string>> _news = new();
    readonly List<string> _heard = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Subscriptions_end_with_their_component()
    {
        var (listener, answer) = Add();
        _news.Listeners!("1");
        Assert.Equal(["1"], _heard);
        Assert.Equal(0, _host.Clock.Scale.Value);

        End();
        // `Destroy` only marks the object. The frame carries it out.
        _host.Frame(0.1f);
        answer("too late");
        Assert.Equal(["1"], _heard);
        Assert.Null(_news.Listeners);
        Assert.Equal(1, _host.Clock.Scale.Value);
        GC.Collect();
        Assert.False(listener.IsAlive);

        [MethodImpl(MethodImplOptions.NoInlining)]
        void End() => _host.Scenes.Persistent.Root.Find("Listener")!.Destroy();

        // Creating the component in a method that isn't inlined keeps references to it out of the
        // test's own stack frame, where they could stop the collection. The callback captures
        // `it`, so `answer` must also let go of it.
        [MethodImpl(MethodImplOptions.NoInlining)]
        (WeakReference, Action<string>) Add()
        {
            var it = _host.Scenes.Persistent.Root.Add("Listener").Add(new Plain());
            it.Listen(_news, _heard.Add);
            it.DisposeAtEnd(_host.Clock.Scale.Freeze());
            return (new(it), it.OnceWhileAlive<string>(answer => _heard.Add($"{it} {answer}")));
        }
    }

    [Fact]
    public void An_OnceWhileAlive_callback_runs_only_once_and_a_disposable_can_be_released_early()
    {
        var it = _host.Scenes.Persistent.Root.Add(new Plain());
        var answer = it.OnceWhileAlive<string>(_heard.Add);
        answer("yes");
        answer("no");
        Assert.Equal(["yes"], _heard);

        var freeze = it.DisposeAtEnd(_host.Clock.Scale.Freeze());
        it.Release(freeze);
        Assert.Equal(1, _host.Clock.Scale.Value);
    }

    [Fact]
    public void Subscriptions_that_a_component_makes_when_switched_on_end_when_it_is_switched_off()
    {
        var it = _host.Scenes.Persistent.Root.Add(new Watcher(_news, _heard));
        // Subscriptions that outlived a switch-off would hear "off", and after three rounds "on"
        // would arrive four times.
        for (var i = 0; i < 3; i++)
        {
            it.IsOn = false;
            _news.Listeners?.Invoke("off");
            it.IsOn = true;
        }
        _news.Listeners!("on");
        Assert.Equal(["on"], _heard);
    }

    sealed class Plain : Component;

    sealed class Watcher(Signal<Action<string>> news, List<string> heard) : Component
    {
        protected override void OnSwitchedOn() => Listen(news, heard.Add);
    }
}
