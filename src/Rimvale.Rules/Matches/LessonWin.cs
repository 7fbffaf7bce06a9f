namespace Rimvale.Rules;

/// <summary>What a finished lesson brings its player. The game and its server book it alike.</summary>
public static class LessonWin
{
    /// <summary>For each of the two matches against an opponent.</summary>
    const int Coins = 50;

    /// <summary>Counts the match of a lesson as won. The first one also counts for its court; who has to repeat it gets nothing more.</summary>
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
                stats.matches_won++;
                winStreak.Add(hasWon: true, (WINSTREAK_STATUS)game.RGMasterValues.winstreakStatus);
                // The versus screen and the coach promise what any win on this court brings.
                var won = game.itemListInfo[0].rewards[0].WinTrophys;
                if (room is not null) room.trophies_won += won;
                return (Coins, won);
            default: return default;
        }
    }
}
