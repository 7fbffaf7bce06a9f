namespace Rimvale.Rules.Tests;

public sealed class WinStreakProgressTests
{
    const int Day = 86400;

    static readonly List<WinStreaksList> Steps =
    [
        new() { rewardID = "oc2-o1", rewardCount = "50", reviveCost = "1" }, new() { reviveCost = "2" },
        new() { rewardID = "oc23-o279", reviveCost = "3" },
    ];

    readonly WinStreakProgress _streak = new() { main_win_streak_start_time = "1000", main_win_streak_day_reward = true };

    [Fact]
    public void A_lost_streak_ends_with_the_next_match_unless_it_is_revived()
    {
        Assert.Equal(2, Play(true, true));
        Assert.Equal(2, Play(false));
        Assert.Null(_streak.FindPrize(Steps));
        Assert.Equal(0, _streak.GetReviveCost(Steps));
        _streak.Revive(areKept: true);
        Assert.Equal(3, Play(true));
        Assert.Equal(3, Play(false));
        Assert.Equal(3, _streak.GetReviveCost(Steps));
        Assert.Equal(1, Play(true));
        Assert.Equal(0, Play(false, false));
        // If all wins count, a loss doesn't end the streak.
        _streak.Add(true, WINSTREAK_STATUS.NO_REVIVE);
        _streak.Add(false, WINSTREAK_STATUS.NO_REVIVE);
        _streak.Add(true, WINSTREAK_STATUS.NO_REVIVE);
        Assert.Equal(2, _streak.main_win_streak_progress);
        // Without win streaks, wins don't count. Players would never see the prizes.
        _streak.Add(true, WINSTREAK_STATUS.NO_WINSTREK);
        Assert.Equal(2, _streak.main_win_streak_progress);
    }

    [Theory]
    [InlineData("an unclaimed prize before the last one", 1, 1, 0, false, "oc2-o1-50")]
    [InlineData("wins without a prize", 2, 1, 0, false, null)]
    [InlineData("a full streak", 3, 1, 3, true, null)]
    [InlineData("a full streak, two periods later", 3, 2, 0, false, "oc23-o279-1")]
    public void Unclaimed_win_streak_prizes_are_kept_or_paid_out_when_a_new_period_begins(string _, int wins, int periods, int then,
        bool isCarried, string? left)
    {
        for (var i = 0; i < wins; i++) Play(true);
        _streak.main_win_streak_revive_count = 2;
        Assert.Null(_streak.ApplyDue(999 + Day, Steps));

        Assert.Equal(left, _streak.ApplyDue(1005 + periods * Day, Steps)?.Reward);
        Assert.Equal((then, isCarried, 0), (_streak.main_win_streak_progress, _streak.is_cf_ws, _streak.main_win_streak_revive_count));
        Assert.Equal(1000 + (periods + 1) * Day, _streak.PeriodEnd);
    }

    [Fact]
    public void Once_the_last_prize_is_claimed_wins_do_not_count_until_the_next_period()
    {
        Play(true, true, true);
        _streak.Claim(Steps.Count);
        Assert.Equal((3, null), (Play(true), _streak.FindPrize(Steps)));
        // The first prize wasn't claimed.
        Assert.Equal((false, true), (_streak.IsTaken(0), _streak.IsTaken(2)));
        Assert.Null(_streak.ApplyDue(1000 + Day, Steps));
        Assert.Equal(1, Play(true));
        _streak.Claim(Steps.Count);
        Assert.Equal(1, Play(true));
    }

    [Theory]
    [InlineData("a prize from yesterday", false, 2, false)]
    [InlineData("a prize of a new streak", true, 2, true)]
    public void The_prize_of_a_carried_over_streak_is_not_marked_as_taken_in_the_new_period(string _, bool isLost, int step, bool isTaken)
    {
        Play(true, true, true);
        _streak.ApplyDue(1000 + Day, Steps);
        if (isLost) Play(false, true, true, true);
        _streak.Claim(Steps.Count);
        Assert.Equal(isTaken, _streak.IsTaken(step));
        // The day continues after yesterday's prize.
        Assert.Equal(isTaken ? 3 : 1, Play(true));
    }

    int Play(params bool[] results)
    {
        foreach (var hasWon in results) _streak.Add(hasWon, WINSTREAK_STATUS.REVIVE);
        return _streak.main_win_streak_progress;
    }
}
