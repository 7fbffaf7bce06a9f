namespace Rimvale.Game;

/// <summary>The dark layer behind which one scene takes the other's place. Only alerts lie above it.</summary>
sealed class TransitionSceneHandler : Component
{
    /// <summary>The real seconds of one fade.</summary>
    const float halfTime = 0.4f;

    Area _area = null!;
    Box blackLayer = null!;
    Tween? _fade;

    /// <summary>Covers everything, and takes the touches from the first moment on.</summary>
    public IPending FadeToBlack()
    {
        _area.TakesTouches = true;
        return Fade(1);
    }

    /// <summary>Shows what is there now. It takes its time also when nothing was covered.</summary>
    public IPending FadeBack()
    {
        _area.TakesTouches = false;
        return Fade(0);
    }

    protected override void OnCreated()
    {
        Object.Add(new Canvas { Order = CanvasOrder.HeldTouches });
        Object.Add(new TouchReceiver());
        _area = Object.Add(new Area());
        _area.SetSize(View.Cover);
        blackLayer = Object.Add(new Box { Color = Palette.Ink.WithAlpha(0) });
    }

    Tween Fade(float strength)
    {
        _fade?.Stop();
        return _fade = blackLayer.TweenAlpha(strength, halfTime).InRealTime();
    }
}
