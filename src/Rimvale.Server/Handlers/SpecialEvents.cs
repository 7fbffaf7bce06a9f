namespace Rimvale.Server;

/// <summary>The special events: their fees, the players' progress in them, and their prizes.</summary>
static class SpecialEvents
{
    /// <summary>
    /// The tolerance for the start and the end of events and challenges, in seconds. The player may have pressed Play in the last second,
    /// or the game's clock may be slightly fast.
    /// </summary>
    const long Grace = StoreDay.Grace;

    /// <summary>Whether players can enter an event or a challenge that runs between two times, in seconds since 1970.</summary>
    public static bool CanEnter(RequestContext context, long start, long end) =>
        context.Now.ToUnixTimeSeconds() is var now && start - Grace <= now && now <= end + Grace;

    [GameStateQuery]
    static UpdateResult Enter(RequestContext context, Player player, EventEntryRequest request)
    {
        if (request.event_id is not { } code) return Challenges.Enter(context, player, request);
        var scores = player.profile.scores;
        if (Find(context.Game, code) is not { } streak || !CanEnter(context, streak.startUTCTimeStamp, streak.endUTCTimeStamp)
            || scores.cash < streak.cost || request.gems < streak.cost) return UpdateResult.Refused;

        // After the end of an event against other players, the player couldn't play any match for the fee.
        if (streak.IsAgainstOthers && (player.profile.IsIn(streak) || !streak.IsOpen(context.Now.ToUnixTimeSeconds())))
            return UpdateResult.Refused;

        var (id, cost) = ("", streak.cost);
        // First close what the new event replaces: the last event against other players, or the last match of an event that is played
        // alone.
        if (streak.IsAgainstOthers)
        {
            if (FindJoined(context.Game, player) is { } last) LeaveDuels(player, last);
            // A player who has claimed all prizes of the last event isn't in it any more, but its list of prizes is still saved.
            player.prize_lists.Remove(player.profile.PVPEventId);
            player.profile.JoinEvent(streak);
            player.prize_lists[streak.RunId] = ListPrizes(streak);
        }
        else
        {
            if (FindPrizes(context.Game, player) is { } last)
            {
                // If the last match never began, the player gets its fee back.
                if (request.unique_id == player.event_run.match_id && player.event_run.MayNotHaveBegun) cost -= last.fee;
                Endings.Close(player, new(0, () => CloseMatch(player, last)));
            }
            player.prize_lists.Remove(player.event_run.match_id);
            id = $"{Guid.NewGuid()}";
            player.event_run = new() { event_id = code, match_id = id, begun = context.Now.ToUnixTimeSeconds() };
            player.prize_lists[id] = ListPrizes(streak);
        }
        scores.cash -= cost;
        player.ApplyDue(context.Game, context.Now);
        return new EventEntered(id, cost);
    }

    [GameStateQuery]
    static UpdateResult Advance(RequestContext context, Player player, EventStreakRequest request)
    {
        var run = player.event_run;
        // The player may have begun another match since, in a second window or on another machine.
        if (run.match_id != request.match_id || run.is_over) return new();
        if (FindPrizes(context.Game, player)?.prizes.ElementAtOrDefault(run.prizes) is not { } next) return new();
        var now = context.Now.ToUnixTimeSeconds();
        var seconds = now - run.begun;
        // A negative time means that the clock was set back, so the time can't be checked.
        if (seconds >= 0 && MatchLimits.GetMostBalls(seconds, new SinglePlayerRulesModel()) < next.number) return UpdateResult.Refused;
        if (run.prizes == 0)
        {
            if (!player.HasTimeForWin(now)) return UpdateResult.Refused;
            player.UseTimeForWin(now);
        }
        run.prizes++;
        // If the configuration no longer has the event, this adds the prize to those that the player is owed.
        player.ApplyDue(context.Game, context.Now);
        return new();
    }

    [GameStateQuery]
    static UpdateResult End(Player player, EventResultRequest request)
    {
        if (player.event_run.match_id == request.match_id) player.event_run.is_over = true;
        return new();
    }

    /// <summary>Gives the player a prize that they have reached in an event.</summary>
    public static UpdateResult Take(RequestContext context, Player player, OpenBoxRequest request)
    {
        var (run, place) = (player.event_run, request.slot_id - 1);
        var joined = FindJoined(context.Game, player);
        if (joined?.prizes[0].code == request.entity_id || Find(context.Game, request.entity_id ?? "") is { IsAgainstOthers: true })
            return TakeDuels(context, player, joined, place);
        if (run.event_id != request.entity_id || place >= run.prizes
            || FindPrizes(context.Game, player)?.prizes.ElementAtOrDefault(place) is not { } prize) return UpdateResult.Refused;
        // The player either has the prize already or is owed it.
        if (!run.CanTake(place)) return new Granted("");

        run.Take(place);
        return Rewards.Grant(player, player.Unpack(context.Game, prize.reward));
    }

    /// <summary>
    /// Returns the prizes of the player's current event against other players, or null if there is none. The event may have ended, or be
    /// missing in the configuration.
    /// </summary>
    public static PrizeList? FindJoined(RG_VDDataHolder game, Player player)
    {
        if (!player.profile.PVPEventStarted) return null;
        var id = player.profile.PVPEventId;
        // Older servers saved no list. In that case, use the prizes of the event's present run, which are the same.
        var streak = FindRun(game, player);
        if (streak is null && !player.prize_lists.ContainsKey(id)) streak = Find(game, id[..Math.Max(0, id.LastIndexOf('-'))]);
        if (streak is { IsAgainstOthers: true }) player.prize_lists[id] = ListPrizes(streak);
        return player.prize_lists.GetValueOrDefault(id);
    }

