namespace Rimvale.Game;

/// <summary>
/// The server's clock, by which everything is measured that the servers decide about. It stands still while the game is in the background,
/// and is set anew when the player comes back.
/// </summary>
public sealed class ServerTimer(MainGameHandler game) : Component
{
    long _start;
    double _secondsCount;
    double _secondsBehind;
    bool _isBehind;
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
        set => (_start, _secondsCount, _secondsBehind, _isBehind) = (value, 0, 0, false);
    }

    /// <summary>
    /// Tells the server when the player did something, in seconds since 1970. It goes on while the clock waits for a connection, or the server would think
    /// that a match took no time.
    /// </summary>
    public long TimeOfDeed => (ServerTimeStampInMilliSec + (long)(_secondsBehind * 1000)) / 1000;

    /// <summary>
    /// Asks the server for its time. When the answer has none, the clock goes on from where it stands; when there is no connection, it asks
    /// again as soon as there is one.
    /// </summary>
    public void UpdateServerTime()
    {
        _question?.Stop();
        _question = Run(game.webRequestHandler.Request(new TimeRequest(), (answer, reply) =>
        {
            if (reply.errorType != WebRequestInfo.ERROR_TYPE.NoInternet) ServerStartTimeInMilliSec = answer is { ctms: > 0 and var time } ? time : ServerTimeStampInMilliSec;
        }));
    }

    /// <summary>The seconds until a moment, or 0 once it has passed.</summary>
    public long RemainingTime(long end) => Math.Max(0, end - ServerTimeStamp);

    protected override void OnFrame()
    {
        if (_isBehind) _secondsBehind += Clock.RealDelta;
        else _secondsCount += Clock.RealDelta;
        // The player may have come back without a connection; the clock goes on as soon as there is one. While the game starts, it is told the time anyway.
        if (_isBehind && game.runTimeInfoHandler.gameCode is not "" && _question is null or { IsDone: true } && game.InternetValidator.IsInternetAvailable) UpdateServerTime();
    }

    protected override void OnPaused()
    {
        _isBehind = _start != 0;
        // An answer from before would be too old.
        _question?.Stop();
    }
}
