namespace Rimvale.Game;

/// <summary>A step on the way to a match. When the one after it closes, it is back at once.</summary>
public abstract class PlayStep : VaziRiza
{
    /// <summary>The real seconds in which a button sinks before the next step comes.</summary>
    protected const float GoOnSeconds = 0.15f;

    protected static readonly TextStyle PlayStyle = TextStyles.Heading with { Size = 64 };

    Routine? _way;

    /// <summary>What the player does here, for the upper edge.</summary>
    public abstract Wording Heading { get; }

    /// <summary>What the button says that leads back, if it is more than an arrow.</summary>
    public virtual string? BackLabel => null;

    /// <summary>The button that leads on, where the keyboard begins.</summary>
    internal Button Play { get; private protected set; } = null!;

    /// <summary>A popup that was opened here may go only when the player is a step further.</summary>
    protected override bool ComesBack => Flow.Top == this;

    protected PlayFlow Flow => Object.FindAbove<PlayFlow>()!;

    public override void OnClose()
    {
        if (IsClosing) return;
        // Who goes back while a button still sinks no longer wants to go on.
        _way?.Stop();
        base.OnClose();
        Flow.GoBack(this);
    }

    /// <summary>The step is here, for the first time or again. Here its things come in.</summary>
    protected internal virtual void Arrive() { }

    /// <summary>
    /// Does something that takes its time, and nothing else meanwhile. The button that was pressed stays down until then.
    /// </summary>
    protected void Do(IEnumerator<Wait> steps)
    {
        if (_way is { IsDone: false }) return;
        _way = Run(steps);
        Host.CurrentAction?.Await(_way);
    }

    /// <summary>The light that falls from the button on all that is added later.</summary>
    protected void AddGlow() => this.Picture("home/play-glow", 946, 352).At(0, -344).Alpha = 0.8f;

    /// <summary>The orange button that leads on. It stands at the same place in every step.</summary>
    protected Button AddPlay(Action play, float width = 400)
    {
        this.Picture("kit/shadow", width, 120).At(0, -354).Alpha = 0.35f;
        var button = this.MainButton("play", play).Sized(width, 120).At(0, -344);
        button.Face!.FindBelow<Label>()!.Style = PlayStyle;
        button.IsMain = true;
        return Play = button;
    }
}
