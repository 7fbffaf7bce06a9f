namespace Rimvale.Server;

/// <summary>The prizes for win streaks, and the revival of lost streaks.</summary>
static class WinStreaks
{
    public static IEnumerable<Ending> FindEndings(Player player, RG_VDDataHolder game, DateTimeOffset now) =>
    [
        new(player.specialStats.PeriodEnd, () =>
        {
            var streak = player.specialStats.CopyStreak();
            var step = player.specialStats.ApplyDue(now.ToUnixTimeSeconds(), game.winStreakListInfo);
            var prize = step is null ? null : MakePrize(streak, step);
            // A streak that was carried over is complete, so late matches can't add anything to it. If the player was away for several
            // periods, only the first one can have had matches.
            if (!player.specialStats.is_cf_ws) player.ended_streak ??= new(streak, prize);
            return prize is null ? [] : [prize];
        }),
    ];

    /// <summary>
    /// Returns the player's last streak if a match whose result the game reports now still counts for it, otherwise null. Once the player
    /// has taken the streak's prize, no match does.
    /// </summary>
    public static EndedStreak? FindEnded(Player player, Caller caller) =>
        player.ended_streak is { } ended
            && caller.Time >= ended.streak.PeriodStart && Endings.IsInTime(caller, ended.streak.PeriodEnd)
            && (ended.prize is null || player.owed.prizes.Contains(ended.prize)) ? ended : null;

    /// <summary>
    /// Closes a streak from <see cref="FindEnded"/> after its late match. If the match brought a prize, it replaces the one that the player
    /// was owed for the streak.
    /// </summary>
    public static void Close(RG_VDDataHolder game, Player player, EndedStreak ended)
    {
        UpdatePrize(game, player, ended);
        player.ended_streak = null;
    }

    /// <summary>
    /// Gives the player the prize that their streak has reached. If there is none, or it was claimed already, the answer is empty.
    /// </summary>
    public static Granted Claim(RequestContext context, Player player)
    {
        player.ApplyDue(context.Game, context.Now);
        var steps = context.Game.winStreakListInfo;
        if (player.specialStats.FindPrize(steps) is not { } step) return new("");
        player.specialStats.Claim(steps.Count);
        return Rewards.Grant(player, player.Unpack(context.Game, step.Reward));
    }

    [GameStateQuery]
    static UpdateResult Revive(RequestContext context, Caller caller, Player player, ReviveStreakRequest request)
    {
        // The period may have ended since the player decided.
        var ended = FindEnded(player, caller);
        var (streak, scores) = (ended?.streak ?? player.specialStats, player.profile.scores);
        // The player has already decided about this streak, or its period is over.
        if (!streak.CanRevive) return new StreakRevived(0);
        var cost = request.is_revive ? streak.GetReviveCost(context.Game.winStreakListInfo) : 0;
        if (cost > request.gems || cost > scores.cash) return UpdateResult.Refused;

        scores.Change(0, cost, 0, isDeduction: true);
        streak.Revive(request.is_revive);
        if (ended is not null) UpdatePrize(context.Game, player, ended);
        return new StreakRevived(cost);
    }

    /// <summary>Replaces the prize that the player is owed for an ended streak, if a late report has brought another one.</summary>
    static void UpdatePrize(RG_VDDataHolder game, Player player, EndedStreak ended)
    {
        if (ended.streak.FindPrize(game.winStreakListInfo) is not { } step) return;
        if (ended.prize is not null) player.owed.prizes.Remove(ended.prize);
        var prize = MakePrize(ended.streak, step);
        player.owed.prizes.Add(prize);
        player.ended_streak = ended with { prize = prize };
    }

    static OwedPrize MakePrize(WinStreakProgress streak, WinStreaksList step) =>
        new(OwedFor.WinStreak, step.Reward, streak.main_win_streak_progress, "");
}

/// <summary>A win streak whose period has ended.</summary>
/// <param name="streak">The streak as it was at the end of its period.</param>
/// <param name="prize">The prize that the player is owed for the streak, or null.</param>
sealed record EndedStreak(WinStreakProgress streak, OwedPrize? prize);
