namespace Rimvale.Game;

/// <summary>
/// Fades where it is, as whole screens do: what stays in its place, such as Play, is always under the same finger. What else moves, the
/// screen moves itself.
/// </summary>
/// <param name="arrive">Called whenever the screen is here, for the first time or again.</param>
/// <param name="seconds">How long it takes to come. With 0 it is there at once.</param>
sealed class FadeMotion(Action? arrive = null, float seconds = 0.12f) : PlayUiAnimation
{
    const float GoSeconds = 0.15f;

    Tint _tint = null!;

    public override void PlayAnimation()
    {
        IsHidden = false;
        Object.Scale = Vector2.One;
        Move(_tint.TweenAlpha(1, seconds));
        arrive?.Invoke();
    }

    public override void Hide()
    {
        IsHidden = true;
        FadeOut();
    }

    public override void PlayCloseTransition()
    {
        if (!IsHidden) FadeOut();
    }

    protected override void OnCreated() => _tint = Object.Add(new Tint { Alpha = seconds > 0 ? 0 : 1 });

    protected override void OnSwitchedOn() => PlayAnimation();

    // At no size it takes no touches.
    void FadeOut() => Move(_tint.TweenAlpha(0, GoSeconds).Then(() => Object.Scale = Vector2.Zero));
}
