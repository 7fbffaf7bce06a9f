namespace Rimvale.Match;

/// <summary>
/// Turns drags into throws, and shows where they would go: a dotted path that grows while the player holds the aim, and the pull.
/// What cards do to a flying ball it doesn't show.
/// </summary>
public sealed class TrajectoryHelper : Component
{
    const float Gravity = RimvaleGameConstants.gravity;

    // The force arrow: so many points, so far apart in game seconds of the flight, and how wide it gets with the speed.
    const int ArrowPoints = 50;
    const float ArrowStep = 0.004f;
    const float ArrowWidth = 0.06f;

    GameManager _gameManager = null!;
    AimConfig _aimConfig = null!;
    Vector2 _lastStartPosition;
    Vector2 _lastDragAmount;
    int _trajectoryReverseMultiplier = 1;

    // The length of the shown path, as multiples of the time that the ball takes to its highest point.
    float _baseTrajectory;
    float _maxArcLength;
    float _currentAimAssist;

    /// <summary>How fast the path grows, per game second, and how long it waits before.</summary>
    float _aimAssistSpeed;
    float _aimAssistWaitTime;

    bool _isBounceFromFloorMode;
    float _onePointerBounceFromFloorMult = 1;
    float _twoPointerBounceFromFloorMult = 1;
    float _threePointerBounceFromFloorMult = 1;

    /// <summary>The zone of the ball that is aimed.</summary>
    int _currentArea = -1;

    public bool isTrajectoryActive { get; private set; }

    /// <summary>Game seconds since the aim began.</summary>
    public float currentTrajectoryTime { get; private set; }

    public void Init(GameManager gameManager)
    {
        (_gameManager, _aimConfig) = (gameManager, gameManager.aimConfig);
        var light = gameManager.ballHelper.GetLocalLightedBall();
        gameManager.powerBar.Init(_aimConfig, gameManager.audioManager, gameManager.resourceManager);
        gameManager.aimGuide.Init(gameManager.aimGuideConfig, gameManager.gameEventManager);
        gameManager.lineDotter.InitWithTrajectoryColors(
            light?.primaryColor ?? LineDotter.Yellow, light?.secondaryColor ?? LineDotter.Yellow);

        var ball = gameManager.gameStartParameters.localBallData?.bPD ?? new BallPropertyData();
        (_maxArcLength, _aimAssistSpeed) = (ball.maxArcLength, ball.arcDrawSpeed);
        _aimAssistWaitTime = _aimConfig.aimAssistWaitTime * RimvaleConstants.timeScaleCorrection;
        _baseTrajectory = gameManager.metaGameAdapter.GetMasterValues().immediateDrawArc
            ? _maxArcLength : MathF.Min(_aimConfig.initialAimLengthForBalls, _maxArcLength);
        // As with a slingshot, the ball flies where the pull doesn't go.
        _trajectoryReverseMultiplier = gameManager.metaGameAdapter.GetTrajectoryDirection() == 1 ? -1 : 1;
    }

    /// <summary>Takes over what a script changes about the aim.</summary>
    public void AdditionalInitForTutorial(GamePlayTutorialDriver script)
    {
        if (script.ShouldUseTutorialLayerForBallAndTrajectory())
        {
            foreach (var part in (Component[])[_gameManager.arrowRenderer, _gameManager.powerBar, _gameManager.lineDotter])
                GamePlayUtils.SetSortingLayer(part.Object, isTutorial: true);
        }
        // What a script wants to be seen is there at once.
        if (script.GetOverrideMaxArcLength() is > 0 and var length) _maxArcLength = _baseTrajectory = length;
    }

    public void UpdateWithDelta(float gameSeconds)
    {
        currentTrajectoryTime += gameSeconds;
        _currentAimAssist = MathF.Max(0, currentTrajectoryTime - _aimAssistWaitTime) * _aimAssistSpeed;
        if (isTrajectoryActive) DrawTrajectory(-1, _lastStartPosition, _lastDragAmount);
    }

    /// <summary>Shows the aim of a drag.</summary>
    /// <param name="area">The ball's zone, or -1 for the one before.</param>
    /// <param name="start">Where the ball is.</param>
    /// <param name="drag">How far the finger went, in points of the view.</param>
    public void DrawTrajectory(int area, Vector2 start, Vector2 drag)
    {
        if (area != -1) _currentArea = area;
        var velocity = CalculateVelocityFromDrag(_isBounceFromFloorMode, drag);
        var pull = GetPowerBarPullForVelocity(velocity);
        if (!isTrajectoryActive)
        {
            isTrajectoryActive = true;
            currentTrajectoryTime = _currentAimAssist = 0;
            _gameManager.powerBar.StartPull(start, pull);
        }
        (_lastStartPosition, _lastDragAmount) = (start, drag);
        _gameManager.powerBar.UpdatePull(pull);
        var dots = _gameManager.lineDotter;
        if (velocity.X >= 0)
        {
            // Away from the hoop nothing can be aimed at, and the last path is no longer true.
            dots.HideLineDotter();
            _gameManager.aimGuide.ForgetAim();
            _gameManager.arrowRenderer.IsOn = false;
            return;
        }
        var length = FindShownLength();
        var duration = MathF.Abs(velocity.Y / Gravity) * length;
        var endX = dots.DisplayTrajectory(_isBounceFromFloorMode, start, velocity, duration, currentTrajectoryTime, failTime: 0);
        if (_gameManager.aimGuide.IsShowing())
        {
            var failTime = _gameManager.aimGuide.UpdateForCurrentUserAim(start, velocity, _gameManager.worldSimulation.basketPost, endX);
            dots.DisplayTrajectory(bounceMode: false, start, velocity, duration, currentTrajectoryTime, failTime);
        }
        DrawArrow(start, velocity);
    }

