namespace Rimvale.Game;

/// <summary>
/// The transition of a panel that falls from above and swings to rest like a hanging sign, and is pulled up again when it closes.
/// </summary>
/// <param name="hook">The height of the point around which the panel swings, above the centre of the screen.</param>
/// <param name="swing">The angle of the first swing, in degrees.</param>
sealed class HangingMotion(float hook, float swing = 2.5f) : PlayUiAnimation
{
    const float FallSeconds = 0.35f;
    const float SwingSeconds = 0.9f;
    const float UpSeconds = 0.2f;
    const float Height = 1000;

    Vector2 _place;
    float _height;

    public override void PlayAnimation()
    {
        IsHidden = false;
        Object.Scale = Vector2.One;
        Move(Object.TweenNumber(Height, 0, FallSeconds, Lift).Ease(Easing.OutBack));
        Object.Rotation = 0;
        Object.PunchRotation(swing, SwingSeconds, 2).InRealTime();
    }

    public override void Hide()
    {
        IsHidden = true;
        GoUp();
    }

    public override void PlayCloseTransition()
    {
        if (!IsHidden) GoUp();
    }

    protected override void OnCreated()
    {
        Object.Get<Area>().MovePivot(new(0.5f, 0.5f + hook / View.Size.Y));
        _place = Object.Position;
    }

    protected override void OnSwitchedOn()
    {
        Lift(Height);
        PlayAnimation();
    }

    void Lift(float height) => Object.Position = _place + new Vector2(0, _height = height);

    // At scale 0, the panel receives no touches.
    void GoUp() => Move(Object.TweenNumber(_height, Height, UpSeconds, Lift).Ease(Easing.InQuad).Then(() => Object.Scale = Vector2.Zero));
}
