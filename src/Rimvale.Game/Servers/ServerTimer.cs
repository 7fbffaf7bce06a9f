namespace Rimvale.Game;

/// <summary>
/// The server's clock, for everything that the servers decide. It also runs while the window is minimised or the computer sleeps. When the
/// player returns, the server is asked for its time until it responds.
/// </summary>
public sealed class ServerTimer(MainGameHandler game) : Component
{
    /// <summary>The machine's clocks may drift apart by this much before the server is asked for its time.</summary>
    static readonly TimeSpan LargestDrift = TimeSpan.FromSeconds(1);

    /// <summary>The delay before the server is asked for its time again after a failure, in real seconds.</summary>
    const float Pause = 15;

    long _start;

    /// <summary>The <see cref="Clock.MonotonicNow"/> at the last synchronisation.</summary>
    TimeSpan _startedAt;

    /// <summary>
    /// Whether the server's time may have changed since it was last sent: the game was paused, such as while its window was minimised, or
    /// the machine's clock was set. The game's own server uses the machine's clock.
    /// </summary>
    bool _isUnconfirmed;

    /// <summary>The date and time at which the machine's monotonic clock was 0. It changes when the date and time are set.</summary>
    DateTimeOffset _origin;

    double _nextQuestion;
    Routine? _question;

    /// <summary>Seconds since 1970.</summary>
    public long ServerTimeStamp => ServerTimeStampInMilliSec / 1000;

    /// <summary>Milliseconds since 1970. Until the server has sent its time, this is the machine's time.</summary>
    public long ServerTimeStampInMilliSec
    {
        get
        {
            if (_start == 0) ServerStartTimeInMilliSec = Clock.UtcNow.ToUnixTimeMilliseconds();
            return _start + (long)(Clock.MonotonicNow - _startedAt).TotalMilliseconds;
        }
    }

    /// <summary>The server's time at the last synchronisation, in milliseconds since 1970. Setting it sets the clock.</summary>
    public long ServerStartTimeInMilliSec
    {
        get => _start;
        set => (_start, _startedAt, _isUnconfirmed) = (value, Clock.MonotonicNow, false);
    }

    /// <summary>
    /// Takes the time from the server's first response. If the game was paused since the request, that time may be out of date, and the
    /// server is asked again.
    /// </summary>
    public void TakeFirstTime(long time) => (_start, _startedAt) = (time, Clock.MonotonicNow);

    /// <summary>Asks the server for its time. Until it responds, the clock goes on as it is.</summary>
    public void UpdateServerTime()
    {
        _question?.Stop();
        _question = Run(game.webRequestHandler.Request(new TimeRequest(), (answer, _) =>
        {
            if (answer is { ctms: > 0 and var time }) ServerStartTimeInMilliSec = time;
            else _nextQuestion = Clock.RealNow + Pause;
        }));
    }

    /// <summary>Returns the seconds until a server time, or 0 once it has passed.</summary>
    public long RemainingTime(long end) => Math.Max(0, end - ServerTimeStamp);

    protected override void OnCreated() => _origin = FindOrigin();

    protected override void OnFrame()
    {
        if ((FindOrigin() - _origin).Duration() > LargestDrift) (_origin, _isUnconfirmed) = (FindOrigin(), true);
        // Requests for the time need the game code, which the server's first response contains.
        var isStarting = game.runTimeInfoHandler.gameCode is "";
        if (_isUnconfirmed && !isStarting && _question is null or { IsDone: true } && Clock.RealNow >= _nextQuestion) UpdateServerTime();
    }

    protected override void OnPaused()
    {
        _isUnconfirmed = _start != 0;
        // The response would be out of date by the time the game resumes.
        _question?.Stop();
    }

    protected override void OnResumed(TimeSpan away) => _nextQuestion = 0;

    DateTimeOffset FindOrigin() => Clock.UtcNow - Clock.MonotonicNow;
}
