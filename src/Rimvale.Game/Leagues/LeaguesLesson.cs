namespace Rimvale.Game;

/// <summary>The lesson that leads the player to their league and explains it, once they have reached some courts.</summary>
/// <param name="way">The button that leads to the leagues' page.</param>
sealed class LeaguesLesson(MainGameHandler game, Button way) : MenuLesson(game, TutorialType.WEEKLY_LEAGUES)
{
    LeaderboardUIManager? Page => Host.Find<LeaderboardUIManager>();

    protected override IEnumerator<Wait> Steps()
    {
        yield return WaitForPress(() => way);
        yield return WaitForTap(() => Page?.OwnPlace);
        yield return WaitForTap(() => Page?.Stage);
    }
}
