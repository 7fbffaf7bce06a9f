namespace Rimvale.Server;

/// <summary>The prizes for win streaks, and the revival of lost streaks.</summary>
static class WinStreaks
{
    public static IEnumerable<Ending> FindEndings(Player player, RG_VDDataHolder game, DateTimeOffset now) =>
    [
        new(player.specialStats.PeriodEnd, () =>
        {
            var wins = player.specialStats.main_win_streak_progress;
            return player.specialStats.ApplyDue(now.ToUnixTimeSeconds(), game.winStreakListInfo) is { } step
                ? [new(OwedFor.WinStreak, step.Reward, wins, "")]
                : [];
        }),
    ];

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
    static UpdateResult Revive(RequestContext context, Player player, ReviveStreakRequest request)
    {
        var (streak, scores) = (player.specialStats, player.profile.scores);
        // The player has already decided about this streak, or its period is over.
        if (!streak.CanRevive) return new StreakRevived(0);
        var cost = request.is_revive ? streak.GetReviveCost(context.Game.winStreakListInfo) : 0;
        if (cost > request.gems || cost > scores.cash) return UpdateResult.Refused;

        scores.Change(0, cost, 0, isDeduction: true);
        streak.Revive(request.is_revive);
        return new StreakRevived(cost);
    }
}
