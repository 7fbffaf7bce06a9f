namespace Rimvale.Match;

/// <summary>The shadow of a ball on the floor: the higher the ball, the wider and fainter.</summary>
public sealed class BallShadow : Component
{
    /// <summary>The distance from the middle of the view to its top, in world units.</summary>
    const float ViewTop = GameHost.ScreenWidth * 9 / 16 / 2;

    bool _isGettingDestroyed;

    public required RGBall ball { get; init; }

    public required Sprite sr { get; init; }

    /// <summary>Stops updating the shadow's opacity, because the ball fades the shadow out from now on.</summary>
    public void WillGetDestroyed() => _isGettingDestroyed = true;

    public static BallShadow Build(RGBall ball)
    {
        var it = ball.Object.Add("Shadow");
        // On the floor, behind everything that stands there.
        it.Depth = 10;
        return it.Add(new BallShadow { ball = ball, sr = it.Add(new Sprite { Picture = it.Host.Art["match/ball-shadow"] }) });
    }

    protected override void OnLateFrame()
    {
        var place = ball.Object.WorldPosition;
        var rise = RiseOf(place.Y);
        Object.WorldRotation = 0;
        Object.WorldPosition = new(place.X, CourtPack.GroundY);
        Object.Scale = new Vector2(1 + rise) / RimvaleGameConstants.defaultBallScale;
        if (!_isGettingDestroyed) sr.Alpha = 1 - rise;
    }

    /// <summary>Returns how much the shadow grows and fades: 0 for a ball on the floor, up to 0.5 at the top of the view.</summary>
    static float RiseOf(float height) => Math.Clamp((height - CourtPack.GroundY) / (ViewTop - CourtPack.GroundY), 0, 1) * 0.5f;
}
