namespace Rimvale.Match;

/// <summary>The card that shows its owner more of the ball's path while aiming: an eagle pulls the dots on.</summary>
[CardKind(CARD_TYPE.AIM_EXTENDER)]
public sealed class AimExtenderFx : CardFx
{
    const float FlightSpeed = 5;

    /// <summary>The minimum distance of the gliding eagle from a waiting ball, in world units.</summary>
    const float RoomForBall = 1.7f;

    // Where the eagle glides while nobody aims, and where it comes from.
    static readonly Vector2 Waiting = DesignSheet.At(640, 300);
    static readonly Vector2 Ridge = DesignSheet.At(300, -160);

    SceneObject _eagle = null!;
    Vector2 _place;
    float _time;

    public override float AimLength => Value;

    protected override void Build()
    {
        _eagle = Draw("effects/eagle", 0, 0).Object;
        _eagle.Scale = new(0.92f);
        // Behind the dots that the eagle pulls.
        _eagle.Depth = 0.1f;
        _eagle.Position = _place = Ridge;
    }

    protected override void Begin(CardContextData? context)
    {
        Play(EffectSounds.EagleCry);
        if (Side.IsOwn) Game.lineDotter.UsualPart = 1 / Math.Max(1, Value);
    }

    protected override float End()
    {
        if (Side.IsOwn) Game.lineDotter.UsualPart = 1;
        _eagle.TweenPosition(Ridge, FromMatchSeconds(0.9f)).Ease(Easing.InQuad);
        return 1;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        var isAiming = Side.IsOwn && Game.trajectoryHelper.isTrajectoryActive && Game.lineDotter.numVisibleDots > 1;
        var glide = new Vector2(1.6f * MathF.Cos(_time * 0.7f), 0.35f * MathF.Sin(_time * 1.4f));
        var goal = isAiming ? Game.lineDotter.LastDot : KeepOff(Waiting + glide);
        _place = Vector2.Lerp(_place, goal, 1 - MathF.Exp(-(isAiming ? 3 : 1) * FlightSpeed / 2 * gameSeconds));
        _eagle.Position = _place;
        _eagle.Rotation = isAiming ? 4 * MathF.Sin(_time * 11) : 5 * MathF.Sin(_time * 1.4f);
    }

    Vector2 KeepOff(Vector2 goal)
    {
        if (WaitingBall is not { } ball) return goal;
        var place = OnCourt(ball.Object.WorldPosition);
        var way = goal - place;
        return way.Length() >= RoomForBall ? goal : place + RoomForBall * Vector2.Normalize(way + new Vector2(0, 0.01f));
    }
}
