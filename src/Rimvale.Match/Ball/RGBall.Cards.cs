namespace Rimvale.Match;

// The effects of both sides' cards on a ball.
public sealed partial class RGBall
{
    const float AutoThrowWait = 0.667f;
    const float FastestRubberBounce = 70;

    /// <summary>
    /// The fraction of its vertical speed that a ball keeps when it bounces off the floor, while a card requires that bounce.
    /// </summary>
    public const float FloorSpring = 0.95f;

    bool _enableWindAndGravityAfterSwipe;
    bool _didCheckWindAndGravityCards;
    float _windVelocity;
    bool _didBounce;
    bool _shouldSlam;
    bool _slamApplied;
    float _autoThrowTotalWaitTime;
    float _autoThrowWaitTime;
    float _autoThrowStrengthMult = 1;

    /// <summary>Whether the ball must bounce off the floor before it can go in.</summary>
    public bool MustBounceOffFloor { get; private set; }

    /// <summary>Whether the ball throws itself, so that the player can only push it in the air.</summary>
    public bool doesNotAllowUserThrow { get; private set; }

    /// <summary>Whether a card has set the ball on fire. It then has no glow or sparks for a streak.</summary>
    public bool IsBurning { get; set; }

    /// <summary>The cards that count for this ball because they were active when it was thrown, even if they have ended since.</summary>
    public List<CardFx> EffectsAtThrow { get; } = [];

    bool NeedsDetour => Side.State.effects.Exists(static effect => effect.NeedsDetour);

    /// <summary>Sets <see cref="MustBounceOffFloor"/>.</summary>
    public void SwitchToBounceFromFloorMode(bool isOn) => MustBounceOffFloor = isOn;

    public bool CanSlam() => isThrown && !ballPhysicallyResolved && !_slamApplied && _shouldSlam;

    public bool IsSlammable() => _shouldSlam;

    /// <summary>Pushes the ball in the air. Only the first push has an effect.</summary>
    public bool SlamBall(Vector2 impulse)
    {
        if (!isThrown || ballPhysicallyResolved || _slamApplied) return false;
        if (_enableWindAndGravityAfterSwipe) CheckWindAndGravityCards();
        rigidBody.Push(impulse);
        return _slamApplied = true;
    }

    /// <summary>Returns a velocity that takes the ball high over the hoop. On the way there, the player can push it in.</summary>
    public Vector2 GetAutoThrowVelocity()
    {
        const float Slowest = 15;
        const float Fastest = 24;
        var target = Side.Mirror(new(-9.5f + Swing(2), 10 + Swing(1)));
        var way = target - Object.WorldPosition;
        way.Y += 0.25f * MathF.Abs(way.X);
        return Vector2.Normalize(way) * (Math.Clamp(way.Length(), Slowest, Fastest) * _autoThrowStrengthMult);

        float Swing(float most) => (2 * Host.Random.NextSingle() - 1) * most;
    }

    public void AutoThrowBall()
    {
        if (!isNetworkControlled) _ballHelper.ThrowBall(this, GetAutoThrowVelocity());
    }

    /// <summary>Applies the wind and the extra gravity of cards to the ball, once.</summary>
    public void CheckWindAndGravityCards()
    {
        if (_didCheckWindAndGravityCards) return;
        _didCheckWindAndGravityCards = true;
        foreach (var effect in Side.State.effects)
        {
            _windVelocity += Side.Direction * effect.Wind;
            rigidBody.GravityShare += effect.ExtraGravity;
        }
    }

    void OnCardActivated(Card card) => TakeOverCards();

    /// <summary>
    /// If an active card makes balls throw themselves, prepares this ball for that. It then throws itself even if the card ends first.
    /// </summary>
    void TakeOverCards()
    {
        if (isThrown || didStartDragging || _shouldSlam) return;
        foreach (var effect in Side.State.effects)
        {
            if (effect.AutoThrow is not { } strength) continue;
            _shouldSlam = doesNotAllowUserThrow = true;
            (_autoThrowTotalWaitTime, _autoThrowStrengthMult) = (AutoThrowWait, strength);
            return;
        }
    }

    void WaitForAutoThrow(float matchSeconds)
    {
        if (!_shouldSlam) return;
        _autoThrowWaitTime += matchSeconds;
        // While the side isn't allowed to throw, the ball keeps waiting.
        if (_autoThrowWaitTime >= _autoThrowTotalWaitTime && _gsm.IsInputOn(Side)) AutoThrowBall();
    }

    /// <summary>Returns whether the ball meets all conditions that cards and the rules of an event set for a basket.</summary>
    bool MayScore()
    {
        if (didTouchPost && gameManager.gameStartParameters.singlePlayerRules is { onlyCleanShotsCount: true }) return false;
        foreach (var effect in EffectsAtThrow)
            if (!effect.MayScore(this))
                return false;
        foreach (var effect in Side.State.effects)
            if (!effect.GoesWithBall && !effect.MayScore(this))
                return false;
        return true;
    }

    float? FindRimBounce()
    {
        foreach (var effect in Side.State.effects)
            if (effect.RimBounce is { } strength)
                return strength;
        return null;
    }

    void SpringOffFloor() => rigidBody.Velocity = new(_previousVelocity.X, MathF.Abs(_previousVelocity.Y) * FloorSpring);

    void BounceOffRubber(float strength)
    {
        _didBounce = true;
        var velocity = rigidBody.Velocity;
        velocity *= strength * (velocity.Y >= 0 || MathF.Abs(0.5f * velocity.X) > -velocity.Y ? 4 : 2.5f);
        if (velocity.Length() > FastestRubberBounce) velocity = Vector2.Normalize(velocity) * FastestRubberBounce;
        rigidBody.Velocity = velocity;
        if (!enemyBall) Play(gameManager.resourceManager.bouncyRimBounce);
    }

    void OnBallChangeToTutorialLayer(bool isOn) => GamePlayUtils.SetSortingLayer(Tint.Object, isOn);
}
