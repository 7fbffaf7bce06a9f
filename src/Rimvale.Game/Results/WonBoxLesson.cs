namespace Rimvale.Game;

/// <summary>The lesson that shows a new player the box from their first win, and the button back to the menu.</summary>
sealed class WonBoxLesson(MainGameHandler game, RVGameOver results) : MenuLesson(game, TutorialType.POST_MATCH)
{
    protected override IEnumerator<Wait> Steps()
    {
        yield return Wait.Until(() => results.IsComplete);
        yield return WaitForTap(() => results.BoxPlace);
        yield return WaitForPress(() => results.Continue);
    }
}
