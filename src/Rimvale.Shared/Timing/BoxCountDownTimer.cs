namespace Rimvale.Shared;

/// <summary>A countdown in game time that needs no server, and its texts.</summary>
public static class BoxCountDownTimer
{
    /// <summary>The steps of a countdown: it tells the text each second, and at the end that it is done.</summary>
    public static IEnumerator<Wait> StartTimer(long seconds, Action<string, bool> callback)
    {
        for (var left = seconds; left > 0; left--)
        {
            callback(DisplayHours(left), false);
            yield return Wait.Seconds(1);
        }
        if (seconds <= 0) yield return Wait.Seconds(1);
        callback("0 Sec", true);
    }

    /// <summary>The text for a time that is left, such as "2m 5s".</summary>
    public static string DisplayFormatedTimer(long seconds) =>
        seconds >= 86400 ? $"{seconds / 86400}d {seconds / 3600 % 24}h" : DisplayHours(seconds);

    static string DisplayHours(long time)
    {
        var (hours, minutes, seconds) = (time / 3600, time / 60 % 60, time % 60);
        return (hours, minutes, seconds) switch
        {
            ( > 0, _, _) => $"{hours}h {minutes}m",
            (_, > 0, > 1) => $"{minutes}m {seconds}s",
            (_, > 0, _) => $"{minutes}m",
            (_, _, < 10) => $"{Math.Max(0, seconds)}Sec",
            _ => $"{seconds}Secs",
        };
    }
}
