using TouchGesture = Rimvale.Match.RGTouchInput.TouchGesture;

namespace Rimvale.Match;

/// <summary>
/// The local player's input. A drag over the court shows where the ball would go, and the release throws it there. A drag can also begin
/// before the next ball appears, and then takes that ball. While a card allows it, a quick swipe pushes the ball that is in the air.
/// </summary>
public sealed class GameManagerInputHelper : SidePlayer
{
    /// <summary>Touches closer than this to the edge of the screen don't start a drag, in world units.</summary>
    const float FrameMargin = 2;

    // The minimum duration (in game seconds) and length (in points of the view) of a throw and of a swipe.
    const float ThrowHoldTime = 0.2f;
    const float ThrowDrag = 4;
    const float SlamHoldTime = 0.1f;
    const float SlamDrag = 1;

    const float SlamSpeed = 0.01f;
    const float FastestSlam = 30;

    static readonly Vector2 FakeThrow = Vector2.One;

    GameManager _gameManager = null!;
    GameStateManager _gsm = null!;
    TrajectoryHelper _trajectoryHelper = null!;
    RGTouchInput _touchInput = null!;

    /// <summary>The touch that drags the ball or swipes. A touch that begins before there is a ball drags the next ball.</summary>
    TouchGesture? _currentGesture;

    /// <summary>The ball that the current touch drags.</summary>
    RGBall? _pulledBall;
    bool _slamGestureInProgress;
    bool _bounceFromFloorMode;
    bool _isDragging;
    double _startTime;

    /// <summary>
    /// Where the finger was when the aim was last drawn. The throw uses this position, because the finger often slips when it is lifted.
    /// </summary>
    Vector2 _lastTouchPos;

    /// <summary>The ball that the player can throw now.</summary>
    RGBall? ThrowableBall => _gameManager.worldSimulation.ball is { doesNotAllowUserThrow: false } ball ? ball : null;

    bool IsInputOn => _gsm is { didBeginGame: true, playerInputEnabled: true };

    /// <summary>Whether a touch can start a drag. This includes the countdowns to the match and to a tie round.</summary>
    bool CanBeginPull => _gsm.playerInputEnabled || _gsm.Phase == MatchPhase.TieBreak;

    public void Init(GameManager gameManager)
    {
        (_gameManager, _gsm) = (gameManager, gameManager.gsm);
        (_trajectoryHelper, _touchInput) = (gameManager.trajectoryHelper, gameManager.touchInput);
        Listen(_touchInput.OnTouchStarted, On_TouchStart);
        Listen(_touchInput.OnTouchMoved, On_TouchDown);
        Listen(_touchInput.OnTouchEnd, On_TouchUp);
        Listen(_touchInput.OnTouchCancel, On_Cancel);
    }

    public override void UpdateWithDelta(float gameSeconds) => _trajectoryHelper.UpdateWithDelta(gameSeconds);

    public override void InputStateChanged(bool isOn)
    {
        if (!isOn) CancelCurrentDrag();
    }

    public bool GetIsDragging() => _isDragging;

    public void CancelCurrentDrag()
    {
        ReleaseBall();
        EndGesture();
    }

    /// <summary>Ends the aim, for example because its ball is removed. If the finger stays on the screen, it drags the next ball.</summary>
    public void ReleaseBall()
    {
        (_pulledBall, _isDragging) = (null, false);
        _gameManager.dragTutorial.DragCompletedOrCancelled();
        _trajectoryHelper.HideTrajectory(ballThrown: false);
    }

    /// <summary>Removes the waiting ball by throwing it away.</summary>
    public void CancelBallWithAFakeThrow()
    {
        ReleaseBall();
        if (_gameManager.worldSimulation.ball is not null) _gameManager.BallThrowGestureCompleted(FakeThrow);
    }

    /// <summary>Returns whether the player is aiming at the floor, and at which x position.</summary>
    public bool ShouldBounceTargetBeOnGround(out float x)
    {
        var isAiming = _isDragging && _bounceFromFloorMode;
        x = isAiming ? _trajectoryHelper.GetBounceTargetX() : 0;
        return isAiming;
    }

    void On_TouchStart(TouchGesture gesture)
    {
        if (IsNearEdge(gesture.currentPosition) || _currentGesture is not null || !CanBeginPull
            || gesture.pickedObject != _gameManager.ballInput)
            return;
        (_currentGesture, _startTime) = (gesture, Clock.Now);
        _slamGestureInProgress = IsInputOn && _gameManager.worldSimulation.GetLastThrownBall()?.CanSlam() == true;
        TakeBall(gesture);
    }

