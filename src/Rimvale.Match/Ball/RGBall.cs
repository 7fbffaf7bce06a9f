namespace Rimvale.Match;

/// <summary>
/// A ball of one side: it waits on its spot, is thrown, finds out after every step of the physics whether it went in, tells it once, and
/// leaves.
/// </summary>
public sealed partial class RGBall : Component
{
    public const string GroundTag = "Ground";

    /// <summary>Asks a throw to choose its own spin.</summary>
    public const float OwnSpin = -1000;

    // What is left to a thrown ball, in match seconds.
    const float FlightTime = 6;
    const float TimeOnGround = 0.67f;

    /// <summary>How long a ball that went in can't jump out again, in match seconds.</summary>
    const float TimeToKeepIn = 0.2f;

    /// <summary>How far a ball must fall below the rim before it missed, where it has to hit something on its way.</summary>
    const float SkillShotMargin = -0.75f;

    const float FadeTime = 0.5f;

    /// <summary>How long a repeated ball stays after its end, in game seconds.</summary>
    const float LongestStay = 1.5f;

    /// <summary>How much is seen of an opponent's ball that is far from its hoop.</summary>
    const float FarGhost = 0.7f;

    /// <summary>A hit with this speed is as loud as it gets.</summary>
    const float LoudSpeed = 9;

    static int _lastBallId;

    readonly BallPath _ballPath = new();
    GameStateManager _gsm = null!;
    GameManagerBallHelper _ballHelper = null!;
    Vector2 _previousPos;
    Vector2 _previousPosInHoopGroupCoordinates;
    Vector2 _previousVelocity;
    float? _destroyTimer;
    float _timeSincePhysicalResolve;
    float _playTimeAtThrow;
    int _numGroundTouches;
    bool _touchingGround;
    int _rimTouches;
    bool _wasPhysicallySuccessfulShot;
    bool _recordSnapShots;
    bool _didRemoveFromScene;
    bool _didRemoveVisually;
    bool _didDestroyBall;

    public required GameManager gameManager { get; init; }

    public required MatchSide Side { get; init; }

    /// <summary>Whether it is the opponent's.</summary>
    public bool enemyBall => !Side.IsOwn;

    public required Body rigidBody { get; init; }
    public required Collider ActorCollider { get; init; }
    public required SceneObject ballGlow { get; init; }
    public required Sprite regularSpriteRenderer { get; init; }

    /// <summary>What a fast ball leaves behind it in the air.</summary>
    public required Trail Wake { get; init; }

    /// <summary>Colours and fades all that is seen of the ball itself.</summary>
    public required Tint Tint { get; init; }

    public BallShadow ballShadow { get; private set; } = null!;

    /// <summary>The id on the ball's side, also in messages and logs.</summary>
    public int ballId { get; set; }

    /// <summary>The zone that the ball was made in: 1, 2 or 3.</summary>
    public int baseScore { get; set; } = 1;

    /// <summary>The hoop that it shall go into.</summary>
    public BasketPost targetPost => Side.Hoop;

    /// <summary>Whether the ball repeats a throw that was made elsewhere.</summary>
    public bool isNetworkControlled { get; private set; }

    public bool isThrown { get; private set; }

    // What the ball has met so far.
    public bool didTouchPost { get; private set; }
    public bool didTouchWood { get; private set; }
    public bool didTouchRim { get; private set; }

    /// <summary>Degrees a second.</summary>
    public float initialAngularVelocity { get; private set; }

    /// <summary>Whether the flight has decided itself.</summary>
    public bool ballPhysicallyResolved { get; private set; }

    /// <summary>Whether the ball has told its outcome.</summary>
    public bool didSendBallConcludeMessage { get; private set; }

    public bool didStartDragging { get; private set; }

    /// <summary>Binds the ball to its side. A ball that repeats one from elsewhere has its id already.</summary>
    public void Init(bool networkControlled, GameManagerBallHelper ballHelper)
    {
        (isNetworkControlled, _ballHelper, _gsm) = (networkControlled, ballHelper, gameManager.gsm);
        if (ballId <= 0) ballId = Interlocked.Increment(ref _lastBallId);
        _recordedFlight = gameManager.replayDriver?.GetBallRecord(enemyBall, ballId);
        Listen(gameManager.gameEventManager.OnCardActivated, OnCardActivated);
        if (!enemyBall)
        {
            Listen(gameManager.gameEventManager.OnBallChangeToTutorialLayer, OnBallChangeToTutorialLayer);
            if (gameManager.ShouldUseTutorialLayerForBallAndTrajectory()) OnBallChangeToTutorialLayer(true);
        }
        TakeOverCards();
    }