    /// <summary>
    /// Whether the player can play a match of the event that they are in. Until the event ends, the number of matches is unlimited.
    /// </summary>
    public static bool MayPlay(RequestContext context, Caller caller, Player player) =>
        FindJoined(context.Game, player) is { } joined && (!HasEnded(context, player) || IsInTime(caller, joined));

    /// <summary>Counts a match of the event that the player is in. If the event has ended, the player leaves it.</summary>
    public static void RecordMatch(RequestContext context, Player player, bool hasWon)
    {
        var stats = player.profile.stats;
        if (hasWon) stats.total_events_won++;
        else stats.total_event_lost++;
        if (HasEnded(context, player) && FindJoined(context.Game, player) is { } joined) LeaveDuels(player, joined);
    }

    /// <summary>
    /// Lets the player leave an event against other players if it had ended when the game made an update, unless one of its matches is
    /// open.
    /// </summary>
    public static void LeaveEnded(RequestContext context, Caller caller, Player player)
    {
        if (player.match?.kind != RGGameType.SpecialEvent_PVP_Streak && HasEnded(context, player)
            && FindJoined(context.Game, player) is { } joined && !IsInTime(caller, joined))
            LeaveDuels(player, joined);
    }

    /// <summary>
    /// Finds the player's current event against other players, and the last event match that the player played alone. The prizes of that
    /// match stay on the screen of its event as long as the configuration has the event.
    /// </summary>
    public static IEnumerable<Ending> FindEndings(Player player, RG_VDDataHolder game, DateTimeOffset now)
    {
        if (FindJoined(game, player) is { } joined)
            yield return new(FindRun(game, player)?.endUTCTimeStamp + 1 ?? 0, () => ClaimDuels(player, joined));
        if (FindPrizes(game, player) is { } alone)
            yield return new(Find(game, player.event_run.event_id) is null ? 0 : long.MaxValue, () => CloseMatch(player, alone));
    }

    /// <summary>
    /// Claims the prizes that the player has reached in an event against other players. The player stays in the event, because one of its
    /// matches may be open or be reported late.
    /// </summary>
    static List<OwedPrize> ClaimDuels(Player player, PrizeList list)
    {
        var prizes = list.prizes.FindAll(prize => player.profile.CanClaim(prize.number));
        foreach (var prize in prizes) player.profile.Claim(prize.number);
        return prizes;
    }

    static void LeaveDuels(Player player, PrizeList joined)
    {
        Endings.Close(player, new(0, () => ClaimDuels(player, joined)));
        player.profile.PVPEventStarted = false;
        player.prize_lists.Remove(player.profile.PVPEventId);
    }

    /// <summary>Whether a match of an event against other players could still begin when the game made an update.</summary>
    static bool IsInTime(Caller caller, PrizeList joined) => Endings.IsInTime(caller, joined.end + Matches.LongestSearch);

    static List<OwedPrize> CloseMatch(Player player, PrizeList list)
    {
        var run = player.event_run;
        var places = Enumerable.Range(0, list.prizes.Count).Where(run.CanTake).ToList();
        places.ForEach(run.Take);
        return places.ConvertAll(place => list.prizes[place]);
    }

    static UpdateResult TakeDuels(RequestContext context, Player player, PrizeList? list, int place)
    {
        // The event has ended, and its prizes are among those that the player is owed.
        if (list is null) return new Granted("");
        if (list.prizes.ElementAtOrDefault(place) is not { } prize
            || player.profile.stats.total_events_won < prize.number) return UpdateResult.Refused;
        if (!player.profile.CanClaim(prize.number)) return new Granted("");
        player.profile.Claim(prize.number);
        return Rewards.Grant(player, player.Unpack(context.Game, prize.reward));
    }

    /// <summary>
    /// Returns the prizes of the last event match that the player played alone. If an older server saved no list, returns the prizes of the
    /// event's present run, which are the same.
    /// </summary>
    static PrizeList? FindPrizes(RG_VDDataHolder game, Player player) =>
        player.prize_lists.TryGetValue(player.event_run.match_id, out var list) ? list
        : Find(game, player.event_run.event_id) is { } streak ? ListPrizes(streak)
        : null;

    static PrizeList ListPrizes(RGStreak streak) => new(
        streak.mileStones.ConvertAll(prize => new OwedPrize(OwedFor.Event, $"{prize.boxId}-1", prize.milestoneNumber, streak.code ?? "")),
        streak.duration, end: streak.endUTCTimeStamp, fee: streak.cost);

    /// <summary>
    /// Returns the player's current event against other players. Returns null if there is none, or if the configuration no longer has this
    /// run of the event.
    /// </summary>
    static RGStreak? FindRun(RG_VDDataHolder game, Player player) =>
        game.streakEventsInfo.FindLast(streak => streak.IsAgainstOthers && player.profile.IsIn(streak));

    /// <summary>Whether the player's event against other players has ended, or is missing in the configuration.</summary>
    static bool HasEnded(RequestContext context, Player player) =>
        FindRun(context.Game, player) is not { } streak || context.Now.ToUnixTimeSeconds() > streak.endUTCTimeStamp;

    static RGStreak? Find(RG_VDDataHolder game, string code) => game.streakEventsInfo.FindLast(streak => streak.code == code);
}
