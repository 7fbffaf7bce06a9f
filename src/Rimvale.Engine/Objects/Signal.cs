namespace Rimvale.Engine;

/// <summary>
/// Something that others can listen to for as long as they last: <c>Listen(match.OnTimeUp, Whistle)</c>. Who comes or goes while it is
/// told does so from the next time on.
/// </summary>
/// <typeparam name="T">What those who listen are called with.</typeparam>
public sealed class Signal<T> where T : Delegate
{
    /// <summary>Calls all who listen, if anybody does: <c>OnTimeUp.Tell?.Invoke(round)</c>.</summary>
    public T? Tell { get; private set; }

    /// <summary>Listens until what this gives back is disposed. Components have <see cref="Component.Listen"/> for it.</summary>
    public IDisposable Add(T heard)
    {
        Tell = (T?)Delegate.Combine(Tell, heard);
        return new Listener(this, heard);
    }

    sealed class Listener(Signal<T> signal, T heard) : IDisposable
    {
        T? _heard = heard;

        public void Dispose()
        {
            signal.Tell = (T?)Delegate.Remove(signal.Tell, _heard);
            _heard = null;
        }
    }
}
