using System.Globalization;

namespace Rimvale.Rules;

/// <summary>The wins in a row that are rewarded, within a period of some hours. Times are seconds since 1970, as text.</summary>
public record WinStreakProgress
{
    public int main_win_streak_progress { get; set; }

    /// <summary>The rewards that were claimed in this period.</summary>
    public int main_win_streak_claim_index { get; set; }

    public string main_win_streak_start_time { get; set; } = "";

    /// <summary>Whether wins count.</summary>
    public bool main_win_streak_day_reward { get; set; }

    /// <summary>The seconds that a period takes.</summary>
    public string winStreakDuration { get; set; } = "86400";

    /// <summary>Whether the streak was carried into this period.</summary>
    public bool is_cf_ws { get; set; }

    /// <summary>Whether the last match was lost. The streak stands until the next one is decided, so that it can still be revived.</summary>
    public bool main_win_streak_lost { get; set; }

    /// <summary>A period that begins in the future begins now: the clock was ahead, and it would last until the clock is there again.</summary>
    public void CorrectStart(long now)
    {
        if (Read(main_win_streak_start_time) > now) main_win_streak_start_time = now.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Counts a match. The first win after a period's end begins another.</summary>
    /// <param name="now">Seconds of the server's time.</param>
    public void Add(bool hasWon, long now)
    {
        if (main_win_streak_lost) main_win_streak_progress = 0;
        main_win_streak_lost = !hasWon;
        if (!hasWon) return;
        if (now - Read(main_win_streak_start_time) > Read(winStreakDuration))
        {
            (main_win_streak_day_reward, main_win_streak_progress, main_win_streak_claim_index) = (true, 0, 0);
            main_win_streak_start_time = now.ToString(CultureInfo.InvariantCulture);
        }
        if (main_win_streak_day_reward) main_win_streak_progress++;
    }

    static long Read(string seconds) => long.TryParse(seconds, CultureInfo.InvariantCulture, out var number) ? number : 0;
}