    /// <summary>Ends the aim. After a throw its dots stay until the ball has passed them.</summary>
    public void HideTrajectory(bool ballThrown)
    {
        _gameManager.arrowRenderer.IsOn = false;
        _gameManager.powerBar.BallThrown();
        isTrajectoryActive = false;
        if (ballThrown) _gameManager.lineDotter.DidThrow();
        else _gameManager.lineDotter.HideLineDotter();
    }

    /// <summary>The throw that a drag makes.</summary>
    /// <param name="towardsGround">Whether the ball must bounce off the floor first.</param>
    /// <param name="drag">How far the finger went, in points of the view.</param>
    public Vector2 CalculateVelocityFromDrag(bool towardsGround, Vector2 drag)
    {
        var velocity = drag * (SpeedPerPoint * _trajectoryReverseMultiplier);
        velocity += towardsGround ? _aimConfig.startUpVelocity * new Vector2(1, -1) : _aimConfig.startUpVelocity;
        if (towardsGround)
        {
            velocity.Y = MathF.Min(velocity.Y, -0.25f * MathF.Abs(velocity.X));
            velocity *= _currentArea switch
            {
                1 => _onePointerBounceFromFloorMult,
                2 => _twoPointerBounceFromFloorMult,
                3 => _threePointerBounceFromFloorMult,
                _ => 1,
            };
        }
        var speed = velocity.Length();
        return speed > 0 ? velocity * (Math.Clamp(speed, _aimConfig.minVelocityLimit, _aimConfig.maxVelocityLimit) / speed) : velocity;
    }

    /// <summary>How far back the grip is pulled for a throw.</summary>
    public Vector2 GetPowerBarPullForVelocity(Vector2 velocity)
    {
        var speed = velocity.Length();
        if (speed == 0) return Vector2.Zero;
        var power = Math.Clamp(
            (speed - _aimConfig.minVelocityMagnitude) / (_aimConfig.maxVelocityMagnitude - _aimConfig.minVelocityMagnitude), 0, 1);
        return velocity * (-float.Lerp(_aimConfig.minPowerBarLength, _aimConfig.maxPowerBarLength, power) / speed);
    }

    /// <summary>How far a drag goes that throws with this velocity, in the world and on the screen.</summary>
    public Vector2 GetDragAmountForVelocity(Vector2 velocity, out Vector2 screenDrag)
    {
        var points = (velocity - _aimConfig.startUpVelocity) / SpeedPerPoint;
        screenDrag = points * _trajectoryReverseMultiplier;
        return points * DesignSheet.UnitsPerPoint;
    }

    public void SwitchToGreenTrajectoryColor(bool isGreen) => _gameManager.lineDotter.SwitchToGreenTrajectoryColor(isGreen);

    public void StartBounceFromFloorMode(float onePointerMult, float twoPointerMult, float threePointerMult)
    {
        (_onePointerBounceFromFloorMult, _twoPointerBounceFromFloorMult, _threePointerBounceFromFloorMult) =
            (onePointerMult, twoPointerMult, threePointerMult);
        _isBounceFromFloorMode = true;
    }

    public void EndBounceFromFloorMode() => _isBounceFromFloorMode = false;

    /// <summary>Where the aimed ball will meet the floor.</summary>
    public float GetBounceTargetX() => _gameManager.lineDotter.bounceFromFloorPos.X;

    float SpeedPerPoint => RGDevice.GetDragNormalizerMult() * RimvaleGameConstants.baseVelocityMult * _aimConfig.dragMultiplier;

    /// <summary>The length of the path with what the cards in play make of it.</summary>
    float FindShownLength()
    {
        var longest = _maxArcLength;
        foreach (var effect in _gameManager.gsm.LocalPlayerState.effects) longest *= effect.AimLength;
        longest = MathF.Max(longest, 0.001f);
        var length = MathF.Min(_baseTrajectory, longest);
        _currentAimAssist = MathF.Min(_currentAimAssist, longest - length);
        return length + _currentAimAssist;
    }

    void DrawArrow(Vector2 start, Vector2 velocity)
    {
        var arrow = _gameManager.arrowRenderer;
        arrow.IsOn = _aimConfig.showForceArrow;
        if (!arrow.IsOn) return;
        arrow.Width = velocity.Length() * ArrowWidth;
        arrow.Points.Clear();
        for (var i = 0; i < ArrowPoints; i++) arrow.Points.Add(start + PlaceAfter(i * ArrowStep, velocity));
    }

    /// <summary>How far a ball gets in some game seconds.</summary>
    public static Vector2 PlaceAfter(float time, Vector2 velocity) => velocity * time - new Vector2(0, Gravity / 2 * time * time);
}
