namespace Rimvale.Match;

/// <summary>The skill of a simulated player.</summary>
/// <param name="Slip">The usual distance between the finger's target and the point that it reaches, in points of the view.</param>
/// <param name="Thinks">Real seconds from a ball's appearance to the touch.</param>
/// <param name="Pulls">Real seconds from the touch to the release.</param>
public sealed record Skill(float Slip, float Thinks, float Pulls)
{
    /// <summary>Misses two of three throws.</summary>
    public static readonly Skill Beginner = new(32, 0.9f, 0.9f);

    public static readonly Skill Ordinary = new(13, 0.6f, 0.7f);

    /// <summary>Misses one of ten throws.</summary>
    public static readonly Skill Expert = new(4.5f, 0.35f, 0.5f);
}

/// <summary>A simulated local player, who throws by dragging a finger on the screen with a given skill.</summary>
public sealed class SimulatedPlayer(GameManager driver, Skill skill, Random random)
{
    readonly SimulatedInput _input = new(driver.Host);

    /// <summary>The number of throws under each card effect. After a few throws, the player has learnt to allow for the effect.</summary>
    readonly Dictionary<CardFx, int> _throwsWith = [];

    Vector2 _lastPlace;
    int _throwsFromHere;
    RGBall? _ball;
    double _sawBall;
    Routine? _pull;

    /// <summary>
    /// Throws the waiting ball, or pushes the one in the air if a card allows it, as soon as the player is ready. Call this once per frame.
    /// </summary>
    public void Play()
    {
        if (_pull is { IsDone: false }) return;
        if (driver.worldSimulation.GetLastThrownBall() is { } flying && flying.CanSlam())
        {
            // Wait until the ball hardly rises any more, or is so close to the hoop that the backboard would soon be in the way.
            if (flying.rigidBody.Velocity.Y < 3
                || flying.Object.WorldPosition.X < driver.worldSimulation.basketPost.GetHoopMiddlePosition().X + 2.5f)
                _pull = driver.Host.Routines.Start(driver.Object, Swipe(flying));
            return;
        }
        var now = driver.Host.Clock.RealNow;
        var ball = driver.gsm is { ballState: BallState.Ready, playerInputEnabled: true }
            && driver.worldSimulation.ball is { doesNotAllowUserThrow: false } waiting ? waiting : null;
        if (ball != _ball) (_ball, _sawBall) = (ball, now);
        if (ball is null || now - _sawBall < skill.Thinks) return;
        _pull = driver.Host.Routines.Start(driver.Object,
            Pull(driver.cameraController.camera.ToScreen(ball.Object.WorldPosition), FindPull(ball)));
    }

    /// <summary>Swipes to push a ball that is already in the air down into the hoop.</summary>
    IEnumerator<Wait> Swipe(RGBall ball)
    {
        const float Seconds = 0.12f;
        // In game seconds: the duration of the swipe, and of the ball's flight after it.
        const float Delay = Seconds * RimvaleConstants.timeScaleCorrection;
        const float Flight = 0.45f;
        // Swipes are less precise than drags, and the player only partly allows for the ball's own speed.
        const float Haste = 5;
        const float Felt = 0.8f;
        var gravity = new Vector2(0, -RimvaleGameConstants.gravity);
        var velocity = ball.rigidBody.Velocity;
        var place = ball.Object.WorldPosition + velocity * Delay + gravity * (Delay * Delay / 2);
        var way = driver.worldSimulation.basketPost.GetHoopMiddlePosition() - place;
        var push = way / Flight - gravity * (Flight / 2) - Felt * (velocity + gravity * Delay);
        var from = View.Size / 2;
        var to = from + push * (Seconds * 150) + Haste * skill.Slip * new Vector2(Error(), Error());
        var begin = driver.Host.Clock.RealNow;
        _input.Press(from);
        while (driver.Host.Clock.RealNow - begin is var passed && passed < Seconds)
        {
            _input.Move(Vector2.Lerp(from, to, (float)passed / Seconds));
            yield return Wait.NextFrame;
        }
        _input.Move(to);
        _input.Release();
        yield return Wait.NextFrame;
    }

