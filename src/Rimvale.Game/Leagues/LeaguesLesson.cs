namespace Rimvale.Game;

/// <summary>Leads a player who has reached some courts to their league, and tells what it is good for.</summary>
sealed class LeaguesLesson(MainGameHandler game, MainMenuManager menu) : MenuLesson(game, TutorialType.WEEKLY_LEAGUES)
{
    LeaderboardUIManager? Page => Host.Find<LeaderboardUIManager>();

    protected override IEnumerator<Wait> Steps()
    {
        yield return Press(() => menu.ButtonOf(MENU_SCREEN.LEAGUES));
        yield return Tell(() => Page?.OwnPlace);
        yield return Tell(() => Page?.Stage);
    }
}
