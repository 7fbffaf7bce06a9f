namespace Rimvale.Game;

/// <summary>
/// A countdown for one thing, such as an offer: when it is started anew, what it counted before is over. A screen keeps it
/// (<see cref="Component.DisposeAtEnd"/>), and it stops when that is closed.
/// </summary>
public sealed class RVQuestTimer(TimerManager timerManager, ServerTimer serverTimer) : IDisposable
{
    string _uniqueTimerId = "";

    /// <summary>Tells the text of the time that is left, once a second.</summary>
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
            (_, text) => TimerUpdate.Tell?.Invoke(text));
    }

    public void Stop()
    {
        timerManager.RemoveTimer(_uniqueTimerId);
        _uniqueTimerId = "";
    }

    public void Dispose() => Stop();
}
