namespace Rimvale.Game;

/// <summary>
/// The countdowns of the game, measured in the server's time. Each tells its owner once a second what is left, and once that it is over.
/// </summary>
public sealed class TimerManager(ServerTimer serverTimer) : Component
{
    readonly List<Countdown> _timerList = [];
    double _elapsed = 1;

    /// <summary>Starts a countdown and answers the id by which it can be removed.</summary>
    /// <param name="startTime">When it began, in seconds of the server's time.</param>
    /// <param name="length">How many seconds it lasts.</param>
    /// <param name="onUpdate">Hears once a second how many seconds are left, and their text. A countdown that nobody watches rests.</param>
    /// <param name="owner">The component with which the countdown ends, if it is still running then.</param>
    public string AddTimer(long startTime, long length, Action? onCompletion, Action<long, string>? onUpdate, Component? owner = null)
    {
        var countdown = new Countdown(this, startTime + length, onCompletion, onUpdate, owner);
        _timerList.Add(countdown);
        owner?.Keep(countdown);
        return countdown.Id;
    }

    /// <summary>Takes a countdown away. It completes no more.</summary>
    public void RemoveTimer(string id)
    {
        if (_timerList.Find(countdown => countdown.Id == id) is { } removed) End(removed);
    }

    /// <summary>The short text for a time that is left, such as "2m 5sec"; nothing for no time.</summary>
    public static string DisplayTimer(long timeInSeconds) => TimeSpan.FromSeconds(Math.Max(0, timeInSeconds)) switch
    {
        { Days: > 0 and var days, Hours: var hours } => $"{days}d {hours}h",
        { Hours: > 0 and var hours, Minutes: 0 } => $"{hours} h",
        { Hours: > 0 and var hours, Minutes: var minutes } => $"{hours}h {minutes}min",
        { Minutes: > 0 and var minutes, Seconds: 0 } => $"{minutes} m",
        { Minutes: > 0 and var minutes, Seconds: var seconds } => $"{minutes}m {seconds}sec",
        { Seconds: > 0 and var seconds } => $"{seconds} s",
        _ => "",
    };

    protected override void OnFrame()
    {
        _elapsed += Clock.RealDelta;
        if (_elapsed < 1) return;
        _elapsed %= 1;
        // Those who hear of it may start and remove countdowns.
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

    sealed class Countdown(TimerManager manager, long end, Action? onCompletion, Action<long, string>? onUpdate, Component? owner) : IDisposable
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
