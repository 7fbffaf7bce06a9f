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
    public string AddTimer(long startTime, long length, Action? onCompletion, Action<long, string>? onUpdate)
    {
        var countdown = new Countdown(Guid.NewGuid().ToString(), startTime + length, onCompletion, onUpdate);
        _timerList.Add(countdown);
        return countdown.Id;
    }

    /// <summary>Takes a countdown away. It completes no more.</summary>
    public void RemoveTimer(string id)
    {
        if (_timerList.Find(countdown => countdown.Id == id) is not { } removed) return;
        removed.OnCompletion = null;
        _timerList.Remove(removed);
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

    sealed class Countdown(string id, long end, Action? onCompletion, Action<long, string>? onUpdate)
    {
        public string Id => id;

        public long End => end;

        public Action? OnCompletion { get; set; } = onCompletion;

        public Action<long, string>? OnUpdate => onUpdate;

        public bool IsRunning { get; set; } = true;
    }
}
