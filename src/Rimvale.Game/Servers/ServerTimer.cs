namespace Rimvale.Game;

/// <summary>
/// The server's clock, by which everything is measured that the servers decide about. It stands still while the game is in the background.
/// When the player comes back, the time away is added by the machine's clock, and the server is asked for its time until it tells.
/// </summary>
public sealed class ServerTimer(MainGameHandler game) : Component
{
    /// <summary>The real seconds after which the server is asked again if it didn't tell the time.</summary>
    const float Pause = 15;

    long _start;
    double _secondsCount;

    /// <summary>Whether the player was away since the server told the time.</summary>
    bool _isUnconfirmed;

    double _nextQuestion;
    Routine? _question;

    /// <summary>Seconds since 1970.</summary>
    public long ServerTimeStamp => ServerTimeStampInMilliSec / 1000;

    /// <summary>Milliseconds since 1970. Until the server told its time, the machine's counts.</summary>
    public long ServerTimeStampInMilliSec
    {
        get
        {
            if (_start == 0) ServerStartTimeInMilliSec = Clock.UtcNow.ToUnixTimeMilliseconds();
            return _start + (long)(_secondsCount * 1000);
        }
    }

    /// <summary>Sets the clock.</summary>
    public long ServerStartTimeInMilliSec
    {
        get => _start;
        set => (_start, _secondsCount, _isUnconfirmed) = (value, 0, false);
    }

    /// <summary>Asks the server for its time. Until it tells, the clock goes on as it is.</summary>
    public void UpdateServerTime()
    {
        _question?.Stop();
        _question = Run(game.webRequestHandler.Request(new TimeRequest(), (answer, _) =>
        {
            if (answer is { ctms: > 0 and var time }) ServerStartTimeInMilliSec = time;
            else _nextQuestion = Clock.RealNow + Pause;
        }));
    }

    /// <summary>The seconds until a moment, or 0 once it has passed.</summary>
    public long RemainingTime(long end) => Math.Max(0, end - ServerTimeStamp);

    protected override void OnFrame()
    {
        _secondsCount += Clock.RealDelta;
        // While the game starts, the server tells the time anyway.
        var isStarting = game.runTimeInfoHandler.gameCode is "";
        if (_isUnconfirmed && !isStarting && _question is null or { IsDone: true } && Clock.RealNow >= _nextQuestion) UpdateServerTime();
    }

    protected override void OnPaused()
    {
        _isUnconfirmed = _start != 0;
        // An answer from before would be too old.
        _question?.Stop();
    }

    protected override void OnResumed(TimeSpan away)
    {
        // The machine's clock may have been set back meanwhile.
        if (_isUnconfirmed) _secondsCount += Math.Max(0, away.TotalSeconds);
        _nextQuestion = 0;
    }
}
