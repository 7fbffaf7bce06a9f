namespace Rimvale.Testing;

/// <summary>How well somebody plays.</summary>
/// <param name="Slip">How far the finger usually ends beside where it should, in points of the view.</param>
/// <param name="Thinks">Seconds from a ball's appearance to the touch.</param>
/// <param name="Pulls">Seconds from the touch to the release.</param>
public sealed record Skill(float Slip, float Thinks, float Pulls)
{
    /// <summary>Misses two of three.</summary>
    public static readonly Skill Beginner = new(32, 0.9f, 0.9f);

    public static readonly Skill Ordinary = new(13, 0.6f, 0.7f);

    /// <summary>Hardly ever misses.</summary>
    public static readonly Skill Expert = new(4.5f, 0.35f, 0.5f);
}

/// <summary>Plays a match with a finger on the screen, as somebody of a skill would.</summary>
public sealed class PlayingHand(GameManager driver, Skill skill, Random random)
{
    readonly Hand _hand = new(driver.Host);
    RGBall? _ball;
    double _sawBall;
    Routine? _pull;

    /// <summary>Looks whether a ball waits. To be called once a frame.</summary>
    public void Play()
    {
        if (_pull is { IsDone: false }) return;
        var now = driver.Host.Clock.RealNow;
        var ball = driver.gsm is { ballState: BallState.Ready, playerInputEnabled: true } ? driver.worldSimulation.ball : null;
        if (ball != _ball) (_ball, _sawBall) = (ball, now);
        if (ball is null || now - _sawBall < skill.Thinks) return;
        _pull = driver.Host.Routines.Start(driver.Object, Pull(driver.cameraController.camera.ToScreen(ball.Object.WorldPosition), FindPull(ball)));
    }

    IEnumerator<Wait> Pull(Vector2 from, Vector2 way)
    {
        var begin = driver.Host.Clock.RealNow;
        _hand.Press(from);
        while (driver.Host.Clock.RealNow - begin is var passed && passed < skill.Pulls)
        {
            // It rests a moment before it lets go.
            _hand.Move(from + way * Math.Min((float)passed / skill.Pulls / 0.8f, 1));
            yield return Wait.NextFrame;
        }
        _hand.Release();
        yield return Wait.NextFrame;
    }

    Vector2 FindPull(RGBall ball)
    {
        var hoop = driver.worldSimulation.basketPost.GetHoopMiddlePosition();
        var velocity = GameManager.CalculateIdealVelocity(1.5f + random.NextSingle(), hoop - ball.Object.WorldPosition);
        driver.trajectoryHelper.GetDragAmountForVelocity(velocity, out var pull);
        return pull + skill.Slip * new Vector2(Error(), Error());

        // Near to a normal distribution.
        float Error() => 2 * (random.NextSingle() + random.NextSingle() + random.NextSingle() - 1.5f);
    }
}
