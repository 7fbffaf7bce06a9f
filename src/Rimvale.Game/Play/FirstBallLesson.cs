namespace Rimvale.Game;

/// <summary>The lesson in which a new player chooses a ball for the first time: the one from their first box.</summary>
sealed class FirstBallLesson(MainGameHandler game, CardBallSelectionHandler selection, BallItem ball, Area about)
    : MenuLesson(game, TutorialType.FIRST_PVP)
{
    public const string Ball = "o82";

    protected override Area? Spared => selection.Chosen;

    protected override IEnumerator<Wait> Steps()
    {
        yield return WaitForPress(() => ball.Object.FindBelow<Button>());
        yield return WaitForTap(() => about);
        yield return WaitForPress(() => selection.Play);
    }
}
