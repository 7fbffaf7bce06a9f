namespace Rimvale.Game;

/// <summary>A panel's animations when it opens, hides and closes. They use real time, so they also run while the match is paused.</summary>
public class PlayUiAnimation : Component
{
    /// <summary>The time from closing a panel until it is destroyed, in real seconds.</summary>
    public const float CloseSeconds = 0.4f;

    const float OpenSeconds = 0.3f;
    const float HideSeconds = 0.15f;
    const float offsetScalVal = 1.06f;

    Tween? _motion;

    /// <summary>The panel's scale while it is open.</summary>
    public float requiredScale { get; init; } = 1;

    /// <summary>Whether the panel grows from nothing when it is switched on. If not, it has its full size at once.</summary>
    public bool Arrives { get; init; } = true;

    /// <summary>Whether the panel is hidden. Its scale is 0 then, so that it doesn't receive touches either.</summary>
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

    /// <summary>Lets the panel grow a little and then shrink to nothing, shortly before it is destroyed.</summary>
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

    /// <summary>Starts an animation and stops the previous one.</summary>
    protected void Move(Tween motion)
    {
        _motion?.Stop();
        _motion = motion.InRealTime();
    }
}
