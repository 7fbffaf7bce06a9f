namespace Rimvale.Match;

/// <summary>
/// A ball of one side. It waits on its spot until it is thrown. After each physics step it checks whether it went in or missed, reports the
/// outcome once, and is then removed.
/// </summary>
public sealed partial class RGBall : Component
{
    public const string GroundTag = "Ground";

    /// <summary>The angular velocity that makes ThrowBall pick a random spin.</summary>
    public const float OwnSpin = -1000;

    // A thrown ball is removed this many match seconds after the throw, or after it has landed.
    const float FlightTime = 6;
    const float TimeOnGround = 0.67f;

    /// <summary>For this long after a basket, the ball is kept from bouncing out of the hoop again, in match seconds.</summary>
    const float TimeToKeepIn = 0.2f;

    /// <summary>
    /// A ball that must hit something on its way counts as missed only when it is this far below the rim, in world units.
    /// </summary>
    const float SkillShotMargin = -0.75f;

    const float FadeTime = 0.5f;

    /// <summary>The maximum time for which the copy of a remote ball stays after its outcome before it fades, in game seconds.</summary>
    const float LongestStay = 1.5f;

    /// <summary>The opacity of an opponent's ball while it is far from its hoop.</summary>
    const float FarGhost = 0.7f;

    /// <summary>The speed from which hits have full volume, in world units per game second.</summary>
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

    /// <summary>Whether the ball belongs to the opponent.</summary>
    public bool enemyBall => !Side.IsOwn;

    public required Body rigidBody { get; init; }
    public required Collider ActorCollider { get; init; }
    public required SceneObject ballGlow { get; init; }
    public required Sprite regularSpriteRenderer { get; init; }

    /// <summary>The trail behind the ball while it flies.</summary>
    public required Trail Wake { get; init; }

    /// <summary>Tints and fades everything that is drawn of the ball, apart from its shadow and its trail.</summary>
    public required Tint Tint { get; init; }

    public BallShadow ballShadow { get; private set; } = null!;

    /// <summary>The ball's id on its side. Messages and logs use it, too.</summary>
    public int ballId { get; set; }

    /// <summary>The zone that the ball was made in: 1, 2 or 3.</summary>
    public int baseScore { get; set; } = 1;

    /// <summary>The hoop that the ball is thrown at.</summary>
    public BasketPost targetPost => Side.Hoop;

    /// <summary>Whether the ball repeats one from another game or from a recording.</summary>
    public bool isNetworkControlled { get; private set; }

    public bool isThrown { get; private set; }

    // The parts of the court that the ball has touched so far.
    public bool didTouchPost { get; private set; }
    public bool didTouchWood { get; private set; }
    public bool didTouchRim { get; private set; }

    /// <summary>In degrees per second.</summary>
    public float initialAngularVelocity { get; private set; }

    /// <summary>Whether the flight is decided: the ball went in or missed.</summary>
    public bool ballPhysicallyResolved { get; private set; }

    /// <summary>Whether the ball has reported its outcome.</summary>
    public bool didSendBallConcludeMessage { get; private set; }

    public bool didStartDragging { get; private set; }

    /// <summary>Prepares the ball for the match, and gives it an id unless it already has one.</summary>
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

    /// <summary>Makes the ball pop up on its spot.</summary>
    public void Appear()
    {
        // After the end of a round, this ball can only be thrown in a tie round. It mustn't glow as if it could be thrown now.
        if (_gsm.IsTimeUp()) ballGlow.IsOn = false;
        var size = Tint.Object.Scale;
        Tint.Object.Scale = Vector2.Zero;
        Tint.Object.TweenScale(size, RimvaleGameConstants.ballScaleInTime * RimvaleConstants.timeScaleCorrection).Ease(Easing.OutBack);
    }

    public void DidStartGettingDragged() => didStartDragging = true;

    /// <summary>Returns the match seconds since the throw, or -1 before it.</summary>
    public float GetBallTime() => isThrown ? _gsm.GetPlayTime() - _playTimeAtThrow : -1;

    /// <summary>Throws the ball.</summary>
    /// <param name="velocity">The initial velocity for the parabola that the aim shows.</param>
    /// <param name="angularVelocity">In degrees per second, or <see cref="OwnSpin"/> for a random spin.</param>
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

    /// <summary>Moves a flying ball to the position and speed that it has in another game or in a recording.</summary>
    public void CourseCorrection(Vector2 position, Vector2 velocity, float angularVelocity)
    {
        Object.WorldPosition = position;
        (rigidBody.Velocity, rigidBody.Spin) = (velocity, angularVelocity);
    }

    /// <summary>
    /// Reports points that the ball gains or loses apart from its outcome. Ignored for copies of remote balls, and after the side's
    /// round has ended.
    /// </summary>
    public void SendIntermediaryBallEvent(int throwersPoints, int opponentsPoints)
    {
        if (!isNetworkControlled && !Side.State.HasEndedThrowing)
            gameManager.IntermediaryScoreEventDidOccur(
                this, GameManagerScoringHelper.GetIntermediaryScoreEvent(this, throwersPoints, opponentsPoints));
    }

