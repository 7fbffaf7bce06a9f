namespace Rimvale.Match;

/// <summary>
/// The animation that teaches throwing: a hand repeatedly shows the drag with which the waiting ball goes in. In some lessons, the aim
/// turns green when the player drags like this.
/// </summary>
public sealed class DragTutorial : Component
{
    // In match seconds.
    const float PauseOfHand = 0.75f;
    const float WayOfHand = 1;

    /// <summary>The distance between the slingshot's bands and the arrow beside them, in world units.</summary>
    const float ArrowAside = 1.03f;

    /// <summary>Only a configured reticle scale above this is used. Otherwise, the pictures keep their own size.</summary>
    const float SmallestReticle = 0.2f;

    static readonly Color Green = Color.FromHex("#3DCB6C");

    GameManager _gameManager = null!;
    Vector2 _fromPos;
    Vector2 _toPos;
    Vector2 _idealScreenDrag;
    bool _wasInGreenZone;
    Routine? _hand;
    RGBall? _ball;

    public required Sprite dragCircle { get; init; }
    public required Sprite dragReticle { get; init; }
    public required Sprite dragHand { get; init; }

    /// <summary>The arrow that grows with the drag.</summary>
    public required Sprite DragArrow { get; init; }

    /// <summary>The ring that spreads from the finger when it touches the screen.</summary>
    public required Sprite TouchRing { get; init; }

    public bool isPlayingDragTutorial { get; private set; }

    /// <summary>Whether the aim snaps to the taught shot when the drag is close to it.</summary>
    public bool snapIntoPositon => Guide.snapIntoPosition;

    AimGuideConfig Guide => _gameManager.aimGuideConfig;

    /// <summary>Whether this is the throwing lesson. In this lesson, the hand also draws the aim.</summary>
    bool IsLesson => _gameManager.ShouldUseTutorialLayerForBallAndTrajectory();

    public static DragTutorial Build(SceneObject scene)
    {
        var it = scene.Add("DragTutorial");
        // In front of everything on the court.
        it.Depth = -5;
        return it.Add(new DragTutorial
        {
            dragCircle = Add("Circle", "match/aim-target"),
            dragReticle = Add("Reticle", "match/hand-ring"),
            DragArrow = Add("Arrow", "tutorial/pull-arrow"),
            TouchRing = Add("Touch", "match/hand-ring"),
            dragHand = Add("Hand", "match/hand"),
        });

        Sprite Add(string name, string picture)
        {
            var part = it.Add(name);
            part.IsOn = false;
            return part.Add(new Sprite { Picture = it.Host.Art[picture] });
        }
    }

    public void Init(GameManager gameManager) => _gameManager = gameManager;

    /// <summary>Starts the animation for a ball.</summary>
    /// <param name="from">Where the hand begins to drag.</param>
    /// <param name="to">Where the hand ends the drag.</param>
    /// <param name="idealScreenDrag">The drag that takes the ball into the hoop, in points of the view.</param>
    /// <param name="ball">The ball.</param>
    public void StartDragTutorial(Vector2 from, Vector2 to, Vector2 idealScreenDrag, RGBall ball)
    {
        (_fromPos, _toPos, _idealScreenDrag) = (from, to, idealScreenDrag);
        _ball = ball;
        isPlayingDragTutorial = true;
        _wasInGreenZone = false;
        GamePlayUtils.SetSortingLayer(Object, isTutorial: IsLesson);
        if (_gameManager.aimConfig.dragReticleScale is > SmallestReticle and var scale)
            dragCircle.Object.Scale = dragReticle.Object.Scale = new(scale);
        if (Guide.showTutorialHand) BeginHand();

        var trajectory = _gameManager.trajectoryHelper;
        var velocity = trajectory.CalculateVelocityFromDrag(towardsGround: false, idealScreenDrag);
        var place = ball.Object.WorldPosition;
        PlaceTarget(_gameManager.aimConfig.usePowerBar ? place + trajectory.GetPowerBarPullForVelocity(velocity) : to);
        Paint(isGreen: false);
        _gameManager.aimGuide.ShowAimGuide(place, velocity);
    }

    public void EndDragTutorial()
    {
        if (!isPlayingDragTutorial) return;
        isPlayingDragTutorial = false;
        ShowTarget(false);
        Paint(isGreen: false);
        StopHand();
        _gameManager.aimGuide.EndAimGuide();
    }

    public void BallThrown() => EndDragTutorial();

    public void DragCompletedOrCancelled() => EndDragTutorial();

