namespace Rimvale.Match;

// Shows a new player how to shoot: a hand drags as far as the waiting ball needs to go in, until the player has scored.
public sealed partial class GameManager
{
    const float HoopAimHeight = 0.1f;
    const float FallHeightStep = 0.25f;
    const int MostVelocityTries = 8;

    /// <summary>Flatter throws don't get over the front of the rim from everywhere.</summary>
    const float LowestFallHeight = 1;

    /// <summary>Who has scored so often needs no hand, whatever goes wrong later.</summary>
    const int HitsOfOneWhoKnows = 3;

    /// <summary>The lowest place where the hand is still seen.</summary>
    const float LowestHand = -5.2f;

    bool _isDragTutorialPossible;
    bool _beginDragTutorialAfterResume;
    int _missStreak;
    int _hitStreak;
    int _hits;

    /// <summary>Lets the hint show as soon as there is a ball to throw.</summary>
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

    /// <summary>The script goes on to a step that shows no drag.</summary>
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

    /// <summary>The velocity that takes a ball over a displacement, falling from a height above the higher end.</summary>
    public static Vector2 CalculateIdealVelocity(float fallHeight, Vector2 displacement)
    {
        const float Gravity = RimvaleGameConstants.gravity;
        var rise = MathF.Max(displacement.Y, 0) + fallHeight;
        var up = MathF.Sqrt(2 * Gravity * rise);
        var fallTime = MathF.Sqrt(2 * (rise - displacement.Y) / Gravity);
        return new(displacement.X / (up / Gravity + fallTime), up);
    }

    /// <summary>The velocity that takes a ball into the hoop by way of the floor, from which it springs.</summary>
    /// <param name="fallHeight">How far it falls onto the hoop.</param>
    /// <param name="ball">Where it is.</param>
    /// <param name="hoop">Where it shall go.</param>
    /// <param name="gravity">What pulls at it.</param>
    /// <param name="wind">What pushes it to the right.</param>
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
        // The hand takes the ball, or starts above it where the way down would leave the screen.
        var start = place with { Y = MathF.Max(place.Y, LowestHand + drag.Y) };
        dragTutorial.StartDragTutorial(start, start - drag, idealScreenDrag, ball);
    }

    /// <summary>A throw that is neither too steep nor too flat to be shown, if there is one.</summary>
    Vector2 FindVelocityToTeach(Vector2 displacement)
    {
        var flattest = MathF.Tan(float.DegreesToRadians(aimGuideConfig.minAngle));
        var steepest = MathF.Tan(float.DegreesToRadians(aimGuideConfig.maxAngle));
        var fallHeight = float.Lerp(aimGuideConfig.minFallHeight, aimGuideConfig.maxFallHeight, Host.Random.NextSingle());
        for (var tries = 1; ; tries++)
        {
            var velocity = CalculateIdealVelocity(fallHeight, displacement);
            var steepness = MathF.Abs(velocity.Y / velocity.X);
            if (tries == MostVelocityTries || (steepness >= flattest && steepness <= steepest)) return velocity;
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
                // Lessons have no clock: they help until they are won.
                && (_hits < HitsOfOneWhoKnows || tutorialDriver is not null)))
            BeginDragTutorialPossible();
    }
}
