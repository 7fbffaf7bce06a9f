namespace Rimvale.Game;

/// <summary>
/// The transition of whole screens, which fade without moving. So a button that several screens have in the same place, such as Play, stays
/// under the player's finger. If other parts are to move, the screen animates them itself.
/// </summary>
/// <param name="arrive">Called whenever the screen appears, for the first time or again.</param>
/// <param name="seconds">The duration of the fade-in. With 0, the screen is visible at once.</param>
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

    // An invisible screen would still receive touches, but not at scale 0.
    void FadeOut() => Move(_tint.TweenAlpha(0, GoSeconds).Then(() => Object.Scale = Vector2.Zero));
}
