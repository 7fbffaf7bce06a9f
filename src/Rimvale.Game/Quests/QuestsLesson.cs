namespace Rimvale.Game;

/// <summary>The lesson that shows a player who has finished their first quest where the quests are, and how to claim a reward.</summary>
sealed class QuestsLesson(MainGameHandler game) : MenuLesson(game, TutorialType.QUESTS)
{
    QuestPopupHandler? Board => Host.Find<QuestPopupHandler>() is { IsClosing: false } board ? board : null;

    protected override IEnumerator<Wait> Steps()
    {
        yield return WaitForPress(() => Host.Find<QuestMenuItem>()?.Button);
        yield return WaitForPress(() => Board?.FirstClaim);
    }
}
