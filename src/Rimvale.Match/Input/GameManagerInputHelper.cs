using TouchGesture = Rimvale.Match.RGTouchInput.TouchGesture;

namespace Rimvale.Match;

/// <summary>
/// Turns the local player's touches into shots: a drag over the court shows where the ball would go, and the release throws it there. A
/// ball that can only be pushed in the air takes a quick swipe.
/// </summary>
public sealed class GameManagerInputHelper : SidePlayer
{
    /// <summary>Touches nearer to the edge of the screen are not meant for the ball.</summary>
    const float FrameMargin = 2;

    // How long in game seconds and how far in points of the view a gesture must go.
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
    TouchGesture? _currentGesture;
    bool _throwGestureInProgress;
    bool _slamGestureInProgress;
    bool _bounceFromFloorMode;
    bool _isDragging;
    double _startTime;

    /// <summary>Where the finger was when the aim was last drawn. The release throws from there, for a lifted finger often slips.</summary>
    Vector2 _lastTouchPos;

    /// <summary>The ball that the player can throw now.</summary>
    RGBall? ThrowableBall => _gameManager.worldSimulation.ball is { doesNotAllowUserThrow: false } ball ? ball : null;

    bool IsInputOn => _gsm is { didBeginGame: true, playerInputEnabled: true };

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
        NoGesturesInProgress();
        _trajectoryHelper.HideTrajectory(ballThrown: false);
    }

    public void NoGesturesInProgress()
    {
        _throwGestureInProgress = _slamGestureInProgress = _isDragging = false;
        _currentGesture = null;
        _gameManager.dragTutorial.DragCompletedOrCancelled();
    }

    /// <summary>Gets rid of the waiting ball.</summary>
    public void CancelBallWithAFakeThrow()
    {
        CancelCurrentDrag();
        if (_gameManager.worldSimulation.ball is not null) _gameManager.BallThrowGestureCompleted(FakeThrow);
    }

    /// <summary>Whether the player aims at the floor, and where.</summary>
    public bool ShouldBounceTargetBeOnGround(out float x)
    {
        var isAiming = _isDragging && _bounceFromFloorMode;
        x = isAiming ? _trajectoryHelper.GetBounceTargetX() : 0;
        return isAiming;
    }

    void On_TouchStart(TouchGesture gesture)
    {
        if (IsNearEdge(gesture.currentPosition) || _currentGesture is { inUse: true } || !IsInputOn
            || gesture.pickedObject != _gameManager.ballInput)
            return;
        _startTime = Clock.Now;
        if (_gameManager.worldSimulation.GetLastThrownBall()?.CanSlam() == true)
        {
            (_currentGesture, _slamGestureInProgress, _throwGestureInProgress) = (gesture, true, false);
            return;
        }
        if (ThrowableBall is not { } ball) return;

        var floor = _gsm.LocalPlayerState.effects.Find(static effect => effect.FloorThrow(1) is not null);
        _bounceFromFloorMode = floor is not null;
        ball.SwitchToBounceFromFloorMode(_bounceFromFloorMode);
        if (floor is null) _trajectoryHelper.EndBounceFromFloorMode();
        else _trajectoryHelper.StartBounceFromFloorMode(floor.FloorThrow(1) ?? 1, floor.FloorThrow(2) ?? 1, floor.FloorThrow(3) ?? 1);

        (_currentGesture, _throwGestureInProgress, _slamGestureInProgress) = (gesture, true, false);
        // The ball answers at once, before it is clear that the touch is more than a tap.
        _gameManager.powerBar.StartPull(ball.Object.WorldPosition, Vector2.Zero);
        _gameManager.dragTutorial.UserTouchStarted(gesture.currentPosition);
    }

    void On_TouchDown(TouchGesture gesture)
    {
        if (gesture != _currentGesture || !IsInputOn || !_throwGestureInProgress || ThrowableBall is not { } ball || !IsThrow(gesture)) return;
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
        if (gesture != _currentGesture)
        {
            if (_touchInput.CurrentNumTouches() == 0) NoGesturesInProgress();
            return;
        }
        if (!IsInputOn) return;
        if (_slamGestureInProgress)
        {
            Slam(gesture.currentScreenPosition - gesture.startScreenPosition, (float)(Clock.Now - _startTime));
            NoGesturesInProgress();
            return;
        }
        if (!_throwGestureInProgress || ThrowableBall is null) return;
        if (IsThrow(gesture))
        {
            // A quick pull may be over before any aim was drawn.
            var drag = (_isDragging ? _lastTouchPos : gesture.currentScreenPosition) - gesture.startScreenPosition;
            if (_gameManager.dragTutorial.UserTouchMovedToPos(gesture.currentPosition)) drag = _gameManager.dragTutorial.GetIdealScreenDrag();
            _gameManager.BallThrowGestureCompleted(_trajectoryHelper.CalculateVelocityFromDrag(_bounceFromFloorMode, drag));
        }
        _trajectoryHelper.HideTrajectory(ballThrown: true);
        NoGesturesInProgress();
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
