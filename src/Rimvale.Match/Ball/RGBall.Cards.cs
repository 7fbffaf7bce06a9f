namespace Rimvale.Match;

// What cards do to a ball. Those of the other side are meant against it, those of its own side help.
public sealed partial class RGBall
{
    const float AutoThrowWait = 0.667f;
    const float FastestRubberBounce = 70;

    static readonly Color BankShotMarker = Color.FromHex("#5EFD46AA");

    bool _bounceFromFloorMode;
    bool _enableWindAndGravityAfterSwipe;
    bool _didCheckWindAndGravityCards;
    float _windVelocity;
    bool _trackingBankShots;
    bool _shouldBounce;
    bool _didBounce;
    float _bounceMult = 1;
    bool _shouldSlam;
    bool _slamApplied;
    float _autoThrowTotalWaitTime;
    float _autoThrowWaitTime;
    float _autoThrowStrengthMult = 1;
    SceneObject? _deflationOverlay;

    /// <summary>Whether the ball throws itself and can only be pushed in the air.</summary>
    public bool doesNotAllowUserThrow { get; private set; }

    // The cards that worked when the ball was thrown, by their owner.
    public List<MultiplayerCardData> activeSamePlayerCardsAtThrowTime { get; } = [];
    public List<MultiplayerCardData> activeOpponentCardsAtThrowTime { get; } = [];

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

    public float GetAutoThrowTotalWaitTime() => _autoThrowTotalWaitTime;

    /// <summary>A throw high up before the hoop, from where the ball can be pushed in.</summary>
    public Vector2 GetAutoThrowVelocity()
    {
        const float Slowest = 15;
        const float Fastest = 24;
        var target = new Vector2(-9.5f + Swing(2), 10 + Swing(1));
        if (enemyBall) target.X = -target.X;
        var way = target - Object.WorldPosition;
        way.Y += 0.25f * MathF.Abs(way.X);
        return Vector2.Normalize(way) * (Math.Clamp(way.Length(), Slowest, Fastest) * _autoThrowStrengthMult);

        float Swing(float most) => (2 * Host.Random.NextSingle() - 1) * most;
    }

    public void AutoThrowBall()
    {
        if (!isNetworkControlled) _ballHelper.AutoThrowBotOrLocalPlayerBall(this, GetAutoThrowVelocity());
    }

    /// <summary>Has the wind and the weight take hold of the ball that the other side's cards make, once.</summary>
    public void CheckWindAndGravityCards()
    {
        if (_didCheckWindAndGravityCards) return;
        _didCheckWindAndGravityCards = true;
        if (Opposing.GetActiveCardWithType(CARD_TYPE.WINDY) is { suppresed: false } wind)
            _windVelocity = enemyBall ? -wind.cardvalue : wind.cardvalue;
        if (Opposing.GetActiveCardWithType(CARD_TYPE.GRAVITY) is { suppresed: false } gravity)
            rigidBody.GravityShare += gravity.cardvalue;
    }

    void TakeOverCards()
    {
        if (Opposing.GetActiveCardWithType(CARD_TYPE.ONLY_BANK_SHOT) is { suppresed: false }) TrackBankShots();
        if (Own.GetActiveCardWithType(CARD_TYPE.DEFLATE_BALL) is not null) Deflate();
        CheckForCards();
    }

    void OnCardActivated(Card card)
    {
        var isOwn = card.isEnemyCard == enemyBall;
        if (!isOwn && card is { cardType: CARD_TYPE.ONLY_BANK_SHOT, suppresed: false }) TrackBankShots();
        if (isOwn && card.cardType == CARD_TYPE.DEFLATE_BALL) Deflate();
        CheckForCards();
    }

    void OnCardDeactivated(Card card)
    {
        var isOwn = card.isEnemyCard == enemyBall;
        if (!isOwn && card.cardType == CARD_TYPE.ONLY_BANK_SHOT)
        {
            _trackingBankShots = false;
            TurnOffBankShotMarker();
        }
        if (isOwn && card.cardType == CARD_TYPE.DEFLATE_BALL) _deflationOverlay?.IsOn = false;
        CheckForCards();
    }

    void CheckForCards()
    {
        var rubber = Opposing.GetActiveCardWithType(CARD_TYPE.RUBBER_RING);
        _shouldBounce = rubber is { suppresed: false } && !_didBounce;
        _bounceMult = rubber is { suppresed: false, cardvalue: > 0 } ? rubber.cardvalue : 1;

        if (isThrown || didStartDragging || Opposing.GetActiveCardWithType(CARD_TYPE.SLAM_DUNK) is not { } slam) return;
        _shouldSlam = doesNotAllowUserThrow = true;
        (_autoThrowTotalWaitTime, _autoThrowWaitTime) = (AutoThrowWait, 0);
        _autoThrowStrengthMult = slam.cardvalue > 0 ? slam.cardvalue : 1;
    }

    void WaitForAutoThrow(float matchSeconds)
    {
        if (_autoThrowTotalWaitTime <= _autoThrowWaitTime) return;
        _autoThrowWaitTime += matchSeconds;
        if (_autoThrowWaitTime >= _autoThrowTotalWaitTime) AutoThrowBall();
    }

    /// <summary>Whether the ball went in, but not in the way that the other side's cards want.</summary>
    bool IsSpoilt()
    {
        if (didTouchPost)
            foreach (var card in activeOpponentCardsAtThrowTime)
                if (card.cT == CARD_TYPE.CLEAN_SHOTS_ONLY)
                    return true;
        return !didTouchWood && Opposing.GetActiveCardWithType(CARD_TYPE.ONLY_BANK_SHOT) is { suppresed: false };
    }

    void BounceOffRubber()
    {
        (_shouldBounce, _didBounce) = (false, true);
        var velocity = rigidBody.Velocity;
        velocity *= _bounceMult * (velocity.Y >= 0 || MathF.Abs(0.5f * velocity.X) > -velocity.Y ? 4 : 2.5f);
        if (velocity.Length() > FastestRubberBounce) velocity = Vector2.Normalize(velocity) * FastestRubberBounce;
        rigidBody.Velocity = velocity;
        if (!enemyBall) Play(gameManager.resourceManager.bouncyRimBounce);
    }

    void TrackBankShots()
    {
        _trackingBankShots = true;
        if (!enemyBall && !didTouchWood) tint.Color = BankShotMarker;
    }

    void TurnOffBankShotMarker()
    {
        if (!enemyBall) tint.Color = Color.White;
    }

    void Deflate()
    {
        if (_deflationOverlay is null)
        {
            _deflationOverlay = tint.Object.Add("DeflationOverlay");
            _deflationOverlay.Depth = -0.1f;
            _deflationOverlay.Add(new Sprite { Picture = regularSpriteRenderer.Picture?.With(Look.Grey), Alpha = 0.5f });
        }
        _deflationOverlay.IsOn = true;
    }

    void OnBallChangeToTutorialLayer(bool isOn) => GamePlayUtils.SetSortingLayer(tint.Object, isOn);
}
