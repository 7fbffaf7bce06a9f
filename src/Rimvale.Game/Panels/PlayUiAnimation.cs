namespace Rimvale.Game;

/// <summary>How a panel arrives, hides and leaves. It takes the same time when the game stands still.</summary>
public class PlayUiAnimation : Component
{
    /// <summary>The real seconds until a panel that closes is gone.</summary>
    public const float CloseSeconds = 0.4f;

    const float OpenSeconds = 0.3f;
    const float HideSeconds = 0.15f;
    const float offsetScalVal = 1.06f;

    Tween? _motion;

    /// <summary>The scale at which the panel rests.</summary>
    public float requiredScale { get; init; } = 1;

    /// <summary>Whether the panel swells up when it appears, or is just there.</summary>
    public bool Arrives { get; init; } = true;

    /// <summary>Whether the panel waits unseen. At no size it takes no touches either.</summary>
    public bool IsHidden { get; protected set; }

    public virtual void PlayAnimation()
    {
        IsHidden = false;
        Move(Object.TweenScale(requiredScale, OpenSeconds).Ease(Easing.OutBack));
    }

    public virtual void Hide()
    {
        IsHidden = true;
        Move(Object.TweenScale(0, HideSeconds).Ease(Easing.InQuad));
    }

    /// <summary>Swells a little and vanishes, a moment before the panel's end.</summary>
    public virtual void PlayCloseTransition()
    {
        if (IsHidden) return;
        Move(Object.Sequence()
            .Add(Object.TweenScale(requiredScale * offsetScalVal, 0.1f).Ease(Easing.OutQuad))
            .Add(Object.TweenScale(0, 0.2f).Ease(Easing.InQuad)));
    }

    protected override void OnSwitchedOn()
    {
        Object.Scale = new(Arrives ? 0 : requiredScale);
        PlayAnimation();
    }

    /// <summary>Begins a motion in place of the one before.</summary>
    protected void Move(Tween motion)
    {
        _motion?.Stop();
        _motion = motion.InRealTime();
    }
}
