namespace Rimvale.Game;

/// <summary>
/// A lesson on the screens of the menu. Derive it beside the screen on which it begins, and let its <see cref="Steps"/> point at one control after the
/// other, in the order of the lesson's data.
/// </summary>
public abstract class MenuLesson(MainGameHandler game, TutorialType type) : Component, IPending
{
    /// <summary>The real seconds after which the lesson leaves for this time, when what it is about isn't there or can't be pressed.</summary>
    const float Patience = 10;

    TutorialUI _overlay = null!;

    /// <summary>Whether the lesson is over, or has left for this time.</summary>
    public bool IsDone => !IsActiveInHierarchy;

    TutorialManager Lessons => game.tutorialManager!;

    /// <summary>What the player should see besides, so that the coach stands elsewhere if he can.</summary>
    protected virtual Area? Spared => null;

    protected abstract IEnumerator<Wait> Steps();

    protected override void OnStarted()
    {
        _overlay = TutorialUI.Build(game, Host.Scenes.Open[^1].Root);
        _overlay.Spared = () => Spared;
        Lessons.OnTutorialStarted(type);
        Run(Teach());

        IEnumerator<Wait> Teach()
        {
            yield return Wait.For(Run(Steps()));
            Destroy();
        }
    }

    protected override void OnDestroyed()
    {
        if (_overlay is { IsActiveInHierarchy: true }) _overlay.Leave();
        Lessons.LeaveTutorial(type);
    }

    /// <summary>Shows the next step at a button, and waits until the player presses that.</summary>
    protected Wait WaitForPress(Func<Button?> find) => Wait.For(Run(Show(() => find()?.Object.Get<Area>(), find)));

    /// <summary>Shows the next step, and waits for a tap.</summary>
    /// <param name="about">What it is about, if that is to be seen.</param>
    protected Wait WaitForTap(Func<Area?>? about = null) => Wait.For(Run(Show(about, null)));

    IEnumerator<Wait> Show(Func<Area?>? place, Func<Button?>? find)
    {
        var step = Lessons.GetNextTutorialStep(type);
        var isDone = false;
        Button? heard = null;
        _overlay.ExecuteGatchaTutorial(step, place);
        if (find is null) _overlay.Tapped += Pass;
        try
        {
            var last = Clock.RealNow + Patience;
            while (!isDone)
            {
                // Screens draw their buttons anew when something changes.
                var button = find?.Invoke();
                if (button != heard)
                {
                    heard?.Clicked -= Pass;
                    button?.Clicked += Pass;
                    heard = button;
                }
                if (place is null || (heard is null ? find is null && place() is not null : Host.Focus.CanReach(heard)))
                    last = Clock.RealNow + Patience;
                if (Clock.RealNow > last)
                {
                    Log.Warning($"The lesson {type} found nothing to show for its step {step.id}.");
                    Destroy();
                    yield break;
                }
                yield return Wait.NextFrame;
            }
        }
        finally
        {
            heard?.Clicked -= Pass;
            _overlay.Tapped -= Pass;
        }
        _overlay.DismissTutorialView();
        Lessons.TutorialStepEnded(type, step.id);

        void Pass() => isDone = true;
    }
}
