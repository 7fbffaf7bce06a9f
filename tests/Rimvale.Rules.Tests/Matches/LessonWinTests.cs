namespace Rimvale.Rules.Tests.Matches;

public class LessonWinTests
{
    [Fact]
    public void The_wins_in_lessons_count_for_the_players_longest_streak()
    {
        var court = new WagerGateWayInfo { Cost = [new() { Coins = 100 }], rewards = [new() { WinTrophys = 30, MaxTrophys = 300 }] };
        var (game, stats) = (new RG_VDDataHolder { itemListInfo = [court] }, new Stats());

        foreach (var lesson in (TutorialType[])[TutorialType.SLINGSHOT, TutorialType.FIRST_OPPONENT, TutorialType.POWER_CARD])
            LessonWin.RecordResult(lesson, game, stats, new(), room: null);
        new DecidedMatch(RGGameType.Regular, court, IsFreeEntry: false, HasWon: true).RecordResult(game, stats, new(), room: null);

        Assert.Equal((3, 3, 3), (stats.matches_won, stats.continuous_games_won, stats.actual_streak));
    }
}
