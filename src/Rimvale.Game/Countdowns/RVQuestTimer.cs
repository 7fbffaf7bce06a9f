namespace Rimvale.Game;

/// <summary>
/// A countdown for one thing, such as a league's week. Starting it again replaces the previous countdown. A screen passes it to
/// <see cref="Component.DisposeAtEnd"/>, so that it stops when the screen is closed.
/// </summary>
public sealed class RVQuestTimer(TimerManager timerManager, ServerTimer serverTimer) : IDisposable
{
    string _uniqueTimerId = "";

    /// <summary>Raised once a second with the remaining time as text.</summary>
    public Signal<Action<string>> TimerUpdate { get; } = new();

    public void StartTimer(long secondsLeft, Action? onCompletion = null)
    {
        Stop();
        _uniqueTimerId = timerManager.AddTimer(
            serverTimer.ServerTimeStamp,
            secondsLeft,
            () =>
            {
                Stop();
                onCompletion?.Invoke();
            },
            (_, text) => TimerUpdate.Listeners?.Invoke(text));
    }

    public void Stop()
    {
        timerManager.RemoveTimer(_uniqueTimerId);
        _uniqueTimerId = "";
    }

    public void Dispose() => Stop();
}
