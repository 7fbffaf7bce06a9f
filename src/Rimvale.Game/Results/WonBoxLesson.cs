namespace Rimvale.Game;

/// <summary>Shows a new player the box that their first win brought, and the way home.</summary>
sealed class WonBoxLesson(MainGameHandler game, RVGameOver results) : MenuLesson(game, TutorialType.POST_MATCH)
{
    protected override IEnumerator<Wait> Steps()
    {
        yield return Wait.Until(() => results.IsComplete);
        yield return WaitForTap(() => results.BoxPlace);
        yield return WaitForPress(() => results.Continue);
    }
}
