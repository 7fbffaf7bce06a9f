namespace Rimvale.Game;

/// <summary>
/// A countdown for one thing, such as a quest or an offer: it tells by the thing's id that its time is up. A screen keeps it
/// (<see cref="Component.Keep"/>), and it stops when that is closed.
/// </summary>
public sealed class RVQuestTimer(TimerManager timerManager, ServerTimer serverTimer) : IDisposable
{
    string _uniqueTimerId = "";

    /// <summary>Tells the text of the time that is left, once a second.</summary>
    public Signal<Action<string>> TimerUpdate { get; } = new();

    /// <summary>Counts down from now on; what it counted before is over.</summary>
    public void StartTimer(long secondsLeft, string objectID, Action<string> onCompletion)
    {
        Stop();
        _uniqueTimerId = timerManager.AddTimer(
            serverTimer.ServerTimeStamp,
            secondsLeft,
            () =>
            {
                Stop();
                onCompletion(objectID);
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
