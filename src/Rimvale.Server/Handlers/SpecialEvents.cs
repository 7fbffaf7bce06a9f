namespace Rimvale.Server;

/// <summary>Special events: their fees, how far players come in them, and the prizes on the way.</summary>
static class SpecialEvents
{
    [GameStateQuery]
    static UpdateResult Enter(World world, Player player, EventEntryRequest request)
    {
        if (request.event_id is not { } code) return Challenges.Enter(world, player, request);
        var scores = player.profile.scores;
        if (Find(world, code) is not { } streak || !streak.IsOpen(world.Now.ToUnixTimeSeconds()) || scores.cash < streak.cost
            || request.gems < streak.cost) return UpdateResult.Refused;

        if (streak.IsAgainstOthers && player.profile.IsIn(streak)) return UpdateResult.Refused;

        scores.cash -= streak.cost;
        if (streak.IsAgainstOthers)
        {
            // The player leaves another one.
            if (FindJoined(world.Game, player) is { } last) GiveLeft(player, last);
            player.profile.JoinEvent(streak);
            return new EventEntered("", streak.cost);
        }
        player.event_run = new() { event_id = code, match_id = $"{Guid.NewGuid()}", begun = world.Now.ToUnixTimeSeconds() };
        return new EventEntered(player.event_run.match_id, streak.cost);
    }

    [GameStateQuery]
    static UpdateResult Advance(World world, Player player, EventStreakRequest request)
    {
        var run = player.event_run;
        // Another game of the same player may have begun another one since.
        if (run.match_id != request.match_id || run.is_over || Find(world, run.event_id) is not { } streak || run.prizes >= streak.mileStones.Count) return new();
        var now = world.Now.ToUnixTimeSeconds();
        var seconds = now - run.begun;
        // When the clock was set back, nobody knows.
        if (seconds >= 0 && MatchLimits.GetMostBalls(seconds, streak.MakeRules()) < streak.mileStones[run.prizes].milestoneNumber) return UpdateResult.Refused;
        if (run.prizes == 0)
        {
            if (!player.MayWin(now)) return UpdateResult.Refused;
            player.AddWin(now);
        }
        run.prizes++;
        return new();
    }

    [GameStateQuery]
    static UpdateResult End(Player player, EventResultRequest request)
    {
        if (player.event_run.match_id == request.match_id) player.event_run.is_over = true;
        return new();
    }

    /// <summary>Gives the player a prize that they have passed.</summary>
    public static UpdateResult Take(World world, Player player, OpenBoxRequest request)
    {
        var (run, place) = (player.event_run, request.slot_id - 1);
        if (Find(world, request.entity_id ?? "") is { IsAgainstOthers: true } duels) return Take(world, player, duels, place);
        if (run.event_id != request.entity_id || Find(world, run.event_id) is not { } streak || place < 0 || place >= streak.mileStones.Count || place >= run.prizes)
            return UpdateResult.Refused;
        if (!run.CanTake(place)) return new Granted("");

        run.Take(place);
        return Rewards.Grant(player, player.OpenBox(world.Game, streak.mileStones[place].boxId ?? ""));
    }

    /// <summary>The event against others that the player is in, also when it has just ended.</summary>
    public static RGStreak? FindJoined(RG_VDDataHolder game, Player player) => game.streakEventsInfo.FindLast(streak => streak.IsAgainstOthers && player.profile.IsIn(streak));

    /// <summary>The event whose matches the player may play, each as often as they like.</summary>
    public static RGStreak? FindJoined(World world, Player player) =>
        FindJoined(world.Game, player) is { } streak && streak.IsOpen(world.Now.ToUnixTimeSeconds()) ? streak : null;

    /// <summary>When an event against others is over, the prizes that the player has won there and not taken are given to them by themselves.</summary>
    public static void Turn(Player player, RG_VDDataHolder game, long now)
    {
        if (FindJoined(game, player) is not { } streak) return;
        if (now <= streak.endUTCTimeStamp) player.due = Math.Min(player.due, streak.endUTCTimeStamp + 1);
        // A match that began in time still counts.
        else if (player.match?.kind != RGGameType.SpecialEvent_PVP_Streak) GiveLeft(player, streak);
    }

    static void GiveLeft(Player player, RGStreak streak)
    {
        foreach (var prize in streak.mileStones)
        {
            if (!player.profile.CanClaim(streak, prize)) continue;
            player.profile.Claim(prize);
            player.owed.Add(OwedFor.Event, $"{prize.boxId}-1", prize.milestoneNumber, streak.code ?? "");
        }
    }

    static UpdateResult Take(World world, Player player, RGStreak streak, int place)
    {
        if (streak.mileStones.ElementAtOrDefault(place) is not { } prize) return UpdateResult.Refused;
        if (!player.profile.CanClaim(streak, prize)) return player.profile.IsIn(streak) && player.profile.stats.total_events_won < prize.milestoneNumber ? UpdateResult.Refused : new Granted("");
        player.profile.Claim(prize);
        return Rewards.Grant(player, player.OpenBox(world.Game, prize.boxId ?? ""));
    }

    static RGStreak? Find(World world, string code) => world.Game.streakEventsInfo.FindLast(streak => streak.code == code);
}
