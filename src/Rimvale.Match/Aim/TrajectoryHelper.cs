namespace Rimvale.Match;

/// <summary>
/// The player's aim: turns drags into throws, and shows the pull and a dotted path that grows while the aim is held. The path ignores what
/// cards do to a flying ball.
/// </summary>
public sealed class TrajectoryHelper : Component
{
    const float Gravity = RimvaleGameConstants.gravity;

    // The force arrow: its number of points, the game seconds of flight between two of them, and its width per unit of speed.
    const int ArrowPoints = 50;
    const float ArrowStep = 0.004f;
    const float ArrowWidth = 0.06f;

    GameManager _gameManager = null!;
    AimConfig _aimConfig = null!;
    Vector2 _lastStartPosition;
    Vector2 _lastDragAmount;
    int _trajectoryReverseMultiplier = 1;

    // The length of the shown path at first, its maximum length, and the length that was added because the player held the aim. The unit is
    // the ball's time to its highest point.
    float _baseTrajectory;
    float _maxArcLength;
    float _currentAimAssist;

    /// <summary>How fast the path grows, per game second.</summary>
    float _aimAssistSpeed;
    /// <summary>How long the aim must be held before the path grows, in game seconds.</summary>
    float _aimAssistWaitTime;

    bool _isBounceFromFloorMode;
    float _onePointerBounceFromFloorMult = 1;
    float _twoPointerBounceFromFloorMult = 1;
    float _threePointerBounceFromFloorMult = 1;

    /// <summary>The zone of the aimed ball: 1, 2 or 3. It is -1 before the first aim.</summary>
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
        // With direction 1 the aim works like a slingshot: the ball flies opposite to the pull.
        _trajectoryReverseMultiplier = gameManager.metaGameAdapter.GetTrajectoryDirection() == 1 ? -1 : 1;
    }

    /// <summary>Applies what a tutorial script changes about the aim.</summary>
    public void AdditionalInitForTutorial(GamePlayTutorialDriver script)
    {
        if (script.ShouldUseTutorialLayerForBallAndTrajectory())
        {
            foreach (var part in (Component[])[_gameManager.arrowRenderer, _gameManager.powerBar, _gameManager.lineDotter])
                GamePlayUtils.SetSortingLayer(part.Object, isTutorial: true);
        }
        // A path whose length the script sets doesn't grow: all of it is visible at once.
        if (script.GetOverrideMaxArcLength() is > 0 and var length) _maxArcLength = _baseTrajectory = length;
    }

    public void UpdateWithDelta(float gameSeconds)
    {
        currentTrajectoryTime += gameSeconds;
        _currentAimAssist = MathF.Max(0, currentTrajectoryTime - _aimAssistWaitTime) * _aimAssistSpeed;
        if (isTrajectoryActive) DrawTrajectory(-1, _lastStartPosition, _lastDragAmount);
    }

    /// <summary>Shows the aim that belongs to a drag.</summary>
    /// <param name="area">The ball's zone, or -1 to keep the previous one.</param>
    /// <param name="start">Where the ball is.</param>
    /// <param name="drag">How far the finger has moved, in points of the view.</param>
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
            // This throw would go away from the hoop. Such a path isn't shown, and the previous one no longer applies.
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

    /// <summary>Ends the aim. After a throw, each dot stays until just before the ball reaches it.</summary>
    public void HideTrajectory(bool ballThrown)
    {
        _gameManager.arrowRenderer.IsOn = false;
        _gameManager.powerBar.BallThrown();
        isTrajectoryActive = false;
        if (ballThrown) _gameManager.lineDotter.DidThrow();
        else _gameManager.lineDotter.HideLineDotter();
    }

    /// <summary>Returns the velocity of the throw that a drag makes.</summary>
    /// <param name="towardsGround">Whether the ball must bounce off the floor first.</param>
    /// <param name="drag">How far the finger has moved, in points of the view.</param>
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

    /// <summary>Returns the offset from the ball to the grip for a throw, in world units.</summary>
    public Vector2 GetPowerBarPullForVelocity(Vector2 velocity)
    {
        var speed = velocity.Length();
        if (speed == 0) return Vector2.Zero;
        var power = Math.Clamp(
            (speed - _aimConfig.minVelocityMagnitude) / (_aimConfig.maxVelocityMagnitude - _aimConfig.minVelocityMagnitude), 0, 1);
        return velocity * (-float.Lerp(_aimConfig.minPowerBarLength, _aimConfig.maxPowerBarLength, power) / speed);
    }

    /// <summary>
    /// Returns the drag for a throw with this velocity, in world units and in the direction of the throw. screenDrag is the movement of the
    /// finger, in points of the view. With the slingshot, the finger moves in the opposite direction.
    /// </summary>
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

    /// <summary>Returns the X at which the aimed ball will hit the floor, while balls must bounce off it first.</summary>
    public float GetBounceTargetX() => _gameManager.lineDotter.bounceFromFloorPos.X;

    float SpeedPerPoint => RGDevice.GetDragNormalizerMult() * RimvaleGameConstants.baseVelocityMult * _aimConfig.dragMultiplier;

    /// <summary>Returns the current length of the path, including what cards change about it.</summary>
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

    /// <summary>Returns how far a thrown ball has moved after some game seconds.</summary>
    public static Vector2 PlaceAfter(float time, Vector2 velocity) => velocity * time - new Vector2(0, Gravity / 2 * time * time);
}
