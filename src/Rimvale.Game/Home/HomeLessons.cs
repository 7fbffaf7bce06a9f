namespace Rimvale.Game;

/// <summary>What a new player learns at home: to open their first box, and the way to a match.</summary>
public sealed class HomeLessons(MainGameHandler game, MainMenuManager menu) : Component
{
    /// <summary>The real seconds in which the page arrives.</summary>
    const float Delay = 0.8f;

    protected override void OnStarted() => Run(Teach());

    IEnumerator<Wait> Teach()
    {
        // Nobody shall be on their way elsewhere when the coach comes.
        using (game.Holds.TouchLock.Take()) yield return Wait.RealSeconds(Delay);
        yield return Wait.Until(() => menu.IsIdleAtHome);
        // Another box is there if the first one was opened and the game ended before it could say so.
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

        /// <summary>First that starts the box, then that opens it.</summary>
        Button? FindAction() => Host.Find<BoxInfoUIHandler>() is { IsClosing: false } details ? details.MainButton : null;
    }

    sealed class FirstMatch(MainGameHandler game) : MenuLesson(game, TutorialType.BOT_GAME)
    {
        protected override IEnumerator<Wait> Steps()
        {
            yield return WaitForPress(() => Host.Find<MainScreen>()?.PlayButton);
            yield return WaitForPress(() => Find<GameSelectionPanel>()?.Play);
            yield return WaitForTap(() => Find<WagerGateWayPanel>()?.CourtPlace);
            yield return WaitForPress(() => Find<WagerGateWayPanel>()?.Play);
        }

        T? Find<T>() where T : PlayStep => Host.Find<T>() is { IsClosing: false } step ? step : null;
    }
}
