namespace Rimvale.Rules;

/// <summary>The rewards for finishing a lesson. The game and the server share these rules.</summary>
public static class LessonWin
{
    /// <summary>The coins for each of the two lessons with an opponent.</summary>
    const int Coins = 50;

    /// <summary>
    /// Records a finished lesson with an opponent as a won match. The first lesson of this kind also counts as a win on its court. If the
    /// player repeats that lesson, nothing is recorded.
    /// </summary>
    /// <param name="room">The player's record of the first court.</param>
    /// <returns>What the player gains.</returns>
    public static (long Coins, long Trophies) RecordResult(
        TutorialType lesson, RG_VDDataHolder game, Stats stats, WinStreakProgress winStreak, StageSessionInfo? room)
    {
        switch (lesson)
        {
            case TutorialType.FIRST_OPPONENT when stats.matches_won == 0:
                var match = new DecidedMatch(RGGameType.Regular, game.itemListInfo[0], IsFreeEntry: false, HasWon: true);
                var (fee, trophies) = match.RecordResult(game, stats, winStreak, room);
                return (fee + Coins, trophies);
            case TutorialType.POWER_CARD:
                // The lesson only continues once the player has used its card.
                stats.Count(hasWon: true, cardsUsed: 1);
                stats.total_booster_cards_used++;
                winStreak.Add(hasWon: true, (WINSTREAK_STATUS)game.RGMasterValues.winstreakStatus);
                var won = game.itemListInfo[0].rewards[0].WinTrophys;
                if (room is not null) room.trophies_won += won;
                return (Coins, won);
            default: return default;
        }
    }
}
