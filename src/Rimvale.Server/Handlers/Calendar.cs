namespace Rimvale.Server;

/// <summary>The calendar with its daily rewards.</summary>
static class Calendar
{
    /// <summary>
    /// Returns the end of the player's day. Its <see cref="Ending.Time"/> is always 0, so that the end is checked every time: CalendarInfo
    /// knows when the day is really over, even if its saved end is too late because the clock was ahead.
    /// </summary>
    public static IEnumerable<Ending> FindEndings(Player player, RG_VDDataHolder game, DateTimeOffset now) =>
    [
        new(0, () => player.calendar.ApplyDue(now) is var (number, day) && game.dailyCalendarInfos[number - 1] is var month
            ? [new(OwedFor.Day, month.GetReward(day), day, month.code)]
            : []),
    ];

    [GameStateQuery]
    static UpdateResult See(RequestContext context, Player player, SeeDayRequest request)
    {
        if (request.day == player.calendar.day) player.calendar.MarkSeen(context.Now.ToUnixTimeSeconds());
        player.ApplyDue(context.Game, context.Now);
        return new();
    }

    [GameStateQuery]
    static UpdateResult Claim(RequestContext context, Player player, ClaimDayRequest request)
    {
        var (today, month) = (player.calendar, context.Game.dailyCalendarInfos[player.calendar.month - 1]);
        // The reward has been claimed already, or the day is over and its reward is among those that the player is owed.
        if (!today.CanClaim || (request.month, request.day) != (month.objectId, today.day)) return new Granted("");
        var isDoubled = request.multipleCount == 2;
        if (isDoubled && !player.specialStats.has_unused_video) return UpdateResult.Refused;

        if (isDoubled) player.specialStats.has_unused_video = false;
        today.is_claimed = true;
        today.MarkSeen(context.Now.ToUnixTimeSeconds());
        player.ApplyDue(context.Game, context.Now);
        var rewards = player.Unpack(context.Game, month.GetReward(request.day));
        return Rewards.Grant(player, isDoubled ? rewards.Doubled() : rewards);
    }
}
