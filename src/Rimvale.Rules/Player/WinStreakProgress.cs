using System.Globalization;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>What becomes of the win streak after a defeat.</summary>
public enum WINSTREAK_STATUS
{
    /// <summary>It ends, unless it is revived.</summary>
    REVIVE,

    /// <summary>There is none at all.</summary>
    NO_WINSTREK,

    /// <summary>It goes on, for all wins count.</summary>
    NO_REVIVE,
}

/// <summary>The wins in a row that are rewarded, within a period of some hours. Times are seconds since 1970, as text.</summary>
public record WinStreakProgress
{
    public int main_win_streak_progress { get; set; }

    /// <summary>The rewards that were claimed in this period.</summary>
    public int main_win_streak_claim_index { get; set; }

    /// <summary>The steps whose rewards they were, as bits: 1 for the first one, 2 for the second, 4 for the third.</summary>
    public long main_win_streak_taken { get; set; }

    /// <summary>How often it was revived in this period.</summary>
    public int main_win_streak_revive_count { get; set; }

    public string main_win_streak_start_time { get; set; } = "";

    /// <summary>Whether wins count. They don't once all prizes of a period were taken.</summary>
    public bool main_win_streak_day_reward { get; set; }

    /// <summary>The seconds that a period takes.</summary>
    public string winStreakDuration { get; set; } = "86400";

    /// <summary>Whether the streak was carried into this period.</summary>
    public bool is_cf_ws { get; set; }

    /// <summary>Whether the last match was lost. The streak stands until the next one is decided, so that it can still be revived.</summary>
    public bool main_win_streak_lost { get; set; }

    /// <summary>When the period ends.</summary>
    [JsonIgnore]
    public long PeriodEnd => Numbers.Read(main_win_streak_start_time) + Length;

    /// <summary>Whether there are wins that the next match ends, unless they are revived.</summary>
    [JsonIgnore]
    public bool CanRevive => main_win_streak_lost && main_win_streak_day_reward && main_win_streak_progress > 0;

    long Length => Math.Max(1, Numbers.Read(winStreakDuration));

    /// <summary>A period that begins in the future begins now: the clock was ahead, and it would last until the clock is there again.</summary>
    public void CorrectStart(long now)
    {
        if (Numbers.Read(main_win_streak_start_time) > now) main_win_streak_start_time = Write(now);
    }

    /// <summary>The step that the wins have reached; nothing before the first one. A full streak stays on its last.</summary>
    public WinStreaksList? FindStep(IReadOnlyList<WinStreaksList> steps) =>
        main_win_streak_progress > 0 && steps.Count > 0 ? steps[Math.Min(main_win_streak_progress, steps.Count) - 1] : null;

    /// <summary>The step whose prize can be claimed.</summary>
    public WinStreaksList? FindPrize(IReadOnlyList<WinStreaksList> steps) =>
        main_win_streak_day_reward && !main_win_streak_lost && FindStep(steps) is { HasReward: true } step ? step : null;

    /// <summary>Whether the prize of a step was taken in this period.</summary>
    /// <param name="step">Its place, from 0.</param>
    public bool IsTaken(int step) => (main_win_streak_taken >> step & 1) == 1;

    /// <summary>The gems that revive a lost streak. The first time it costs nothing.</summary>
    public int GetReviveCost(IReadOnlyList<WinStreaksList> steps) =>
        int.TryParse(FindStep(steps)?.reviveCost, CultureInfo.InvariantCulture, out var cost)
            ? cost * Math.Min(main_win_streak_revive_count, steps.Count)
            : 0;

    /// <summary>Lets the period end if it is time. A full streak whose prize nobody took stays for one more.</summary>
    /// <param name="now">Seconds of the server's time.</param>
    /// <returns>The step whose prize nobody took, if it is gone now.</returns>
    public WinStreaksList? ApplyDue(long now, IReadOnlyList<WinStreaksList> steps)
    {
        var periods = (now - Numbers.Read(main_win_streak_start_time)) / Length;
        if (periods < 1) return null;
        var left = FindPrize(steps);
        main_win_streak_start_time = Write(Numbers.Read(main_win_streak_start_time) + periods * Length);
        (main_win_streak_claim_index, main_win_streak_taken, main_win_streak_revive_count) = (0, 0, 0);
        if (left is not null && main_win_streak_progress >= steps.Count && periods == 1 && !is_cf_ws)
        {
            is_cf_ws = true;
            return null;
        }
        (main_win_streak_progress, main_win_streak_day_reward, main_win_streak_lost, is_cf_ws) = (0, true, false, false);
        return left;
    }

    /// <summary>Counts a match.</summary>
    public void Add(bool hasWon, WINSTREAK_STATUS rule)
    {
        if (rule == WINSTREAK_STATUS.NO_WINSTREK) return;
        if (main_win_streak_lost) main_win_streak_progress = 0;
        main_win_streak_lost = !hasWon && main_win_streak_day_reward && rule != WINSTREAK_STATUS.NO_REVIVE;
        if (hasWon && main_win_streak_day_reward) main_win_streak_progress++;
    }

    /// <summary>Notes that the prize was taken. The streak begins again, or after the last prize rests until the period's end.</summary>
    public void Claim(int steps)
    {
        main_win_streak_claim_index++;
        main_win_streak_taken |= 1L << Math.Min(main_win_streak_progress, steps) - 1;
        if (is_cf_ws || main_win_streak_progress < steps) (main_win_streak_progress, is_cf_ws) = (0, false);
        else main_win_streak_day_reward = false;
    }

    /// <summary>Keeps the wins, or lets them go.</summary>
    public void Revive(bool areKept)
    {
        main_win_streak_lost = false;
        if (areKept) main_win_streak_revive_count++;
        else main_win_streak_progress = 0;
    }

    static string Write(long seconds) => seconds.ToString(CultureInfo.InvariantCulture);
}