    /// <summary>
    /// Lets the touch drag the ball that can be thrown now. This ball may have appeared, or replaced another one, since the touch began.
    /// </summary>
    void TakeBall(TouchGesture gesture)
    {
        if (_slamGestureInProgress || !IsInputOn || ThrowableBall == _pulledBall) return;
        if (_pulledBall is not null) ReleaseBall();
        if (ThrowableBall is not { } ball) return;
        _pulledBall = ball;
        var floor = _gsm.LocalPlayerState.effects.Find(static effect => effect.FloorThrow(1) is not null);
        _bounceFromFloorMode = floor is not null;
        ball.SwitchToBounceFromFloorMode(_bounceFromFloorMode);
        if (floor is null) _trajectoryHelper.EndBounceFromFloorMode();
        else _trajectoryHelper.StartBounceFromFloorMode(floor.FloorThrow(1) ?? 1, floor.FloorThrow(2) ?? 1, floor.FloorThrow(3) ?? 1);

        // React immediately, before it is clear whether the touch is more than a tap.
        _gameManager.powerBar.StartPull(ball.Object.WorldPosition, Vector2.Zero);
        _gameManager.dragTutorial.UserTouchStarted(gesture.startPosition);
    }

    void On_TouchDown(TouchGesture gesture)
    {
        if (gesture != _currentGesture) return;
        TakeBall(gesture);
        if (!IsInputOn || _pulledBall is not { } ball || !IsThrow(gesture)) return;
        var place = ball.Object.WorldPosition;
        _trajectoryHelper.DrawTrajectory(ball.baseScore, place, gesture.currentScreenPosition - gesture.startScreenPosition);
        _isDragging = true;
        _lastTouchPos = gesture.currentScreenPosition;
        ball.DidStartGettingDragged();
        var tutorial = _gameManager.dragTutorial;
        if (tutorial.UserTouchMovedToPos(gesture.currentPosition) && tutorial.snapIntoPositon)
            _trajectoryHelper.DrawTrajectory(ball.baseScore, place, tutorial.GetIdealScreenDrag());
    }

    void On_TouchUp(TouchGesture gesture)
    {
        if (gesture != _currentGesture) return;
        TakeBall(gesture);
        if (_slamGestureInProgress)
        {
            if (IsInputOn) Slam(gesture.currentScreenPosition - gesture.startScreenPosition, (float)(Clock.Now - _startTime));
            EndGesture();
        }
        else if (_pulledBall is null)
        {
            // The touch had no ball, so there is no aim to hide. The path of the last throw stays visible.
            _currentGesture = null;
        }
        else if (!IsInputOn)
        {
            CancelCurrentDrag();
        }
        else
        {
            if (IsThrow(gesture)) Throw(gesture);
            _trajectoryHelper.HideTrajectory(ballThrown: true);
            EndGesture();
        }
    }

    void Throw(TouchGesture gesture)
    {
        // A quick drag may end before any aim was drawn.
        var drag = (_isDragging ? _lastTouchPos : gesture.currentScreenPosition) - gesture.startScreenPosition;
        if (_gameManager.dragTutorial.UserTouchMovedToPos(gesture.currentPosition)) drag = _gameManager.dragTutorial.GetIdealScreenDrag();
        _gameManager.BallThrowGestureCompleted(_trajectoryHelper.CalculateVelocityFromDrag(_bounceFromFloorMode, drag));
    }

    void EndGesture()
    {
        (_currentGesture, _pulledBall) = (null, null);
        _slamGestureInProgress = _isDragging = false;
        _gameManager.dragTutorial.DragCompletedOrCancelled();
    }

    void On_Cancel(TouchGesture gesture)
    {
        if (gesture == _currentGesture) CancelCurrentDrag();
    }

    bool IsThrow(TouchGesture gesture) =>
        Clock.Now - _startTime > ThrowHoldTime && Vector2.Distance(gesture.startScreenPosition, gesture.currentScreenPosition) >= ThrowDrag;

    bool IsNearEdge(Vector2 place)
    {
        var camera = _gameManager.cameraController.camera;
        var reach = RGDevice.GetVisibleWorldSizeForOrthoCamera(camera) / 2 - new Vector2(FrameMargin);
        return MathF.Abs(place.X) > reach.X || MathF.Abs(place.Y - RGDevice.GetCameraYShift(camera)) > reach.Y;
    }

    void Slam(Vector2 swipe, float gameSeconds)
    {
        var length = swipe.Length();
        if (gameSeconds < SlamHoldTime || length < SlamDrag || _gameManager.worldSimulation.GetLastThrownBall() is not { } ball) return;
        var speed = MathF.Min(length / gameSeconds * SlamSpeed * RGDevice.GetDragNormalizerMult(), FastestSlam);
        _gameManager.ballHelper.SlamBall(ball, swipe / length * speed);
    }
}
