namespace Rimvale.Game;

/// <summary>The lessons for new players on the home page: how to open their first box, and how to start a match.</summary>
public sealed class HomeLessons(MainGameHandler game, MainMenuManager menu) : Component
{
    /// <summary>How long the page takes to appear, in real seconds.</summary>
    const float Delay = 0.8f;

    protected override void OnStarted() => Run(Teach());

    IEnumerator<Wait> Teach()
    {
        // Lock touches while the page appears, so that the player doesn't open anything before the lesson begins.
        using (game.Holds.TouchLock.Take()) yield return Wait.RealSeconds(Delay);
        yield return Wait.Until(() => menu.IsIdleAtHome);
        // If the first box isn't in its slot any more, the player has opened it, but the game was closed before the lesson was marked as
        // finished.
        if (game.IsLessonPending(TutorialType.OPEN_SHOE_BOX)
            && (game.rewardBoxes.GetBox(1) is not { } box || !game.rewardBoxes.IsFirst(box)))
            game.tutorialManager!.UpdateTutorialLevelStatus(TutorialType.OPEN_SHOE_BOX);
        if (game.IsLessonPending(TutorialType.OPEN_SHOE_BOX)) yield return Wait.For(Object.Add(new FirstBox(game)));
        yield return Wait.Until(() => menu.IsIdleAtHome);
        if (game.IsLessonPending(TutorialType.BOT_GAME)) Object.Add(new FirstMatch(game));
    }

    sealed class FirstBox(MainGameHandler game) : MenuLesson(game, TutorialType.OPEN_SHOE_BOX)
    {
        protected override IEnumerator<Wait> Steps()
        {
            yield return WaitForPress(() => Host.Find<RimvaleSeasonsHandler>()?.ButtonOf(slot: 1));
            yield return WaitForPress(FindAction);
            yield return WaitForPress(FindAction);
        }

        /// <summary>Returns the button in the box's details. It first starts the box's timer, and then opens the box.</summary>
        Button? FindAction() => Host.Find<BoxInfoUIHandler>() is { IsClosing: false } details ? details.MainButton : null;
    }

    sealed class FirstMatch(MainGameHandler game) : MenuLesson(game, TutorialType.BOT_GAME)
    {
        protected override IEnumerator<Wait> Steps()
        {
            yield return WaitForPress(() => Host.Find<MainScreen>()?.PlayButton);
            yield return WaitForPress(() => Find<GameSelectionPanel>()?.Play);
            yield return WaitForPress(() => Find<WagerGateWayPanel>()?.Play);
        }

        T? Find<T>() where T : PlayStep => Host.Find<T>() is { IsClosing: false } step ? step : null;
    }
}