    /// <summary>Lets the ball pop up on its spot.</summary>
    public void Appear()
    {
        // It waits for a tie round, if there is one. A glow would invite to throw it now.
        if (_gsm.IsTimeUp()) ballGlow.IsOn = false;
        var size = Tint.Object.Scale;
        Tint.Object.Scale = Vector2.Zero;
        Tint.Object.TweenScale(size, RimvaleGameConstants.ballScaleInTime * RimvaleConstants.timeScaleCorrection).Ease(Easing.OutBack);
    }

    public void DidStartGettingDragged() => didStartDragging = true;

    /// <summary>Match seconds since the throw, or -1.</summary>
    public float GetBallTime() => isThrown ? _gsm.GetPlayTime() - _playTimeAtThrow : -1;

    /// <summary>Throws the ball.</summary>
    /// <param name="velocity">The speed with which the ball leaves on the parabola that the aim shows.</param>
    /// <param name="angularVelocity">Degrees a second, or <see cref="OwnSpin"/>.</param>
    public void ThrowBall(Vector2 velocity, float angularVelocity = OwnSpin)
    {
        ballGlow.IsOn = false;
        foreach (var effect in Side.State.effects)
            if (effect.GoesWithBall)
                EffectsAtThrow.Add(effect);

        initialAngularVelocity = angularVelocity == OwnSpin ? 100 + 150 * Host.Random.NextSingle() : angularVelocity;
        rigidBody.IsKinematic = false;
        rigidBody.Spin = initialAngularVelocity;
        _enableWindAndGravityAfterSwipe = _shouldSlam && !NeedsDetour;
        if (!_shouldSlam && !NeedsDetour) CheckWindAndGravityCards();
        rigidBody.Velocity = velocity + gameManager.physicsManager.GetLaunchCorrection(rigidBody.GravityShare);

        isThrown = true;
        _playTimeAtThrow = _gsm.GetPlayTime();
        _destroyTimer = FlightTime;
        RememberPlace();
        BeginRecord();
        gameManager.BallThrown(this);
        _recordSnapShots = !isNetworkControlled;
        Wake.IsOn = true;
        if (!enemyBall) Play(gameManager.resourceManager.ThrowBall, velocity.Length() / 2);
    }

    /// <summary>Puts a flying ball where it is elsewhere.</summary>
    public void CourseCorrection(Vector2 position, Vector2 velocity, float angularVelocity)
    {
        Object.WorldPosition = position;
        (rigidBody.Velocity, rigidBody.Spin) = (velocity, angularVelocity);
    }

    /// <summary>Tells of points that the ball brings besides its end. Once all of a round is told, none come any more.</summary>
    public void SendIntermediaryBallEvent(int throwersPoints, int opponentsPoints)
    {
        if (!isNetworkControlled && !Side.State.HasEndedThrowing)
            gameManager.IntermediaryScoreEventDidOccur(
                this, GameManagerScoringHelper.GetIntermediaryScoreEvent(this, throwersPoints, opponentsPoints));
    }

    /// <summary>Lets somebody take the ball away in its flight, as a miss.</summary>
    /// <returns>What is seen of the ball from now on, or nothing when it can't be taken.</returns>
    public SceneObject? WillGetAbducted()
    {
        if (ballPhysicallyResolved || (isNetworkControlled && _networkResult is null)) return null;
        SendBallDidNotEnter();
        var abductee = Object.Parent!.Add("Abductee");
        (abductee.Layer, abductee.Depth) = (Object.Layer, Object.Depth);
        (abductee.WorldPosition, abductee.WorldRotation) = (Object.WorldPosition, Object.WorldRotation);
        abductee.Add(new Sprite { Picture = regularSpriteRenderer.Picture, Color = Tint.Color });
        RemoveVisuallyFromSceneAndSimulation();
        return abductee;
    }

    /// <summary>Ends a thrown ball as a miss whose outcome is still open long after the round.</summary>
    public void GiveUp()
    {
        if (didSendBallConcludeMessage) return;
        ResolvePhysically(didGoIn: false);
        Report(didGoIn: false);
        RemoveFromScene(isAnimated: true);
    }

    /// <summary>Takes the ball off its court. Animated, it fades first.</summary>
    /// <param name="isAnimated">Whether it fades.</param>
    /// <param name="delay">The game seconds until it does.</param>
    public void RemoveFromScene(bool isAnimated, float delay = 0)
    {
        if (_didRemoveFromScene) return;
        _didRemoveFromScene = true;
        _destroyTimer = null;
        if (_didRemoveVisually || !isAnimated)
        {
            LeaveSimulation();
            DestroyBall();
            return;
        }
        LeaveSimulation();
        ballShadow.sr.TweenAlpha(0, FadeTime).Delay(delay);
        Tint.Object.TweenNumber(Tint.Alpha, 0, FadeTime, alpha => Tint.Alpha = alpha).Delay(delay).Then(DestroyBall);
    }

