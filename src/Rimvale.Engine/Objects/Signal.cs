namespace Rimvale.Engine;

/// <summary>
/// An event whose subscriptions end with the subscriber: <c>Listen(match.OnTimeUp, Whistle)</c>. Subscribing or unsubscribing during a call
/// takes effect from the next call on.
/// </summary>
/// <typeparam name="T">The delegate type of the listeners.</typeparam>
public sealed class Signal<T> where T : Delegate
{
    /// <summary>
    /// All listeners as one delegate, or null if there are none. To call them: <c>OnTimeUp.Listeners?.Invoke(round)</c>.
    /// </summary>
    public T? Listeners { get; private set; }

    /// <summary>
    /// Subscribes a listener until the returned object is disposed. Components use <see cref="Component.Listen"/> instead.
    /// </summary>
    public IDisposable Add(T heard)
    {
        Listeners = (T?)Delegate.Combine(Listeners, heard);
        return new Listener(this, heard);
    }

    sealed class Listener(Signal<T> signal, T heard) : IDisposable
    {
        T? _heard = heard;

        public void Dispose()
        {
            signal.Listeners = (T?)Delegate.Remove(signal.Listeners, _heard);
            _heard = null;
        }
    }
}
