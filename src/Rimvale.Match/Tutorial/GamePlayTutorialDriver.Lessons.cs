/*
 * Turns the showItem of a step into changes on screen, and reacts to balls, the start of play and
 * the first clean shot. LoadStep calls Show before it prepares the step's goal, so currentStep is
 * already set when Show runs. Ball events then end a step, either at once through MoveToNextStep
 * or later through _passStepAfter, which OnFrame counts down. The explanation of a clean shot cuts
 * into this sequence: it pauses the match, and a move requested meanwhile waits until the player
 * taps.
 */
namespace Rimvale.Match;

// The actions of the steps in a tutorial script.
public sealed partial class GamePlayTutorialDriver
{
    const string ScorePointsToWin = "ftue_scorepointstowin";

    // Real seconds.
    const float BeforeCountdown = 0.4f;

    /// <summary>How long the player's very first basket is celebrated before the coach goes on.</summary>
    const float FirstBasketTime = 1.3f;

    /// <summary>The minimum time left in a timed match to explain something, in match seconds.</summary>
    const float MinTimeForLesson = 0.75f;

    /// <summary>
    /// If the player is fewer points than this away from the winning score, the winning score is raised to a multiple of this number.
    /// </summary>
    const int GoalStep = 5;

    // The sizes of parts of the HUD, in points.
    static readonly Vector2 ScoreSize = new(232, 126);
    static readonly Vector2 ClockSize = new(152, 152);
    static readonly Vector2 BoardSize = new(490, 152);
    const float LockHeight = 30;

    /// <summary>
    /// While this is true, MoveToNextStep only stores its result in _moveAfterCleanShot, and a tap
    /// ends the explanation instead of the step.
    /// </summary>
    bool _showingCleanShotStep;
    /// <summary>
    /// The result of the move that was held back, or null if no step ended during the explanation.
    /// </summary>
    bool? _moveAfterCleanShot;
    bool _didUpdateWinningScore;
    bool _showsTugOfWar;
    bool _slingshotInstructionDisabled;
    /// <summary>
    /// Not the same as stopped match time: BeginTutorial stops the time without setting this, so
    /// the throwing lesson still shows the ball above the dark layer.
    /// </summary>
    bool _isPaused;
    bool _hadFirstBasket;

    public void PauseGame()
    {
        StopMatchTime();
        // ShouldUseTutorialLayerForBallAndTrajectory depends on this flag, so it has to change
        // before the ball layers are updated.
        _isPaused = true;
        _gameManager.UpdateBallLayerStatus();
        _gameManager.TutorialGameWillPause();
    }

    public void ResumeGame()
    {
        ResumeMatchTime();
        _isPaused = false;
        _gameManager.UpdateBallLayerStatus();
        _gameManager.TutorialGameWillResume();
    }

    public void BallThrown(RGBall ball)
    {
    }

    public void BallDidEnter(RGBall ball)
    {
        if (!ball.enemyBall && Goal == RGTutorialStepGoal.MakeShot)
        {
            // The goal stays MakeShot during the celebration. A second basket in that time
            // therefore takes the other branch and moves on at once, which also cancels the
            // countdown.
            if (tutorialType == TutorialType.SLINGSHOT && !_hadFirstBasket) CelebrateFirstBasket();
            else MoveToNextStep(true);
        }
        // MoveToNextStep may just have loaded a step that raised the winning score. The comparison
        // then uses the new score, and the target stays visible.
        if (currentTutorial.usePlayerScoreInsteadOfTimerToWin && _gsm.LocalPlayerState.score >= winningPlayerScore)
            _gameManager.hudManager.HideTargetScoreTextAnimated();
        ConsiderCleanShotStep(ball);
    }

    public void BallDidNotEnter(RGBall ball)
    {
        if (!ball.enemyBall && Goal == RGTutorialStepGoal.MakeShot) MakeBall(currentStep!);
    }

    void CelebrateFirstBasket()
    {
        _hadFirstBasket = true;
        _textHelper.TextBarDisappear();
        _textHelper.FadeOutBlackLayer();
        _gameManager.effectsManager.CelebrateFirstBasket();
        _gameManager.Voices.CelebrateFirstBasket();
        // OnFrame takes at most LongestFrame off per frame, so 1.3 seconds last for at least three
        // frames, even if the game stutters.
        _passStepAfter = FirstBasketTime;
    }

