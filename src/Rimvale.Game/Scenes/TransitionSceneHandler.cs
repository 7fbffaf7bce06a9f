namespace Rimvale.Game;

/// <summary>
/// The cover that hides the change from one scene to another. It has the colours of an evening sky. On the way to the search for an
/// opponent, it shows the two halves of that screen, so that the player seems to be there already. Only alerts are above it.
/// </summary>
sealed class TransitionSceneHandler(MainGameHandler game) : Component, IUIParent
{
    /// <summary>The duration of one fade, in real seconds.</summary>
    const float halfTime = 0.25f;

    /// <summary>The delay before a bouncing ball shows that the game is still loading, in real seconds.</summary>
    const float Patience = 0.5f;

    const float BounceSeconds = 0.625f;
    const float BounceHeight = 130;
    const float BallSize = 176;

    Area _area = null!;
    Tint _tint = null!;
    Area? _halves;
    Area? _ball;
    Area _bouncing = null!;
    Sprite _shadow = null!;
    Tween? _fade;

    /// <summary>Fades the cover in. It blocks touches from the start.</summary>
    /// <param name="isForOpponent">Whether the next screen is the search for an opponent.</param>
    public IPending FadeToBlack(bool isForOpponent)
    {
        _area.TakesTouches = true;
        // The cover hides the focused control, but not the ring around it.
        Host.Focus.Set(null);
        Clear();
        if (isForOpponent) CloseHalves();
        AddBall(isForOpponent ? 0 : Patience);
        return Fade(1);
    }

    /// <summary>Fades the cover out. This takes the same time even if the cover wasn't visible.</summary>
    public IPending FadeBack()
    {
        _area.TakesTouches = false;
        return Fade(0).Then(Clear);
    }

    protected override void OnCreated()
    {
        Object.Add(new Canvas { Order = CanvasOrder.HeldTouches });
        Object.Add(new TouchReceiver());
        _area = Object.Add(new Area());
        _area.SetSize(View.Cover);
        _tint = Object.Add(new Tint { Alpha = 0 });
        // The view shows the gradient between two colours. Taller windows also show the plain colours above and below.
        this.Part("Sky", View.Cover.X, View.Cover.Y / 2)
            .At(0, View.Cover.Y / 4 + View.Size.Y / 2).Object.Add(new Box { Color = Palette.Night });
        this.Part("Evening", View.Cover.X, View.Size.Y).Object.Add(new Box { Color = Palette.Night, LowerColor = Palette.Dusk });
        this.Part("Ground", View.Cover.X, View.Cover.Y / 2)
            .At(0, -View.Cover.Y / 4 - View.Size.Y / 2).Object.Add(new Box { Color = Palette.Dusk });
    }

    protected override void OnFrame()
    {
        if (_ball is null) return;
        // Take the height from the clock, because frames may be late while a scene is loading.
        var part = (float)(Clock.RealNow / BounceSeconds % 1);
        var height = 4 * part * (1 - part);
        _bouncing.Object.Position = new(8, 78 + BounceHeight * height);
        _shadow.Object.Scale = new(1 - 0.4f * height, 1);
    }

    void CloseHalves()
    {
        _halves = this.Part("Halves");
        VersusHalf.AddSearch(Close(-1));
        var own = Close(1);
        VersusHalf.AddOwn(own);
        VersusHalf.AddLine(own);

        Area Close(int side)
        {
            var half = _halves.Part("Half");
            half.Object.Position = new(side * VersusHalf.GetExitDistance(Host), 0);
            half.Object.TweenPosition(Vector2.Zero, halfTime).Ease(Easing.OutCubic).InRealTime();
            return half;
        }
    }

    /// <summary>Adds the player's bouncing ball, in the same place as on the screen that searches for an opponent.</summary>
    void AddBall(float delay)
    {
        _ball = this.Part("Ball");
        _ball.Object.Add(new Tint { Alpha = 0 }).TweenAlpha(1, 0.2f).Delay(delay).InRealTime();
        _shadow = _ball.Picture("match/ball-shadow", 160, 28).At(4, -12);
        _bouncing = _ball.Part("Bouncing", BallSize, BallSize);
        BallPicture.Build(_bouncing, game.gameSessionManager.selectedBallID, BallSize).Object.TweenRotation(-360, 2).Loop().InRealTime();
    }

    void Clear()
    {
        _halves?.Object.Destroy();
        _ball?.Object.Destroy();
        (_halves, _ball) = (null, null);
    }

    Tween Fade(float strength)
    {
        _fade?.Stop();
        return _fade = _tint.TweenAlpha(strength, halfTime).InRealTime();
    }
}
