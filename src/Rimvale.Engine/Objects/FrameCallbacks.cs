using System.Collections.Concurrent;
using System.Reflection;

namespace Rimvale.Engine;

/// <summary>The callbacks that a component's type overrides and that the frame loop has to call.</summary>
[Flags]
enum Callbacks
{
    None = 0,
    Started = 1,
    Frame = 2,
    LateFrame = 4,
}

static class CallbackTable
{
    static readonly ConcurrentDictionary<Type, Callbacks> Known = [];

    public static Callbacks Of(Type type) => Known.GetOrAdd(type, static type =>
        (Overrides(type, "OnStarted") ? Callbacks.Started : 0)
        | (Overrides(type, "OnFrame") ? Callbacks.Frame : 0)
        | (Overrides(type, "OnLateFrame") ? Callbacks.LateFrame : 0));

    static bool Overrides(Type type, string callback) =>
        type.GetMethod(callback, BindingFlags.Instance | BindingFlags.NonPublic)!.DeclaringType != typeof(Component);
}

/// <summary>The components that the frame loop calls, in the order in which they were switched on.</summary>
sealed class FrameCallbacks
{
    readonly CallList _starts = new();
    readonly CallList _frames = new();
    readonly CallList _lateFrames = new();

    public void Join(Component component, Callbacks callbacks, bool needsStart)
    {
        if (needsStart && callbacks.HasFlag(Callbacks.Started)) _starts.Add(component);
        if (callbacks.HasFlag(Callbacks.Frame)) _frames.Add(component);
        if (callbacks.HasFlag(Callbacks.LateFrame)) _lateFrames.Add(component);
    }

    public void Leave(Component component, Callbacks callbacks)
    {
        if (callbacks.HasFlag(Callbacks.Started)) _starts.Remove(component);
        if (callbacks.HasFlag(Callbacks.Frame)) _frames.Remove(component);
        if (callbacks.HasFlag(Callbacks.LateFrame)) _lateFrames.Remove(component);
    }

    public void RunFrame()
    {
        // OnStarted may add components that must be started too.
        while (_starts.Count > 0)
        {
            _starts.Call(static component => component.Start());
            _starts.DropCalled();
        }
        _frames.Call(static component => component.Frame());
    }

    public void RunLateFrame() => _lateFrames.Call(static component => component.LateFrame());

    /// <summary>
    /// A list that can change while its components are called. Added components wait for the next round, removed ones aren't called any
    /// more.
    /// </summary>
    sealed class CallList
    {
        readonly List<Component?> _components = [];
        int _called;
        int _holes;

        public int Count => _components.Count;

        public void Add(Component component) => _components.Add(component);

        public void Remove(Component component)
        {
            var at = _components.LastIndexOf(component);
            if (at < 0) return;
            _components[at] = null;
            _holes++;
        }

        public void Call(Action<Component> call)
        {
            if (_holes > 0)
            {
                _components.RemoveAll(static component => component is null);
                _holes = 0;
            }
            _called = _components.Count;
            for (var i = 0; i < _called; i++)
                if (_components[i] is { } component)
                    call(component);
        }

        public void DropCalled()
        {
            _components.RemoveRange(0, _called);
            _holes = 0;
            foreach (var component in _components) _holes += component is null ? 1 : 0;
            _called = 0;
        }
    }
}
