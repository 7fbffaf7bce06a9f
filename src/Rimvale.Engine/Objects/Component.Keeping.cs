namespace Rimvale.Engine;

// What a component hears and holds ends with it. What it begins in OnSwitchedOn ends when it is switched off, all else when it is destroyed.
partial class Component
{
    List<IDisposable>? _kept;
    List<IDisposable>? _keptWhileOn;
    bool _isSwitchingOn;

    /// <summary>Listens to another object for as long as this component lasts.</summary>
    public void Listen<T>(Signal<T> to, T heard) where T : Delegate => DisposeAtEnd(to.Add(heard));

    /// <summary>
    /// Makes a callback that hears one answer. When this component has ended by then, the callback does nothing, and holds on to nothing of it.
    /// </summary>
    public Action<T> OnceWhileAlive<T>(Action<T> heard) => DisposeAtEnd(new Question<T>(this, heard)).Take;

    /// <summary>Disposes something at the component's end, such as a hold on the time or a countdown.</summary>
    public T DisposeAtEnd<T>(T held) where T : IDisposable
    {
        if (IsDestroyed) held.Dispose();
        else if (_isSwitchingOn) (_keptWhileOn ??= []).Add(held);
        else (_kept ??= []).Add(held);
        return held;
    }

    /// <summary>Disposes something that was kept before its time.</summary>
    public void Release(IDisposable? held)
    {
        if (held is null) return;
        _ = _kept?.Remove(held) == true || _keptWhileOn?.Remove(held) == true;
        held.Dispose();
    }

    static void End(ref List<IDisposable>? kept)
    {
        // Those who are disposed may release others.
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
