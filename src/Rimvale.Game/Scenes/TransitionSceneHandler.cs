namespace Rimvale.Game;

/// <summary>The dark layer behind which one scene takes the other's place. Only alerts lie above it.</summary>
sealed class TransitionSceneHandler : Component, IPlace
{
    /// <summary>The real seconds of one fade.</summary>
    const float halfTime = 0.25f;

    /// <summary>After so many real seconds, a ball that bounces in the dark tells that the game goes on.</summary>
    const float Patience = 1;

    const float BounceSeconds = 0.7f;
    const float BounceHeight = 130;

    Area _area = null!;
    Sprite _ball = null!;
    Box blackLayer = null!;
    Tween? _fade;

    /// <summary>Covers everything, and takes the touches from the first moment on.</summary>
    public IPending FadeToBlack()
    {
        _area.TakesTouches = true;
        ShowBall(1, Patience);
        return Fade(1);
    }

    /// <summary>Shows what is there now. It takes its time also when nothing was covered.</summary>
    public IPending FadeBack()
    {
        _area.TakesTouches = false;
        ShowBall(0, 0);
        return Fade(0);
    }

    protected override void OnCreated()
    {
        Object.Add(new Canvas { Order = CanvasOrder.HeldTouches });
        Object.Add(new TouchReceiver());
        _area = Object.Add(new Area());
        _area.SetSize(View.Cover);
        blackLayer = Object.Add(new Box { Color = Palette.Ink.WithAlpha(0) });
        _ball = this.Picture("balls/classic", 96, 96);
        _ball.Alpha = 0;
        _ball.Object.IsOn = false;
    }

    protected override void OnFrame()
    {
        var ball = _ball.Object;
        if (!ball.IsOn) return;
        // Frames may come late while a scene is made ready, but a ball that falls is where it should be by then.
        var part = (float)(Clock.RealNow / BounceSeconds % 1);
        ball.Position = new(0, 4 * BounceHeight * part * (1 - part) - BounceHeight / 2);
        ball.Rotation -= 2;
    }

    void ShowBall(float strength, float delay)
    {
        var ball = _ball.Object;
        ball.StopTweens();
        ball.IsOn = true;
        _ball.TweenAlpha(strength, 0.2f).Delay(delay).InRealTime().Then(() => ball.IsOn = strength > 0);
    }

    Tween Fade(float strength)
    {
        _fade?.Stop();
        return _fade = blackLayer.TweenAlpha(strength, halfTime).InRealTime();
    }
}