    void MakeBall(TutorialStep step)
    {
        // A ball that is already there is kept, so a step can ask for one without creating a
        // second.
        if (_gameManager.worldSimulation.ball is null)
            _gameManager.ballHelper.ForceMakeBall(0.01f, step.gpa.pointZone, step.objectPosition, _gameManager.Own);
    }

    void Show(RGTutorialShowItem item)
    {
        var hud = _gameManager.hudManager;
        // The tug-of-war display stays up only while consecutive steps ask for it.
        if (_showsTugOfWar && item != RGTutorialShowItem.DisplayTugOfWarTutorial)
        {
            _showsTugOfWar = false;
            _textHelper.HideTugOfWar();
        }
        if (item == RGTutorialShowItem.ShowDragAnimation) _gameManager.BeginDragTutorialPossible();
        else _gameManager.TutorialNonDragAnimationStepWillLoad();

        switch (item)
        {
            case RGTutorialShowItem.ShowDragAnimation:
                _textHelper.FadeInBlackLayer([.. FindLights()]);
                break;
            case RGTutorialShowItem.DisplayTugOfWarTutorial:
                _showsTugOfWar = true;
                _textHelper.ShowTugOfWar();
                break;
            case RGTutorialShowItem.ShowScoreZones:
                _gameManager.courtPack.ShowPointAreaUI();
                hud.ShowPointAreas();
                break;
            case RGTutorialShowItem.ShowTargetWinningScore:
                hud.ShowTargetScoreText(Texts.GetTextWithOneParameter(ScorePointsToWin, winningPlayerScore));
                break;
            case RGTutorialShowItem.UpdateWinningScore: UpdateWinningScore(); break;
            case RGTutorialShowItem.CleanUpPracticeMode:
                CleanUpBalls();
                _slingshotInstructionDisabled = true;
                break;
            case RGTutorialShowItem.DisableSlingShotInstructionsPermanently: _slingshotInstructionDisabled = true; break;
            case RGTutorialShowItem.ShowLocalPlayerScore: ExplainScore(_gameManager.Own); break;
            case RGTutorialShowItem.ShowEnemyPlayerScore:
                hud.ShowEnemyScoreAndAvatar();
                ExplainScore(_gameManager.Opponent);
                break;
            case RGTutorialShowItem.ShowTimer:
                _textHelper.Explain((hud.tugOfWarBar is { Object.IsOn: true } bar ? bar.timer : hud.scoreBoardTimer!).Face, ClockSize);
                break;
            case RGTutorialShowItem.ShowWholeScoreBoard: _textHelper.Explain(hud.scoreBoardTimer!.Face, BoardSize); break;
            case RGTutorialShowItem.ShowUserCard:
                // A card that was already played may have left the hand, so the last one played is
                // the fallback. With neither, nothing is explained and the dark layer stays as it
                // was.
                if ((LocalHand.Cards.FirstOrDefault() ?? _activatedLocalCard.IfAlive()) is { } own) ExplainCard(own);
                break;
            case RGTutorialShowItem.ShowEnemyCardSlotOne:
                // Here a card in play comes before the cards in the hand, the reverse of the
                // player's own case.
                if ((_gsm.EnemyPlayerState.activeCards.FirstOrDefault() ?? EnemyHand.Cards.FirstOrDefault()) is { } other)
                    ExplainCard(other);
                break;
            default: _textHelper.FadeOutBlackLayer(); break;
        }
    }

    void ExplainScore(MatchSide side) => _textHelper.Explain(side.Plate.Object.Children[0], ScoreSize);

    void ExplainCard(Card card) =>
        _textHelper.Explain(card.Object, CardLook.Size * card.Object.Scale,
            above: card is { isEnemyCard: false, locked: true } ? LockHeight : 0);

    /// <summary>Returns the positions that the player needs to see in order to throw: the hoop and the ball.</summary>
    IEnumerable<Vector2> FindLights()
    {
        yield return _gameManager.worldSimulation.basketPost.GetHoopMiddlePosition();
        if (currentStep is { objectPosition: var ball }) yield return ball;
    }

