namespace Rimvale.Match;

// What cards do to a ball. Those of the other side are meant against it, those of its own side help.
public sealed partial class RGBall
{
    const float AutoThrowWait = 0.667f;
    const float FastestRubberBounce = 70;

    /// <summary>What is left of a fall where balls must bounce off the floor first. It is a good one.</summary>
    public const float FloorSpring = 0.95f;

    bool _bounceFromFloorMode;
    bool _enableWindAndGravityAfterSwipe;
    bool _didCheckWindAndGravityCards;
    float _windVelocity;
    bool _didBounce;
    bool _shouldSlam;
    bool _slamApplied;
    float _autoThrowTotalWaitTime;
    float _autoThrowWaitTime;
    float _autoThrowStrengthMult = 1;

    /// <summary>Whether the ball throws itself and can only be pushed in the air.</summary>
    public bool doesNotAllowUserThrow { get; private set; }

    /// <summary>Whether it burns, so that nothing else makes it glow.</summary>
    public bool IsBurning { get; set; }

    /// <summary>What it was thrown with and counts for it, even if that has ended since.</summary>
    public List<CardFx> EffectsAtThrow { get; } = [];

    bool NeedsDetour => Side.State.effects.Exists(static effect => effect.NeedsDetour);

    /// <summary>Whether the ball must bounce off the floor before it can go in.</summary>
    public void SwitchToBounceFromFloorMode(bool isOn) => _bounceFromFloorMode = isOn;

    public bool CanSlam() => isThrown && !ballPhysicallyResolved && !_slamApplied && _shouldSlam;

    public bool IsSlammable() => _shouldSlam;

    /// <summary>Pushes the ball in the air, once.</summary>
    public bool SlamBall(Vector2 impulse)
    {
        if (!isThrown || ballPhysicallyResolved || _slamApplied) return false;
        if (_enableWindAndGravityAfterSwipe) CheckWindAndGravityCards();
        rigidBody.Push(impulse);
        return _slamApplied = true;
    }

    /// <summary>A throw high up before the hoop, from where the ball can be pushed in.</summary>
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

    /// <summary>Has the wind and the weight take hold of the ball that the other side's cards make, once.</summary>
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

    /// <summary>A card may take the throw out of the player's hands. One that ends doesn't give a ball back that is about to start.</summary>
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
        // While nobody may throw, it waits on.
        if (_autoThrowWaitTime >= _autoThrowTotalWaitTime && _gsm.IsInputOn(Side)) AutoThrowBall();
    }

    /// <summary>Whether it went in as cards want it.</summary>
    bool MayScore()
    {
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
