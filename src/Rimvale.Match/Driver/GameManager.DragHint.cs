namespace Rimvale.Match;

// The hint that shows how to throw: a hand shows the drag with which the waiting ball goes in. It appears in lessons, for new players and
// after several misses in a row. In matches, it disappears when the player has scored.
public sealed partial class GameManager
{
    const float HoopAimHeight = 0.1f;
    const float FallHeightStep = 0.25f;
    const int MaxVelocityTries = 8;

    /// <summary>
    /// The minimum height from which the ball falls onto the hoop, in world units. From some spots, flatter throws don't clear the front of
    /// the rim.
    /// </summary>
    const float LowestFallHeight = 1;

    /// <summary>After this many baskets in a match, misses don't bring the hint back, except in lessons.</summary>
    const int HitsToEndHints = 3;

    /// <summary>The lowest position at which the hand is still visible, in world units.</summary>
    const float LowestHand = -5.2f;

    bool _isDragTutorialPossible;
    bool _beginDragTutorialAfterResume;
    int _missStreak;
    int _hitStreak;
    int _hits;

    /// <summary>Allows the hint. It appears when there is a ball to throw, and no card of the opponent is active.</summary>
    public void BeginDragTutorialPossible()
    {
        _isDragTutorialPossible = true;
        CheckBeginDragTutorial();
    }

    public void HideDragTutorial() => dragTutorial.EndDragTutorial();

    public void EndDragTutorial()
    {
        _isDragTutorialPossible = false;
        HideDragTutorial();
    }

    /// <summary>Called when the tutorial script moves on to a step that doesn't show the drag.</summary>
    public void TutorialNonDragAnimationStepWillLoad()
    {
        if (!aimGuideConfig.showSlingShotInstructionsEachTime) HideDragTutorial();
    }

    public void TutorialGameWillPause()
    {
        if (!_isDragTutorialPossible || !dragTutorial.isPlayingDragTutorial) return;
        HideDragTutorial();
        _beginDragTutorialAfterResume = true;
        _isDragTutorialPossible = false;
    }

    public void TutorialGameWillResume()
    {
        if (!_beginDragTutorialAfterResume) return;
        _beginDragTutorialAfterResume = false;
        BeginDragTutorialPossible();
    }

    /// <summary>
    /// Returns the velocity that takes a ball over a displacement. At its highest point, the ball is <paramref name="fallHeight"/> above
    /// the start or the target, whichever is higher.
    /// </summary>
    public static Vector2 CalculateIdealVelocity(float fallHeight, Vector2 displacement)
    {
        const float Gravity = RimvaleGameConstants.gravity;
        var rise = MathF.Max(displacement.Y, 0) + fallHeight;
        var up = MathF.Sqrt(2 * Gravity * rise);
        var fallTime = MathF.Sqrt(2 * (rise - displacement.Y) / Gravity);
        return new(displacement.X / (up / Gravity + fallTime), up);
    }

    /// <summary>Returns the velocity with which a ball bounces off the floor into the hoop.</summary>
    /// <param name="fallHeight">How far the ball falls onto the hoop after the bounce, in world units.</param>
    /// <param name="ball">The ball's position.</param>
    /// <param name="hoop">The hoop's position.</param>
    /// <param name="gravity">The downward acceleration.</param>
    /// <param name="wind">The acceleration to the right.</param>
    public static Vector2 CalculateBounceVelocity(float fallHeight, Vector2 ball, Vector2 hoop,
        float gravity = RimvaleGameConstants.gravity, float wind = 0)
    {
        var floor = CourtPack.GroundY + RGBall.Radius;
        var up = MathF.Sqrt(2 * gravity * (hoop.Y + fallHeight - floor));
        var atFloor = up / RGBall.FloorSpring;
        var down = MathF.Sqrt(MathF.Max(1, atFloor * atFloor - 2 * gravity * (ball.Y - floor)));
        var time = (atFloor - down) / gravity + up / gravity + MathF.Sqrt(2 * fallHeight / gravity);
        return new((hoop.X - ball.X) / time - wind * time / 2, -down);
    }

    void DragTutorialInit()
    {
        if (!aimGuideConfig.showSlingShotInstructionsAtStart) return;
        _hitStreak = 0;
        _missStreak = aimGuideConfig.numMissedForSlingShotInstructions;
        BeginDragTutorialPossible();
    }

    void CheckBeginDragTutorial()
    {
        if (!_isDragTutorialPossible || !gsm.playerInputEnabled || dragTutorial.isPlayingDragTutorial || inputHelper.GetIsDragging()
            || worldSimulation.ball is not { } ball || gsm.EnemyPlayerState.activeCards.Count > 0
            || tutorialDriver?.IsSlingShotInsturctionsDisabled() == true)
            return;

        var place = ball.Object.WorldPosition;
        var hoop = worldSimulation.basketPost.GetHoopMiddlePosition() + new Vector2(0, HoopAimHeight);
        var drag = trajectoryHelper.GetDragAmountForVelocity(FindVelocityToTeach(hoop - place), out var idealScreenDrag);
        // The hand starts at the ball, or above it if the drag would leave the screen at the bottom.
        var start = place with { Y = MathF.Max(place.Y, LowestHand + drag.Y) };
        dragTutorial.StartDragTutorial(start, start - drag, idealScreenDrag, ball);
    }

    /// <summary>Returns the velocity of a throw that is neither too steep nor too flat to be shown, if one can be found.</summary>
    Vector2 FindVelocityToTeach(Vector2 displacement)
    {
        var flattest = MathF.Tan(float.DegreesToRadians(aimGuideConfig.minAngle));
        var steepest = MathF.Tan(float.DegreesToRadians(aimGuideConfig.maxAngle));
        var fallHeight = float.Lerp(aimGuideConfig.minFallHeight, aimGuideConfig.maxFallHeight, Host.Random.NextSingle());
        for (var tries = 1; ; tries++)
        {
            var velocity = CalculateIdealVelocity(fallHeight, displacement);
            var steepness = MathF.Abs(velocity.Y / velocity.X);
            if (tries == MaxVelocityTries || (steepness >= flattest && steepness <= steepest)) return velocity;
            fallHeight = MathF.Max(LowestFallHeight, fallHeight + (steepness > steepest ? -FallHeightStep : FallHeightStep));
        }
    }

    void DragTutorialBallThrown(RGBall ball)
    {
        if (!ball.enemyBall) dragTutorial.BallThrown();
    }

    void DragTutorialBallDidEnter(RGBall ball)
    {
        if (ball.enemyBall) return;
        _missStreak = 0;
        _hitStreak++;
        _hits++;
        if (!aimGuideConfig.showSlingShotInstructionsEachTime && _hitStreak >= aimGuideConfig.numHitsToDismissSlingShotInstructions)
            EndDragTutorial();
    }

    void DragTutorialBallDidNotEnter(RGBall ball)
    {
        if (ball.enemyBall) return;
        _hitStreak = 0;
        _missStreak++;
        if (aimGuideConfig.showSlingShotInstructionsEachTime
            || (aimGuideConfig.showSlingShotInstructionsAfterMisses && _missStreak >= aimGuideConfig.numMissedForSlingShotInstructions
                // Lessons have no time limit, so the hint always comes back.
                && (_hits < HitsToEndHints || tutorialDriver is not null)))
            BeginDragTutorialPossible();
    }
}