    /// <summary>Starts the match itself, after a countdown.</summary>
    IEnumerator<Wait> BeginTimer()
    {
        // Prepare doesn't wait for this routine: the script goes on to the next step meanwhile.
        // The match must have handed over _countdown and _begin before the countdown starts and
        // ends.
        yield return Wait.RealSeconds(BeforeCountdown);
        ResumeMatchTime();
        _gameManager.ballHelper.overrideBallCycleFromOutside = false;
        _countdown!.AllowTimerToFade();
        _countdown.StartTimer(null, () =>
        {
            _gsm.playerInputEnabled = true;
            _begin!();
        });
        // Setting this doesn't call UpdateInput, so it doesn't enable throws by itself. The
        // countdown's callback does.
        playingGame = true;
    }

    // The explanation of the first clean shot.

    void ConsiderCleanShotStep(RGBall ball)
    {
        // A shot counts as clean if the player's ball touched neither post nor wood.
        if (!currentTutorial.showCleanShotTextWhenCleanShot || ball.enemyBall || ball.didTouchPost || ball.didTouchWood) return;
        // There is no point in explaining when play is about to end. In a timed match, 0.6 seconds
        // left is too late. Matches without a clock skip that test, because their negative time
        // left would always fail it.
        var isTooLate = _gsm.IsGameEnding()
            || (currentTutorial.usePlayerScoreInsteadOfTimerToWin ? _gsm.LocalPlayerState.score >= winningPlayerScore
                : !_gsm.nonTimerGame && _gsm.GetTimeLeft() < MinTimeForLesson);
        // The adapter is asked last, so a shot that comes too late doesn't reach it.
        if (isTooLate || !_gameManager.metaGameAdapter.TryBeginCleanShotLesson()) return;
        PauseGame();
        _showingCleanShotStep = true;
        // Restarts the wait for the tap hint, which OnFrame shows after HintAfter seconds.
        _lastTapTime = Clock.RealNow;
        _textHelper.FadeInBlackLayer(_gameManager.worldSimulation.basketPost.GetHoopMiddlePosition());
        _textHelper.Say("ftue_cleanshot");
    }

    void EndCleanShotStep()
    {
        // Must be cleared before MoveToNextStep below, which would otherwise store the result
        // again and leave the script where it is.
        _showingCleanShotStep = false;
        ResumeGame();
        _textHelper.FadeOutBlackLayer();
        _textHelper.TextBarDisappear();
        // Stopping the time hid the clean shot effects, so the effect is played now that time runs
        // again.
        _gameManager.effectsManager.PlayCleanShotEffect(_gameManager.Own);
        if (_moveAfterCleanShot is not { } success) return;
        _moveAfterCleanShot = null;
        MoveToNextStep(success);
    }

    /// <summary>Raises the winning score if the player has nearly reached it. This happens only once.</summary>
    void UpdateWinningScore()
    {
        var score = _gsm.LocalPlayerState.score;
        // The flag is set only when the score is really raised, so a call that comes too early
        // leaves the chance to a later step.
        if (_didUpdateWinningScore || score <= winningPlayerScore - GoalStep) return;
        _didUpdateWinningScore = true;
        // Rounds the score up to a multiple of 5 and adds 5, which leaves 5 to 9 points to go.
        // With a winning score of 10, a score of 5 changes nothing, 6 gives 15 / 5 * 5 = 15, and
        // 11 gives 20 / 5 * 5 = 20.
        winningPlayerScore = (score + 2 * GoalStep - 1) / GoalStep * GoalStep;
        _gsm.SetPlayerScoreToWin(winningPlayerScore);
    }

    /// <summary>Returns whether the player neither drags a ball nor has one in the air.</summary>
    bool IsGamePlayClean() => _gsm.LocalPlayerState.numBallsInTheAir == 0 && !_gameManager.inputHelper.GetIsDragging();

    void CleanUpBalls()
    {
        // Generation is stopped before the balls are removed. Either side may have no ball at this
        // moment.
        _gameManager.ballHelper.StopBallGeneration();
        _gameManager.worldSimulation.ball?.RemoveFromScene(isAnimated: false);
        _gameManager.enemyWorldSimulation.ball?.RemoveFromScene(isAnimated: false);
    }
}
