namespace Rimvale.Rules;

/// <summary>The result of a match for one of its players. Both the game and the server use it to update the player's records.</summary>
/// <param name="Court">The court on which the match was played.</param>
/// <param name="IsFreeEntry">
/// Whether the player watched a video instead of paying the fee. A win then brings the fee twice, and a loss costs nothing.
/// </param>
/// <param name="CardsUsed">The number of cards that the player used.</param>
public sealed record DecidedMatch(RGGameType Kind, WagerGateWayInfo Court, bool IsFreeEntry, bool HasWon, int CardsUsed = 0)
{
    /// <summary>Whether the match counts for the player's win streak.</summary>
    public bool CountsForStreak => Kind is RGGameType.Regular or RGGameType.Tournament_Streak;

    /// <summary>Counts the match in the player's records.</summary>
    /// <param name="winStreak">The streak for which the match counts, if it counts for one.</param>
    /// <param name="room">The player's record of the court.</param>
    /// <returns>What the player gains by a win or loses by a loss.</returns>
    public (long Coins, long Trophies) RecordResult(RG_VDDataHolder game, Stats stats, WinStreakProgress winStreak, StageSessionInfo? room)
    {
        var fee = Court.Cost[0].Coins;
        if (CountsForStreak) winStreak.Add(HasWon, (WINSTREAK_STATUS)game.RGMasterValues.winstreakStatus);
        switch (Kind)
        {
            case RGGameType.Regular:
                stats.Count(HasWon, CardsUsed);
                if (room is not null && HasWon) room.games_won++;
                else if (room is not null) room.games_lost++;
                return (IsFreeEntry ? HasWon ? 2 * fee : 0 : fee, MoveTrophies(room));
            case RGGameType.FriendVsFriend:
                // Friends only play for the fee. A loss still counts in the record of the court.
                if (room is not null && !HasWon) room.games_lost++;
                return (fee, 0);
            case RGGameType.Tournament_Streak:
                return (HasWon ? Court.rewards[0].Coins - fee : fee, 0);
            default:
                return default;
        }
    }

    /// <summary>Gives the player the next box of the court's cycle, in the lowest slot that is free.</summary>
    /// <param name="cycles">The number of boxes that the player has won from each cycle.</param>
    /// <param name="boxes">The boxes in the player's slots.</param>
    /// <returns>
    /// The box, still without contents. If all slots are taken, it isn't added to <c>boxes</c>. Null if the match wasn't a regular one or
    /// wasn't won.
    /// </returns>
    public BoxesSessionInfo? DropBox(RG_VDDataHolder game, List<RewardCycleDetails> cycles, List<BoxesSessionInfo> boxes)
    {
        if (Kind != RGGameType.Regular || !HasWon) return null;
        var cycle = Codes.GetSecondPartOfCodeSeperatedByDash(Court.boxCycleID);
        var model = game.boxCycleModelsListInfo.Find(known => known.ID == cycle);
        var types = model?.cycleList.Split(',')
            ?? [.. Court.rewarBoxes.Split(',').Select(Codes.GetSecondPartOfCodeSeperatedByDash)];
        var id = cycle.Replace("o", "", StringComparison.Ordinal);
        if (cycles.Find(known => known.cycle_id == id) is not { } progress) cycles.Add(progress = new() { cycle_id = id });
        var number = progress.win_count++;
        var type = types[number % types.Length];
        var duration = model?.firstDurations.ElementAtOrDefault(number) is > 0 and var first ? first
            : game.rewardBoxTypes.Find(known => known.code == type)?.unlockDuration ?? 0;
        var box = new BoxesSessionInfo
        {
            entity_id = Court.ID,
            slot_number = Enumerable.Range(1, BoxesSessionInfo.Slots).Select(static slot => $"{slot}")
                .FirstOrDefault(slot => !boxes.Exists(box => box.slot_number == slot), BoxesSessionInfo.NoSlot),
            box_type = type,
            unlock_duration = $"{duration}",
        };
        if (box.slot_number != BoxesSessionInfo.NoSlot) boxes.Add(box);
        return box;
    }

    /// <summary>
    /// Returns the trophies that the match brings or costs. A court never brings more than its maximum, and never costs more than it has
    /// brought.
    /// </summary>
    public long GetTrophies(StageSessionInfo? room)
    {
        if (Kind != RGGameType.Regular) return 0;
        var (reward, earned) = (Court.rewards[0], room?.EarnedTrophies ?? 0);
        return HasWon ? Math.Clamp(reward.MaxTrophys - earned, 0, reward.WinTrophys) : Math.Min(earned, reward.loseTrophys);
    }

    long MoveTrophies(StageSessionInfo? room)
    {
        var trophies = GetTrophies(room);
        if (room is not null && HasWon) room.trophies_won += trophies;
        else if (room is not null) room.trophies_lost += trophies;
        return trophies;
    }
}