    public void UserTouchStarted(Vector2 position)
    {
        if (!isPlayingDragTutorial) return;
        // The drag's shape is what counts, not where it begins.
        _toPos = position + _toPos - _fromPos;
        _fromPos = position;
        if (!_gameManager.aimConfig.usePowerBar) PlaceTarget(_toPos);
        StopHand();
        ShowTarget(Guide.showDragReticle);
    }

    /// <summary>Turns the aim green if the drag is close enough to the taught one, and returns whether it is.</summary>
    public bool UserTouchMovedToPos(Vector2 position)
    {
        if (!isPlayingDragTutorial) return false;
        var isGreen = Guide.showAimGuide && _gameManager.aimGuide.IsInGreenZone();
        if (Guide.showDragReticle)
        {
            // Allow a larger distance while the aim is green, so that it doesn't flicker.
            var reach = _wasInGreenZone ? MathF.Max(Guide.snapSensitivity, Guide.reticleSensitivityWhileGreen) : Guide.snapSensitivity;
            isGreen |= Vector2.Distance(position, _toPos) < reach;
            Paint(isGreen);
        }
        if (isGreen && !_wasInGreenZone)
        {
            var haptics = _gameManager.audioManager.hapticsConfig;
            _gameManager.audioManager.PlayHaptic(snapIntoPositon ? haptics.aimAssistSnap : haptics.aimAssistTurnGreenNoSnap);
        }
        return _wasInGreenZone = isGreen;
    }

    public Vector2 GetIdealScreenDrag() => _idealScreenDrag;

    void BeginHand()
    {
        StopHand();
        _hand = Run(MoveHand());
    }

    void StopHand()
    {
        if (_hand is { IsDone: false } && IsLesson) _gameManager.trajectoryHelper.HideTrajectory(ballThrown: false);
        _hand?.Stop();
        dragHand.Object.StopTweens();
        dragHand.Object.IsOn = TouchRing.Object.IsOn = DragArrow.Object.IsOn = false;
    }

    IEnumerator<Wait> MoveHand()
    {
        const float Pause = PauseOfHand * RimvaleConstants.timeScaleCorrection;
        var (hand, art) = (dragHand.Object, Host.Art);
        while (true)
        {
            hand.Position = _fromPos;
            hand.IsOn = true;
            dragHand.Picture = art["match/hand"];
            dragHand.Alpha = 0;
            dragHand.TweenAlpha(1, Pause / 2);
            yield return Wait.Seconds(Pause);

            dragHand.Picture = art["match/hand-pressed"];
            TouchRing.Object.Position = _fromPos;
            TouchRing.Object.Scale = new(0.4f);
            TouchRing.Object.IsOn = true;
            TouchRing.Alpha = 1;
            TouchRing.Object.TweenScale(1.4f, Pause / 2).Ease(Easing.OutQuad);
            TouchRing.TweenAlpha(0, Pause / 2);
            yield return Wait.For(hand.TweenNumber(0, 1, WayOfHand * RimvaleConstants.timeScaleCorrection, Pull).Ease(Easing.InOutQuad));
            yield return Wait.Seconds(Pause / 2);
            if (IsLesson) _gameManager.trajectoryHelper.HideTrajectory(ballThrown: false);
            DragArrow.Object.IsOn = false;

            dragHand.Picture = art["match/hand"];
            yield return Wait.For(dragHand.TweenAlpha(0, Pause / 2));
        }
    }

    /// <summary>Shows the hand and the aim at a fraction of the drag, from 0 to 1.</summary>
    void Pull(float part)
    {
        dragHand.Object.Position = Vector2.Lerp(_fromPos, _toPos, part);
        if (!IsLesson || _ball.IfAlive() is not { isThrown: false } ball) return;
        var place = ball.Object.WorldPosition;
        _gameManager.trajectoryHelper.DrawTrajectory(ball.baseScore, place, _idealScreenDrag * part);

        var way = Vector2.Normalize(_toPos - _fromPos);
        var arrow = DragArrow.Object;
        arrow.Position = place + new Vector2(-way.Y, way.X) * ArrowAside;
        arrow.Rotation = float.RadiansToDegrees(MathF.Atan2(way.Y, way.X));
        arrow.Scale = new(part);
        arrow.IsOn = true;
    }

    void PlaceTarget(Vector2 place) => dragCircle.Object.Position = dragReticle.Object.Position = place;

    void ShowTarget(bool isOn) => dragCircle.Object.IsOn = dragReticle.Object.IsOn = isOn;

    void Paint(bool isGreen)
    {
        dragCircle.Color = dragReticle.Color = isGreen ? Green : Color.White;
        _gameManager.SwitchToGreenTrajectoryColor(isGreen);
    }
}
