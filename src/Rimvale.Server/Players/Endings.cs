namespace Rimvale.Server;

/// <summary>The end of something in which players earn prizes, such as a quest, a day of the calendar or a run of a challenge.</summary>
/// <param name="Time">When it ends, in seconds since 1970; <see cref="long.MaxValue"/> if it stays until something replaces it.</param>
/// <param name="Close">
/// Returns the prizes that the player has earned and not claimed, and marks them as claimed or removes the quest, day or run from the
/// player. If one of its matches is still open, the quest, day or run must stay: Close is called again once the match has a result.
/// </param>
readonly record struct Ending(long Time, Func<IEnumerable<OwedPrize>> Close);

/// <summary>
/// The ends of quests, events and everything else in which players earn prizes. Features never remove such state themselves: they describe
/// it as an <see cref="Ending"/>, so that its unclaimed prizes are always added to those that the player is owed.
/// <para>
/// A game that had no connection reports later what the player did in time. So after their end, quests, win streaks and events against
/// other players still accept reports, until the game sends an update that it made after the end. Games send their updates in order, so
/// none from before the end can follow. The time of an update comes from the player's machine, though, and can be wrong. Therefore, each
/// streak and each event only accepts one match that is reported after its end.
/// </para>
/// </summary>
static class Endings
{
    /// <summary>The features whose state can hold prizes, in the order in which they are closed.</summary>
    static readonly Func<Player, RG_VDDataHolder, DateTimeOffset, IEnumerable<Ending>>[] Features =
    [
        QuestOffers.FindEndings, Challenges.FindEndings, SpecialEvents.FindEndings, Tournaments.FindEndings, Calendar.FindEndings,
        WinStreaks.FindEndings,
    ];

    /// <summary>
    /// Closes everything that has ended by now. Sets <see cref="Player.due"/> to the time of the next end, if that is earlier.
    /// </summary>
    public static void CloseDue(Player player, RG_VDDataHolder game, DateTimeOffset now)
    {
        foreach (var find in Features)
            foreach (var ending in find(player, game, now).ToList())
                if (ending.Time <= now.ToUnixTimeSeconds()) Close(player, ending);
                else player.due = Math.Min(player.due, ending.Time);
    }

    /// <summary>
    /// Closes a quest, an event or the like, and adds its unclaimed prizes to those that the player is owed. An event is also closed before
    /// its end if the player enters another one.
    /// </summary>
    public static void Close(Player player, Ending ending) => player.owed.prizes.AddRange(ending.Close());

    /// <summary>Whether the game made an update before the given end. What it reports counts, even if it arrives later.</summary>
    public static bool IsInTime(Caller caller, long end) => caller.Time < end;

    /// <summary>
    /// Stops accepting reports about everything that had ended when the game made this update. This must run after each successful update
    /// and after <see cref="Quests.UpdateProgress"/>, because the update itself may still finish a quest or a match.
    /// </summary>
    public static void EndReports(RequestContext context, Caller caller, Player player)
    {
        player.deeds.late.RemoveAll(quest => !IsInTime(caller, quest.quest.end_time));
        if (player.ended_streak is { } ended && !IsInTime(caller, ended.streak.PeriodEnd)) player.ended_streak = null;
        SpecialEvents.LeaveEnded(context, caller, player);
    }
}

/// <summary>
/// The prizes of an event, a challenge or the tournament. They are saved with the player who enters it, because the configuration may
/// change before the player claims them.
/// </summary>
/// <param name="prizes">
/// The prizes, in order. The number of each is what the player needs for it: wins, hits or points. For the tournament it is 0.
/// </param>
/// <param name="duration">How long a match of an event lasts, in match seconds; 0 if it has no clock.</param>
/// <param name="most_points">The maximum number of points that a match of a challenge can bring.</param>
/// <param name="end">When an event ends, in seconds since 1970; 0 if an older server saved the list.</param>
/// <param name="fee">What the player has paid for the event, in gems; 0 if an older server saved the list.</param>
sealed record PrizeList(List<OwedPrize> prizes, float duration = 0, int most_points = 0, long end = 0, int fee = 0);
