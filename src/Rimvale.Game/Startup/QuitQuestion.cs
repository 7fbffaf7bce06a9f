namespace Rimvale.Game;

/// <summary>
/// The question whether to quit the game. It appears when the player presses the back key twice in the main menu while there is nothing to
/// close.
/// </summary>
sealed class QuitQuestion(MainGameHandler game) : Component
{
    /// <summary>The time within which the player must press the back key twice, in real seconds.</summary>
    const float Window = 2;

    /// <summary>The time from the second press until the question appears, in real seconds.</summary>
    const float Delay = 0.2f;

    int escapeCount;
    bool backResetInProgress;

    protected override void OnFrame()
    {
        if (!Host.Focus.WentBack || game.Holds.lockBackBtnAction.IsTaken || !IsInMenu || !game.AndroidNativeHandle.IsEmpty) return;
        escapeCount++;
        if (!backResetInProgress) Run(Forget());
        if (CanAsk) Run(Ask());
    }

    bool IsInMenu =>
        game.sceneSwitcher.GetCurrentlyLoadingLevel == RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU)
        && game.gameSessionManager.TutorialFinished(TutorialType.ALL);

    bool CanAsk => escapeCount > 1 && game.AndroidNativeHandle.IsEmpty;

    IEnumerator<Wait> Forget()
    {
        backResetInProgress = true;
        yield return Wait.RealSeconds(Window);
        (escapeCount, backResetInProgress) = (0, false);
    }

    IEnumerator<Wait> Ask()
    {
        yield return Wait.RealSeconds(Delay);
        if (!CanAsk) yield break;
        game.CreateAlert(new(RVConstants.Alert_Want_To_Quit, [RVConstants.No, RVConstants.Yes], answer =>
        {
            if (answer == RVConstants.Yes) Host.Quit();
            else escapeCount = 0;
        }));
    }
}