    /// <summary>Removes the ball in its flight, because a card takes it away. It counts as a miss.</summary>
    /// <returns>An object that looks like the ball, for the card to move, or null if the ball can't be taken.</returns>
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

    /// <summary>
    /// Ends a thrown ball, because the round no longer waits for its outcome. It is a miss, unless another game has already sent its
    /// result.
    /// </summary>
    public void GiveUp()
    {
        if (didSendBallConcludeMessage) return;
        ResolvePhysically(didGoIn: false);
        Report(didGoIn: false);
        RemoveFromScene(isAnimated: true);
    }

    /// <summary>Removes the ball from its court.</summary>
    /// <param name="isAnimated">Whether it fades out first.</param>
    /// <param name="delay">The game seconds until it begins to fade.</param>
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

    /// <summary>
    /// Removes the ball from its court and hides it at once, for a caller that shows it in another way. Until its object is destroyed, the
    /// ball hits nothing.
    /// </summary>
    public void RemoveVisuallyFromSceneAndSimulation()
    {
        LeaveSimulation();
        Tint.Object.IsOn = ballShadow.Object.IsOn = Wake.IsOn = ActorCollider.IsOn = false;
        // From now on, the ball falls through the floor. A replay mustn't show that.
        _record = null;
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

    /// <summary>Called after each physics step. Checks whether the ball has gone in, missed or been on the court for too long.</summary>
    void OnStepped()
    {
        // The outcome of another ball may have ended this one.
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
        if (_destroyTimer > 0) return;
        if (_destroyTimer is not null && !didSendBallConcludeMessage) SendBallDidNotEnter();
        _destroyTimer = null;
        // The copy of a remote ball stays until the thrower's result has arrived. After the match, none arrives any more.
        if (didSendBallConcludeMessage || _gsm.DidGameEnd()) RemoveFromScene(isAnimated: true);
    }

    void RememberPlace()
    {
        _previousPos = Object.WorldPosition;
        _previousVelocity = rigidBody.Velocity;
        _previousPosInHoopGroupCoordinates = targetPost.ConvertWorldPointToHoopGroupCoordinates(_previousPos);
    }

    /// <summary>Slows a ball that went in while it drops through the net, and keeps it from bouncing back up through the rim.</summary>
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
        var isWayPast = targetPost.IsBallWayPastThePost(_previousPos, place);
        // A rubber rim can fling a ball so far that it would land seconds later. Don't let the player wait for that.
        var didMiss = _didBounce && isWayPast
            || targetPost.DidBallMissTheHoop(place, rigidBody.Velocity, NeedsDetour ? SkillShotMargin : 0);
        var isSpoilt = didGoThrough && !MayScore();
        var didScore = didGoThrough && !isSpoilt;
        didMiss = !didScore && (didMiss || didGoThrough);

        if (MustBounceOffFloor && _numGroundTouches == 0)
        {
            // Before it has bounced off the floor the ball can't score. It misses when it flies far past the post, or when its flight takes
            // too long.
            if (isWayPast) SendBallDidNotEnter();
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

    /// <summary>Ends the copy of a remote ball, once its flight is decided and the thrower's result has arrived.</summary>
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
        // Set this first, because the calls below may read it.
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
                if (!_touchingGround && ++_numGroundTouches == 1 && MustBounceOffFloor) SpringOffFloor();
                _touchingGround = true;
                if (!MustBounceOffFloor || _numGroundTouches >= 2) _destroyTimer = MathF.Min(_destroyTimer ?? TimeOnGround, TimeOnGround);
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
                // Players listen for this sound most of all, so lower the music for a moment.
                if (!enemyBall) Host.Sound.Music.GiveWay();
                Play(sounds.NetSwish);
                break;
        }
        // Triggers don't count as touched.
        didTouchPost |= !contact.Other.IsTrigger;
    }

    void OnContactEnded(Collider other)
    {
        if (other.Tag == GroundTag) _touchingGround = false;
        else if (other.Tag == BasketPost.RimTag && !_didBounce && FindRimBounce() is { } strength) BounceOffRubber(strength);
    }

    /// <summary>Plays a random one of the sounds at the ball's position. The faster the hit, the louder the sound.</summary>
    void Play(IReadOnlyList<Clip> clips, float speed = LoudSpeed)
    {
        const float Quietest = 0.15f;
        // Pan only a little, so that both courts are heard in both ears. The opponent's balls are quieter, as if farther away.
        const float Width = 0.15f;
        const float Opponents = 0.35f;
        var volume = Math.Clamp(speed / LoudSpeed, Quietest, 1) * (enemyBall ? Opponents : 1);
        var pan = Width * Math.Clamp(Object.WorldPosition.X / 5, -1, 1);
        gameManager.audioManager.PlayOneShotSFXPanned(pan, clips[Random.Shared.Next(clips.Count)], volume);
    }
}
