namespace Rimvale.Game;

/// <summary>A screen on the way to a match, such as the choice of a court. It appears again as soon as the next one closes.</summary>
public abstract class PlayStep : VaziRiza
{
    /// <summary>How long a pressed button sinks before the next step opens, in real seconds.</summary>
    protected const float GoOnSeconds = 0.15f;

    protected static readonly TextStyle PlayStyle = TextStyles.Heading with { Size = 64 };

    Routine? _way;

    /// <summary>The heading at the upper edge of the screen.</summary>
    public abstract Wording Heading { get; }

    /// <summary>The key of the back button's text, or null for a button with an arrow.</summary>
    public virtual string? BackLabel => null;

    /// <summary>The screen as which analytics count visits to this step, or null if they aren't counted.</summary>
    protected internal virtual RVAnalytics.PANEL_TYPE? CountedAs => null;

    /// <summary>The button that leads to the next step. Navigation with the keyboard starts there.</summary>
    internal Button Play
    {
        get;
        private protected set
        {
            field = value;
            value.IsMain = true;
        }
    } = null!;

    /// <summary>
    /// Whether this step appears again when a popup closes that was opened from it. It doesn't if the player has already gone on to the
    /// next step.
    /// </summary>
    protected override bool ComesBack => Flow.Top == this;

    protected PlayFlow Flow => Object.FindAbove<PlayFlow>()!;

    public override void OnClose()
    {
        if (IsClosing) return;
        // If the player goes back while a button is still sinking, don't open the next step.
        _way?.Stop();
        base.OnClose();
        Flow.GoBack(this);
    }

    /// <summary>Called whenever the step appears, for the first time or again. Steps animate their contents here.</summary>
    protected internal virtual void Arrive() { }

    /// <summary>
    /// Runs a routine, unless the previous one from this method is still running. The pressed button stays down until the routine ends.
    /// </summary>
    protected void Do(IEnumerator<Wait> steps)
    {
        if (_way is { IsDone: false }) return;
        _way = Run(steps);
        Host.CurrentAction?.Await(_way);
    }

    /// <summary>Adds the glow of the Play button, behind everything that is added later.</summary>
    protected void AddGlow() => this.Picture("home/play-glow", 946, 352).At(0, -344).Alpha = 0.8f;

    /// <summary>Adds the orange button that leads to the next step, always at the same place.</summary>
    protected Button AddPlay(Action play, float width = 400)
    {
        this.Picture("kit/shadow", width, 120).At(0, -354).Alpha = 0.35f;
        var button = this.MainButton("play", play).Sized(width, 120).At(0, -344);
        button.Face!.FindBelow<Label>()!.Style = PlayStyle;
        return Play = button;
    }
}
