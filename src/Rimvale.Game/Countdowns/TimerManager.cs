namespace Rimvale.Game;

/// <summary>
/// Runs countdowns, measured in the server's time. Each reports the remaining time once a second, and calls back once when it has ended.
/// </summary>
public sealed class TimerManager(ServerTimer serverTimer) : Component
{
    readonly List<Countdown> _timerList = [];

    /// <summary>The server's time at the last report, in seconds since 1970.</summary>
    long _reported;

    /// <summary>Starts a countdown, and returns the id with which it can be removed.</summary>
    /// <param name="startTime">When the countdown began, in seconds of the server's time.</param>
    /// <param name="length">The duration in seconds.</param>
    /// <param name="onUpdate">
    /// Called once a second with the remaining seconds, and the same as text. If null, the countdown doesn't run, and
    /// <paramref name="onCompletion"/> is never called.
    /// </param>
    /// <param name="owner">The countdown is removed when this component is destroyed.</param>
    public string AddTimer(long startTime, long length, Action? onCompletion, Action<long, string>? onUpdate, Component? owner = null)
    {
        var countdown = new Countdown(this, startTime + length, onCompletion, onUpdate, owner);
        _timerList.Add(countdown);
        owner?.DisposeAtEnd(countdown);
        return countdown.Id;
    }

    /// <summary>Removes a countdown. Its onCompletion isn't called any more.</summary>
    public void RemoveTimer(string id)
    {
        if (_timerList.Find(countdown => countdown.Id == id) is { } removed) End(removed);
    }

    /// <summary>Returns a duration as text, such as "2h 14m", "8h" or "48m". From ten minutes on, it has no seconds.</summary>
    public string DisplayTimer(long timeInSeconds)
    {
        var texts = LocalizationManager.Of(Host);
        return TimeSpan.FromSeconds(Math.Max(0, timeInSeconds)) switch
        {
            { Days: > 0 } time => Join(Write("days", time.Days), "hours", time.Hours),
            { Hours: > 0 } time => Join(Write("hours", time.Hours), "minutes", time.Minutes),
            { Minutes: >= 10 } time => Write("minutes", time.Minutes),
            { Minutes: > 0 } time => Join(Write("minutes", time.Minutes), "seconds", time.Seconds),
            var time => Write("seconds", time.Seconds),
        };

        string Write(string unit, int count) => texts.GetTextWithOneParameter($"time_{unit}", count);

        string Join(string large, string unit, int count) => count == 0 ? large : $"{large} {Write(unit, count)}";
    }

    protected override void OnFrame()
    {
        var now = serverTimer.ServerTimeStamp;
        if (now == _reported) return;
        _reported = now;
        // The callbacks can add and remove countdowns.
        for (var i = 0; i < _timerList.Count; i++) Update(_timerList[i]);
        for (var i = _timerList.Count - 1; i >= 0; i--)
            if (!_timerList[i].IsRunning)
                End(_timerList[i]);
    }

    static void End(Countdown countdown)
    {
        if (countdown.Owner is { } owner) owner.Release(countdown);
        else countdown.Dispose();
    }

    void Update(Countdown countdown)
    {
        if (countdown is not { IsRunning: true, OnUpdate: { } onUpdate }) return;
        var left = serverTimer.RemainingTime(countdown.End);
        if (left == 0)
        {
            countdown.IsRunning = false;
            countdown.OnCompletion?.Invoke();
        }
        onUpdate(left, DisplayTimer(left));
    }

    sealed class Countdown(TimerManager manager, long end, Action? onCompletion, Action<long, string>? onUpdate, Component? owner)
        : IDisposable
    {
        public string Id { get; } = Guid.NewGuid().ToString();

        public long End => end;

        public Action? OnCompletion { get; private set; } = onCompletion;

        public Action<long, string>? OnUpdate => onUpdate;

        public Component? Owner => owner;

        public bool IsRunning { get; set; } = true;

        public void Dispose()
        {
            OnCompletion = null;
            manager._timerList.Remove(this);
        }
    }
}