    /// <summary>Makes the ball vanish, for somebody who goes on to show it himself.</summary>
    public void RemoveVisuallyFromSceneAndSimulation()
    {
        if (_didRemoveVisually) return;
        LeaveSimulation();
        ballShadow.sr.Alpha = Tint.Alpha = 0;
    }

    protected override void OnCreated()
    {
        ActorCollider.ContactBegan += OnContactBegan;
        ActorCollider.ContactEnded += OnContactEnded;
        ballShadow = BallShadow.Build(this);
    }

    protected override void OnSwitchedOn() => Listen(gameManager.physicsManager.Stepped, OnStepped);

    protected override void OnFrame()
    {
        if (!isThrown)
        {
            WaitForAutoThrow(Clock.Delta / RimvaleConstants.timeScaleCorrection);
            return;
        }
        if (enemyBall && !_didRemoveFromScene) Tint.Alpha = float.Lerp(FarGhost, 1, Math.Clamp(2 * Object.WorldPosition.X - 6.5f, 0, 1));
        if (_recordSnapShots) _ballPath.Record(TakeSnapShot());
        else if (isNetworkControlled && !didSendBallConcludeMessage) Repeat();
    }

    BallSnapShot TakeSnapShot() => new(Object.WorldPosition, (Object.WorldRotation + 360) % 360, GetBallTime());

    /// <summary>Looks at where the last step of the physics brought the ball.</summary>
    void OnStepped()
    {
        // Another ball's outcome may have ended this one.
        if (!IsActiveInHierarchy || !isThrown) return;
        const float MatchSeconds = PhysicsManager.StepTime / RimvaleConstants.timeScaleCorrection;
        KeepRecord(MatchSeconds);
        if (_didRemoveFromScene) return;
        if (_recordedFlight is null)
        {
            if (ballPhysicallyResolved) KeepIn(MatchSeconds);
            if (!didSendBallConcludeMessage) CheckOutcome();
        }
        RememberPlace();
        if (_windVelocity != 0) rigidBody.Velocity += new Vector2(_windVelocity * PhysicsManager.StepTime, 0);

        _destroyTimer -= MatchSeconds;
        if (_destroyTimer > 0 || _destroyTimer is null) return;
        _destroyTimer = null;
        if (!didSendBallConcludeMessage) SendBallDidNotEnter();
        // One that is repeated here waits for its thrower's result.
        if (didSendBallConcludeMessage) RemoveFromScene(isAnimated: true);
    }

    void RememberPlace()
    {
        _previousPos = Object.WorldPosition;
        _previousVelocity = rigidBody.Velocity;
        _previousPosInHoopGroupCoordinates = targetPost.ConvertWorldPointToHoopGroupCoordinates(_previousPos);
    }

    /// <summary>Lets a ball that went in drop through the net, and holds it back when it bounces up through the rim again.</summary>
    void KeepIn(float matchSeconds)
    {
        _timeSincePhysicalResolve += matchSeconds;
        if (!_wasPhysicallySuccessfulShot) return;
        var place = targetPost.ConvertWorldPointToHoopGroupCoordinates(Object.WorldPosition);
        if (HoopNet.Holds(place))
            rigidBody.Velocity = HoopNet.Slow(rigidBody.Velocity, targetPost.GetHoopMiddlePosition().X - Object.WorldPosition.X);
        if (_timeSincePhysicalResolve >= TimeToKeepIn) return;
        if (!BasketPost.DidBallGoThrough(place, _previousPosInHoopGroupCoordinates)) return;
        Object.WorldPosition = _previousPos;
        rigidBody.Velocity = -rigidBody.Velocity - new Vector2(0, 2);
    }

    void CheckOutcome()
    {
        var place = Object.WorldPosition;
        var didGoThrough = BasketPost.DidBallGoThrough(
            _previousPosInHoopGroupCoordinates, targetPost.ConvertWorldPointToHoopGroupCoordinates(place));
        var didMiss = targetPost.DidBallMissTheHoop(place, rigidBody.Velocity, NeedsDetour ? SkillShotMargin : 0);
        var isSpoilt = didGoThrough && !MayScore();
        var didScore = didGoThrough && !isSpoilt;
        didMiss = !didScore && (didMiss || didGoThrough);

        if (_bounceFromFloorMode && _numGroundTouches == 0)
        {
            // Before it has bounced nothing counts, but one that is gone for good missed.
            if (targetPost.IsBallWayPastThePost(_previousPos, place)) SendBallDidNotEnter();
        }
        else if (didScore)
        {
            SendBallDidEnter();
        }
        else if (didMiss)
        {
            if (isSpoilt) gameManager.effectsManager.PlayFailedShotCrossAnimation(Side, baseScore);
            SendBallDidNotEnter();
        }
    }

