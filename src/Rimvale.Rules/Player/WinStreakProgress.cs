using System.Globalization;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>The rule for win streaks, which the configuration sets for all players.</summary>
public enum WINSTREAK_STATUS
{
    /// <summary>A defeat ends the streak, unless the player revives it.</summary>
    REVIVE,

    /// <summary>There are no win streaks.</summary>
    NO_WINSTREK,

    /// <summary>A defeat doesn't end the streak: all wins count.</summary>
    NO_REVIVE,
}

/// <summary>The player's wins in a row in the current period, and their rewards. Times are seconds since 1970, as text.</summary>
public record WinStreakProgress
{
    public int main_win_streak_progress { get; set; }

    /// <summary>The number of rewards that were claimed in this period.</summary>
    public int main_win_streak_claim_index { get; set; }

    /// <summary>
    /// The steps whose rewards were claimed in this period, as bits: 1 for the first step, 2 for the second, 4 for the third.
    /// </summary>
    public long main_win_streak_taken { get; set; }

    /// <summary>How often the streak was revived in this period.</summary>
    public int main_win_streak_revive_count { get; set; }

    public string main_win_streak_start_time { get; set; } = "";

    /// <summary>Whether wins count for the streak. After the last prize was claimed, wins don't count until the period ends.</summary>
    public bool main_win_streak_day_reward { get; set; }

    /// <summary>The length of a period in seconds.</summary>
    public string winStreakDuration { get; set; } = "86400";

    /// <summary>Whether the streak was carried over from the previous period.</summary>
    public bool is_cf_ws { get; set; }

    /// <summary>
    /// Whether the last match ended the streak. The wins of the streak are kept until the next match that counts for streaks, so that the
    /// player can still revive it.
    /// </summary>
    public bool main_win_streak_lost { get; set; }

    /// <summary>When the period began, in seconds since 1970.</summary>
    [JsonIgnore]
    public long PeriodStart => Numbers.Read(main_win_streak_start_time);

    /// <summary>When the period ends, in seconds since 1970.</summary>
    [JsonIgnore]
    public long PeriodEnd => PeriodStart + Length;

    /// <summary>Whether the player can revive a lost streak. If they don't, the next match that counts for streaks ends it.</summary>
    [JsonIgnore]
    public bool CanRevive => main_win_streak_lost && main_win_streak_day_reward && main_win_streak_progress > 0;

    long Length => Math.Max(1, Numbers.Read(winStreakDuration));

    /// <summary>Returns a copy of the streak, without the other values of a derived record.</summary>
    public WinStreakProgress CopyStreak() => new(this);

    /// <summary>
    /// If the start time is in the future, sets it to now. Such a time was saved while the clock was ahead, and would make the period too
    /// long.
    /// </summary>
    public void CorrectStart(long now)
    {
        if (PeriodStart > now) main_win_streak_start_time = Write(now);
    }

    /// <summary>
    /// Returns the step that the wins have reached, or null before the first one. With more wins than steps, it is the last step.
    /// </summary>
    public WinStreaksList? FindStep(IReadOnlyList<WinStreaksList> steps) =>
        main_win_streak_progress > 0 && steps.Count > 0 ? steps[Math.Min(main_win_streak_progress, steps.Count) - 1] : null;

    /// <summary>Returns the step whose prize can be claimed, or null.</summary>
    public WinStreaksList? FindPrize(IReadOnlyList<WinStreaksList> steps) =>
        main_win_streak_day_reward && !main_win_streak_lost && FindStep(steps) is { HasReward: true } step ? step : null;

    /// <summary>Whether the prize of a step was claimed in this period.</summary>
    /// <param name="step">The index of the step, from 0.</param>
    public bool IsTaken(int step) => (main_win_streak_taken >> step & 1) == 1;

    /// <summary>Returns the price of reviving a lost streak, in gems. The first revival in a period is free.</summary>
    public int GetReviveCost(IReadOnlyList<WinStreaksList> steps) =>
        int.TryParse(FindStep(steps)?.reviveCost, CultureInfo.InvariantCulture, out var cost)
            ? cost * Math.Min(main_win_streak_revive_count, steps.Count)
            : 0;

    /// <summary>Begins a new period if it is due. A complete streak with an unclaimed prize is kept for one more period.</summary>
    /// <param name="now">Seconds of the server's time.</param>
    /// <returns>The step whose prize the player didn't claim in time, or null.</returns>
    public WinStreaksList? ApplyDue(long now, IReadOnlyList<WinStreaksList> steps)
    {
        var periods = (now - PeriodStart) / Length;
        if (periods < 1) return null;
        var left = FindPrize(steps);
        main_win_streak_start_time = Write(PeriodStart + periods * Length);
        (main_win_streak_claim_index, main_win_streak_taken, main_win_streak_revive_count) = (0, 0, 0);
        if (left is not null && main_win_streak_progress >= steps.Count && periods == 1 && !is_cf_ws)
        {
            is_cf_ws = true;
            return null;
        }
        (main_win_streak_progress, main_win_streak_day_reward, main_win_streak_lost, is_cf_ws) = (0, true, false, false);
        return left;
    }

    /// <summary>Updates the streak after a match.</summary>
    public void Add(bool hasWon, WINSTREAK_STATUS rule)
    {
        if (rule == WINSTREAK_STATUS.NO_WINSTREK) return;
        if (main_win_streak_lost) End();
        main_win_streak_lost = !hasWon && main_win_streak_day_reward && rule != WINSTREAK_STATUS.NO_REVIVE;
        if (hasWon && main_win_streak_day_reward) main_win_streak_progress++;
    }

    /// <summary>
    /// Marks the prize as claimed, and restarts the streak. After the last prize, wins don't count until the period ends, unless the streak
    /// was carried over.
    /// </summary>
    public void Claim(int steps)
    {
        main_win_streak_claim_index++;
        // The prize of a streak that was carried over belongs to the previous period. The same step can be won again in this one.
        if (!is_cf_ws) main_win_streak_taken |= 1L << Math.Min(main_win_streak_progress, steps) - 1;
        if (is_cf_ws || main_win_streak_progress < steps) End();
        else main_win_streak_day_reward = false;
    }

    /// <summary>Revives a lost streak, or ends it.</summary>
    public void Revive(bool areKept)
    {
        main_win_streak_lost = false;
        if (areKept) main_win_streak_revive_count++;
        else End();
    }

    void End() => (main_win_streak_progress, is_cf_ws) = (0, false);

    static string Write(long seconds) => seconds.ToString(CultureInfo.InvariantCulture);
}
