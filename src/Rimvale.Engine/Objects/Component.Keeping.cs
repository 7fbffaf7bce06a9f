namespace Rimvale.Engine;

// The subscriptions and other disposable objects of a component. Those added during OnSwitchedOn end when the component is switched off,
// all others when it is destroyed.
partial class Component
{
    List<IDisposable>? _kept;
    List<IDisposable>? _keptWhileOn;
    bool _isSwitchingOn;

    /// <summary>
    /// Subscribes to a signal until this component is destroyed. A subscription that is made in <see cref="OnSwitchedOn"/> ends when the
    /// component is switched off.
    /// </summary>
    public void Listen<T>(Signal<T> to, T heard) where T : Delegate => DisposeAtEnd(to.Add(heard));

    /// <summary>
    /// Returns a callback that passes its first call on to <paramref name="heard"/>. Once this component has ended, the callback does
    /// nothing, and doesn't keep the component in memory.
    /// </summary>
    public Action<T> OnceWhileAlive<T>(Action<T> heard) => DisposeAtEnd(new Question<T>(this, heard)).Take;

    /// <summary>
    /// Registers an object, such as a freeze of the game time, to be disposed when this component ends. Returns the object.
    /// </summary>
    public T DisposeAtEnd<T>(T held) where T : IDisposable
    {
        if (IsDestroyed) held.Dispose();
        else if (_isSwitchingOn) (_keptWhileOn ??= []).Add(held);
        else (_kept ??= []).Add(held);
        return held;
    }

    /// <summary>Disposes an object early that was passed to <see cref="DisposeAtEnd"/>.</summary>
    public void Release(IDisposable? held)
    {
        if (held is null) return;
        _ = _kept?.Remove(held) == true || _keptWhileOn?.Remove(held) == true;
        held.Dispose();
    }

    static void End(ref List<IDisposable>? kept)
    {
        // Disposing one object can release others, which changes the list.
        while (kept is [.., var last])
        {
            kept.RemoveAt(kept.Count - 1);
            last.Dispose();
        }
    }

    sealed class Question<T>(Component owner, Action<T> heard) : IDisposable
    {
        Component? _owner = owner;
        Action<T>? _heard = heard;

        public void Take(T answer)
        {
            var heard = _heard;
            _owner?.Release(this);
            heard?.Invoke(answer);
        }

        public void Dispose() => (_owner, _heard) = (null, null);
    }
}
