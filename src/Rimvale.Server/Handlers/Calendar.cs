namespace Rimvale.Server;

/// <summary>Gives players what the days of the calendar bring.</summary>
static class Calendar
{
    /// <summary>The player's day. It knows itself whether it is over: after a clock was ahead, its end may lie far in the future.</summary>
    public static IEnumerable<Ending> FindEndings(Player player, RG_VDDataHolder game, DateTimeOffset now) =>
    [
        new(0, () => player.calendar.ApplyDue(now) is var (number, day) && game.dailyCalendarInfos[number - 1] is var month
            ? [new(OwedFor.Day, month.GetReward(day), day, month.code)]
            : []),
    ];

    [GameStateQuery]
    static UpdateResult See(RequestContext context, Player player, SeeDayRequest request)
    {
        if (request.day == player.calendar.day) player.calendar.See(context.Now.ToUnixTimeSeconds());
        player.ApplyDue(context.Game, context.Now);
        return new();
    }

    [GameStateQuery]
    static UpdateResult Claim(RequestContext context, Player player, ClaimDayRequest request)
    {
        var (today, month) = (player.calendar, context.Game.dailyCalendarInfos[player.calendar.month - 1]);
        // What is claimed already stays so, and what came too late waits among the rewards that are owed.
        if (!today.CanClaim || (request.month, request.day) != (month.objectId, today.day)) return new Granted("");
        var isDoubled = request.multipleCount == 2;
        if (isDoubled && !player.specialStats.has_unused_video) return UpdateResult.Refused;

        if (isDoubled) player.specialStats.has_unused_video = false;
        today.is_claimed = true;
        today.See(context.Now.ToUnixTimeSeconds());
        player.ApplyDue(context.Game, context.Now);
        var rewards = player.Unpack(context.Game, month.GetReward(request.day));
        return Rewards.Grant(player, isDoubled ? rewards.Doubled() : rewards);
    }
}