    IEnumerator<Wait> Pull(Vector2 from, Vector2 way)
    {
        var begin = driver.Host.Clock.RealNow;
        _input.Press(from);
        while (driver.Host.Clock.RealNow - begin is var passed && passed < skill.Pulls)
        {
            // Reach the end of the drag after 80% of the time, and then hold the finger still until the release.
            _input.Move(from + way * Math.Min((float)passed / skill.Pulls / 0.8f, 1));
            yield return Wait.NextFrame;
        }
        _input.Release();
        yield return Wait.NextFrame;
    }

    /// <summary>Returns the drag with which this player would throw a waiting ball, in points of the view.</summary>
    public Vector2 FindPull(RGBall ball)
    {
        var hoop = driver.worldSimulation.basketPost.GetHoopMiddlePosition();
        var place = ball.Object.WorldPosition;
        var advice = new ShotAdvice();
        foreach (var effect in driver.gsm.LocalPlayerState.effects) effect.Advise(ref advice);
        if (advice.MustBankShot) hoop = driver.worldSimulation.basketPost.GetMirroredHoopPosition();
        if (advice.Via is { } via) hoop = via;
        var (wind, weight) = GetLearntForces();
        var mustBounce = driver.gsm.LocalPlayerState.effects.Exists(static effect => effect.FloorThrow(1) is not null);
        var velocity = mustBounce
            ? GameManager.CalculateBounceVelocity(1 + random.NextSingle() + advice.ExtraHeight, place, hoop,
                weight * RimvaleGameConstants.gravity, wind)
            : Correct(GameManager.CalculateIdealVelocity(FindHeight(advice), hoop - place), hoop - place);
        foreach (var effect in driver.gsm.LocalPlayerState.effects) _throwsWith[effect] = _throwsWith.GetValueOrDefault(effect) + 1;
        _throwsFromHere = Vector2.Distance(place, _lastPlace) < RGBall.Radius ? _throwsFromHere + 1 : 0;
        _lastPlace = place;
        driver.trajectoryHelper.GetDragAmountForVelocity(velocity, out var pull);
        return pull + FindSlip(advice) * new Vector2(Error(), Error());
    }

    /// <summary>Returns how far the ball should fall onto the hoop: further to clear obstacles, less far under a low ceiling.</summary>
    float FindHeight(in ShotAdvice advice) =>
        advice.IsLow ? 0.9f + 0.3f * random.NextSingle() : 1.5f + random.NextSingle() + advice.ExtraHeight;

    /// <summary>
    /// Corrects the throw for wind and changed gravity. The aiming line doesn't show them, so they are learnt from earlier throws.
    /// </summary>
    Vector2 Correct(Vector2 velocity, Vector2 way)
    {
        var (wind, weight) = GetLearntForces();
        if (wind == 0 && weight == 1) return velocity;
        var gravity = weight * RimvaleGameConstants.gravity;
        var rise = velocity.Y * velocity.Y / (2 * RimvaleGameConstants.gravity);
        var up = MathF.Sqrt(2 * gravity * rise);
        var time = up / gravity + MathF.Sqrt(2 * (rise - way.Y) / gravity);
        return new((way.X - wind / 2 * time * time) / time, up);
    }

    /// <summary>
    /// Returns the wind and the gravity as far as the player has learnt them: not at all at first, and nearly exactly after some throws.
    /// </summary>
    (float Wind, float Weight) GetLearntForces()
    {
        const float Learnt = 0.9f;
        const int ThrowsToLearn = 3;
        var (wind, weight) = (0f, 1f);
        foreach (var effect in driver.gsm.LocalPlayerState.effects)
        {
            var known = Learnt * Math.Min(1, _throwsWith.GetValueOrDefault(effect) / (float)ThrowsToLearn);
            (wind, weight) = (wind + known * effect.Wind, weight + known * effect.ExtraGravity);
        }
        return (wind, weight);
    }

    /// <summary>
    /// Returns the finger's inaccuracy, which is higher if cards shorten the aiming line or make it hard to see the hoop.
    /// </summary>
    float FindSlip(in ShotAdvice advice)
    {
        var length = 1f;
        foreach (var effect in driver.gsm.LocalPlayerState.effects) length *= effect.AimLength;
        // Repeated throws from the same spot get easier.
        return skill.Slip * (1 + advice.Blur) / MathF.Sqrt(MathF.Max(0.1f, length)) / (1 + 0.25f * Math.Min(3, _throwsFromHere));
    }

    /// <summary>Returns a random number with a roughly normal distribution.</summary>
    float Error() => 2 * (random.NextSingle() + random.NextSingle() + random.NextSingle() - 1.5f);
}
