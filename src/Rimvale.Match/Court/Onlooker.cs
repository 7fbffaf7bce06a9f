namespace Rimvale.Match;

/// <summary>
/// The head of the animal on the wall. When a ball of the player has missed, the animal watches that ball. If it is asleep, it wakes up
/// first.
/// </summary>
public sealed class Onlooker : Component
{
    // How long the animal watches a ball, in match seconds, and how fast it turns and tilts its head, per match second.
    const float Attention = 2.4f;
    const float TurnSpeed = 11;
    const float TiltSpeed = 8;

    const float MaxTilt = 32;

    Sprite _head = null!;
    Picture _calm = null!;
    Picture _awake = null!;
    RGBall? _ball;
    Vector2 _goal;
    float _attention;
    float _turn = 1;

    /// <summary>Whether the animal is watching a ball.</summary>
    public bool IsWatching => _attention > 0;

    /// <summary>Returns the picture with open eyes, or null if the animal is always awake.</summary>
    public static Picture? FindAwake(Host host, string head) =>
        host.Art.Has($"{head}-awake") ? host.Art[$"{head}-awake"] : null;

    protected override void OnCreated()
    {
        _head = Object.Get<Sprite>();
        _calm = _head.Picture!;
        _awake = FindAwake(Host, _calm.Name) ?? _calm;
    }

    protected override void OnStarted()
    {
        if (Host.Find<GameManager>() is { } match) Listen(match.gameEventManager.OnBallResolved, LookAfter);
    }

    protected override void OnFrame()
    {
        var seconds = Clock.Delta / RimvaleConstants.timeScaleCorrection;
        _attention -= seconds;
        _head.Picture = IsWatching ? _awake : _calm;
        if (_ball.IfAlive() is { } ball) _goal = ball.Object.WorldPosition;

        // All animals are drawn looking to the left.
        var way = IsWatching ? Object.Parent!.ToLocal(_goal) - Object.Position : -Vector2.UnitX;
        var side = way.X > 0 ? -1 : 1;
        var tilt = Math.Clamp(float.RadiansToDegrees(MathF.Atan2(-way.Y * side, MathF.Abs(way.X))), -MaxTilt, MaxTilt);
        _turn = Math.Clamp(_turn + side * TurnSpeed * seconds, -1, 1);
        Object.Scale = new(_turn, 1);
        Object.Rotation = float.Lerp(Object.Rotation, tilt, 1 - MathF.Exp(-TiltSpeed * seconds));
    }

    void LookAfter(RGBall ball, BallThrowResult result)
    {
        if (!ball.enemyBall && result is { didScore: false, intermediaryResult: false }) (_ball, _attention) = (ball, Attention);
    }
}