    void SendBallDidEnter() => Conclude(didGoIn: true);

    void SendBallDidNotEnter() => Conclude(didGoIn: false);

    void Conclude(bool didGoIn)
    {
        ResolvePhysically(didGoIn);
        if (isNetworkControlled)
        {
            TakeOverNetworkResult();
            return;
        }
        if (didSendBallConcludeMessage)
        {
            Log.Error("didSendBallConcludeMessage already sent");
            return;
        }
        Report(didGoIn);
    }

    /// <summary>Ends a ball that is only repeated here, once it has flown and its thrower's side has told the outcome.</summary>
    void TakeOverNetworkResult()
    {
        if (_networkResult is not { } result || !ballPhysicallyResolved || didSendBallConcludeMessage) return;
        CheckBallPathPlay();
        if (_isPlayingBack) return;
        Report(result.didScore);
        RemoveFromScene(isAnimated: true, delay: Math.Clamp(_destroyTimer ?? 0, 0, LongestStay));
    }

    void Report(bool didGoIn)
    {
        // The driver may ask what the ball has told.
        didSendBallConcludeMessage = true;
        if (didGoIn) gameManager.BallDidEnter(this, _ballPath);
        else gameManager.BallDidNotEnter(this, _ballPath);
    }

    void ResolvePhysically(bool didGoIn)
    {
        if (ballPhysicallyResolved) return;
        ballPhysicallyResolved = true;
        _timeSincePhysicalResolve = 0;
        _wasPhysicallySuccessfulShot = didGoIn;
        if (!_recordSnapShots) return;
        _recordSnapShots = false;
        _ballPath.Conclude(TakeSnapShot(), rigidBody.Velocity, rigidBody.Spin);
    }

    void LeaveSimulation()
    {
        if (_didRemoveVisually) return;
        _didRemoveVisually = true;
        Side.Court.RemoveBallFromSimulation(this);
        ballShadow.WillGetDestroyed();
    }

    void DestroyBall()
    {
        if (_didDestroyBall) return;
        _didDestroyBall = true;
        Object.Destroy();
    }

    void OnContactBegan(Contact contact)
    {
        var sounds = gameManager.resourceManager;
        switch (contact.Other.Tag)
        {
            case GroundTag:
                if (!enemyBall) Play(sounds.Bounce, contact.Speed);
                if (!_touchingGround && ++_numGroundTouches == 1 && _bounceFromFloorMode) SpringOffFloor();
                _touchingGround = true;
                if (!_bounceFromFloorMode || _numGroundTouches >= 2) _destroyTimer = MathF.Min(_destroyTimer ?? TimeOnGround, TimeOnGround);
                break;
            case BasketPost.RimTag when !contact.Other.IsTrigger:
                Play(sounds.HitRim, contact.Speed);
                if (++_rimTouches == 2 && !enemyBall && !ballPhysicallyResolved) gameManager.Voices.HoldBreath();
                didTouchRim = true;
                break;
            case BasketPost.BoardTag:
                didTouchWood = true;
                Play(sounds.HitBoard, contact.Speed);
                break;
            case BasketPost.SoftBoardTag:
                didTouchWood = true;
                break;
            case BasketPost.NetTag:
                // No sound is waited for like this one.
                if (!enemyBall) Host.Sound.Music.GiveWay();
                Play(sounds.NetSwish);
                break;
        }
        // Triggers are no touch.
        didTouchPost |= !contact.Other.IsTrigger;
    }

    void OnContactEnded(Collider other)
    {
        if (other.Tag == GroundTag) _touchingGround = false;
        else if (other.Tag == BasketPost.RimTag && !_didBounce && FindRimBounce() is { } strength) BounceOffRubber(strength);
    }

    /// <summary>Plays one of some sounds where the ball is, the louder the harder it hit.</summary>
    void Play(IReadOnlyList<Clip> clips, float speed = LoudSpeed)
    {
        const float Quietest = 0.15f;
        // The stage is narrow: both courts are heard with both ears, and the own one is nearer.
        const float Width = 0.15f;
        const float Opponents = 0.35f;
        var volume = Math.Clamp(speed / LoudSpeed, Quietest, 1) * (enemyBall ? Opponents : 1);
        var pan = Width * Math.Clamp(Object.WorldPosition.X / 5, -1, 1);
        gameManager.audioManager.PlayOneShotSFXPanned(pan, clips[Random.Shared.Next(clips.Count)], volume);
    }
}
