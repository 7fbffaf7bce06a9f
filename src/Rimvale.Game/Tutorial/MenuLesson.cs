namespace Rimvale.Game;

/// <summary>
/// The base class of the lessons on the menu's screens. Put a derived class next to the screen on which its lesson starts. Its
/// <see cref="Steps"/> point at one control after the other, in the order of the lesson's data.
/// </summary>
public abstract class MenuLesson(MainGameHandler game, TutorialType type) : Component, IPending
{
    /// <summary>
    /// The real seconds after which the lesson is cancelled if the control of a step is missing or can't be pressed. The lesson starts
    /// again another time.
    /// </summary>
    const float Patience = 10;

    TutorialUI _overlay = null!;

    /// <summary>Whether the lesson has ended or was cancelled.</summary>
    public bool IsDone => !IsActiveInHierarchy;

    TutorialManager Lessons => game.tutorialManager!;

    /// <summary>An area that the player should see as well. The coach doesn't cover it if there is space elsewhere.</summary>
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

    /// <summary>Shows the next step, which points at a button, and waits until the player presses the button.</summary>
    protected Wait WaitForPress(Func<Button?> find) => Wait.For(Run(Show(() => find()?.Object.Get<Area>(), find)));

    /// <summary>Shows the next step, and waits for a tap.</summary>
    /// <param name="about">Finds the area that the step explains. Null if it explains nothing on the screen.</param>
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
                // Screens create new buttons when something changes, so look for the present one in every frame.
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
                    Log.Warning($"The lesson {type} was cancelled: the control for its step {step.id} is missing or can't be pressed.");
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
