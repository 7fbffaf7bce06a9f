/*
 * Moves the opponent's hoop up and down between two heights and shows this on a lift's dial. Begin
 * hands the hoop's movement to this card and End gives it back; in between, UpdateWithDelta
 * advances animationTime, turns around at both ends and sets the hoop's height. ShowDirection must
 * run after each change of _speed, because the arrow and the draught take their direction from its
 * sign.
 */
namespace Rimvale.Match;

/// <summary>The card that moves the opponent's hoop up and down on its board, like a lift.</summary>
[CardKind(CARD_TYPE.MOVING_HOOPS)]
public sealed class MovingHoopFx : CardFx
{
    // The range in which the hoop moves, in world units above its usual position.
    const float Lowest = 0.05f;
    const float Highest = 1.15f;

    /// <summary>
    /// The time in game seconds in which the movement grows to its full height.
    /// </summary>
    const float EntryTime = 0.5f;

    SceneObject _lift = null!;
    SceneObject _arrow = null!;
    SceneObject _hand = null!;
    SceneObject _draught = null!;
    /// <summary>
    /// Parts of the range per game second, negative on the way down. A value of 0.5 takes 2 seconds
    /// from the bottom to the top.
    /// </summary>
    float _speed;
    float _entry;

    /// <summary>The position of the hoop: 0 at the bottom, 1 at the top.</summary>
    public float animationTime { get; private set; }

    protected override void Build()
    {
        _lift = AddTo(Post.OnBoard, "Lift");
        DrawOn(_lift, "effects/lift-dial", 314, 187).Object.Scale = new(0.86f);
        _hand = DrawOn(_lift, "effects/lift-hand", 314, 181).Object;
        _hand.Scale = new(0.86f);
        _arrow = DrawOn(_lift, "effects/lift-arrow", 318, 232).Object;
        DrawOn(_lift, "effects/lift-shaft", 318, 320);
        _lift.IsOn = false;
        // The draught belongs to the hoop and moves with it, while the lift stays on the board.
        _draught = DrawOn(Post.hoopGroup.Object, "effects/lift-draught", 488, 416).Object;
        _draught.IsOn = false;
    }

    protected override void Begin(CardContextData? context)
    {
        _speed = Value;
        Post.StartHoopMovement();
        _lift.IsOn = _draught.IsOn = true;
        foreach (var part in _lift.Children)
        {
            // The parts have different sizes, so each must grow back to its own.
            var size = part.Scale;
            part.Scale = size with { X = 0 };
            part.TweenScale(size, FromMatchSeconds(0.3f)).Ease(Easing.OutBack);
        }
        ShowDirection();
    }

    protected override float End()
    {
        Post.StopHoopMovement();
        _draught.IsOn = false;
        foreach (var part in _lift.Children)
            part.TweenScale(part.Scale with { X = 0 }, FromMatchSeconds(0.2f)).Delay(FromMatchSeconds(0.3f)).Ease(Easing.InQuad);
        Play(HoopSounds.LiftBell);
        return 0.6f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _entry = MathF.Min(1, _entry + gameSeconds / EntryTime);
        animationTime += _speed * gameSeconds;
        if (animationTime is < 0 or > 1)
        {
            // Reflects what went beyond the end instead of cutting it off: 1.04 becomes 0.96, and
            // −0.03 becomes 0.03. This keeps the pace even at low frame rates.
            animationTime = animationTime < 0 ? -animationTime : 2 - animationTime;
            _speed = -_speed;
            ShowDirection();
            Play(HoopSounds.LiftBell, 0.8f);
        }
        // Halfway up, the offset is 0.6 times the board's scale. The eased entry starts at 0, so
        // the hoop doesn't jump from its usual position when the card begins.
        var height = float.Lerp(Lowest, Highest, animationTime) * Post.OnBoard.Scale.Y * Easing.InOutQuad(_entry);
        Post.SetMovingHoopGroupPositionY(Post.GetDefaultHoopGroupPosition().Y + height);
        // The hand points straight up at 0.5 and leans equally far to both sides at the ends.
        _hand.Rotation = float.Lerp(62, -62, animationTime);
    }

    void ShowDirection()
    {
        var isUp = _speed > 0;
        _arrow.TweenScale(new Vector2(0.8f, isUp ? 0.8f : -0.8f), FromMatchSeconds(0.2f)).Ease(Easing.OutBack);
        // White lines trail behind the moving hoop, like a draught.
        _draught.Scale = new(0.9f, isUp ? 0.9f : -0.9f);
        // The lines are below a rising hoop and above a sinking one.
        _draught.Position = _draught.Position with { Y = isUp ? -0.3f : 0.3f };
        Play(HoopSounds.LiftMotor, 0.8f);
    }
}
