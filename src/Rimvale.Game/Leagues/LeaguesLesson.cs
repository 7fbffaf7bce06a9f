namespace Rimvale.Game;

/// <summary>Leads a player who has reached some courts to their league, and tells what it is good for.</summary>
/// <param name="way">What leads to the page of the leagues.</param>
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
