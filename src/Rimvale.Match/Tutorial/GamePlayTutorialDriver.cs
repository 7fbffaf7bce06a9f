namespace Rimvale.Match;

/// <summary>
/// The driver of a scripted match. It goes through the steps of the tutorial script: it shows each step, changes the match as the step
/// requires, and waits until the step's goal is reached. The match reads settings from this class and reports events to it: see the class's
/// other files.
/// </summary>
public sealed partial class GamePlayTutorialDriver : Component
{
    // Real seconds.
    const float FirstStepAfter = 0.5f;
    const float UsualTapDelay = 0.65f;
    const float HintAfter = 3;
    const float LongestCleanUp = 3;
    const float LongestFrame = 0.5f;

    GameManager _gameManager = null!;
    GameStateManager _gsm = null!;
    GamePlayTutorialTextHelper _textHelper = null!;
    IDisposable? _standstill;
    double _lastTapTime;
    double _cleanUpSince = -1;
    float _passStepAfter = -1;
    int _scoreTarget = -1;
    bool _endsMatchAsWin;
    bool _didTutorialEnd;

    public RGGamePlayTutorial currentTutorial { get; private set; } = null!;

    /// <summary>The current step, or null when the script has ended.</summary>
    public TutorialStep? currentStep { get; private set; }

    public TutorialType tutorialType => currentTutorial.tutorialType;

    /// <summary>The local player's score with which the lesson is won, unless the tug-of-war bar decides that.</summary>
    public int winningPlayerScore { get; private set; }

    /// <summary>Whether the match itself is being played, not only practice throws.</summary>
    public bool playingGame { get; private set; }

    RGTutorialStepGoal Goal => currentStep?.gpa.stepGoal ?? default;

    public void Init(GameManager gameManager)
    {
        (_gameManager, _gsm) = (gameManager, gameManager.gsm);
        currentTutorial = gameManager.gameStartParameters.gamePlayTutorial!;
        winningPlayerScore = currentTutorial.winningPlayerScore;
        _textHelper = GamePlayTutorialTextHelper.Build(Object, gameManager);
        _lastTapTime = Clock.RealNow + 1.5;
        if (currentTutorial.dontLetGameEndUntilBeatBotStep) _gsm.TutorialAllowGameEnd(false);

        // Until the countdown, balls appear only if a step of the script creates them.
        gameManager.ballHelper.overrideBallCycleFromOutside = true;
        gameManager.ballHelper.disableBallLoadingAnim = tutorialType == TutorialType.SLINGSHOT;
        Listen(gameManager.touchInput.OnTouchStarted, OnTouchStart);
        ListenToCards();
    }

    /// <summary>Starts the script. Called when the match has loaded.</summary>
    public void BeginTutorial()
    {
        StopMatchTime();
        if (ShouldUseTutorialLayerForBallAndTrajectory()) _gameManager.worldSimulation.basketPost.hoopGroup.SwitchFrontRimToTutorialLayer();
        if (currentTutorial.steps is [var first, ..]) Run(Begin(first));

        IEnumerator<Wait> Begin(TutorialStep first)
        {
            yield return Wait.RealSeconds(FirstStepAfter);
            LoadStep(first);
        }
    }

    protected override void OnFrame()
    {
        _playTime += Clock.RealDelta;
        if (Host.Focus.Current is null && (Host.Input.WasPressed(Key.Enter) || Host.Input.WasPressed(Key.Space))) UserDidTap();
        if (_cleanUpSince >= 0)
        {
            if (!IsGamePlayClean() && Clock.RealNow - _cleanUpSince <= LongestCleanUp) return;
            _cleanUpSince = -1;
            if (_gameManager.inputHelper.GetIsDragging()) _gameManager.inputHelper.CancelCurrentDrag();
            LoadStep(currentStep!, isCourtClean: true);
        }
        if (Clock.RealNow - _lastTapTime > HintAfter && WaitsForTap) _textHelper.ShowTapToContinue();
        if (_passStepAfter <= 0) return;
        _passStepAfter -= MathF.Min(Clock.RealDelta, LongestFrame);
        if (_passStepAfter <= 0) MoveToNextStep(true);
    }

    bool WaitsForTap =>
        _showingCleanShotStep || currentStep is not null && Goal is RGTutorialStepGoal.TapToContinue or RGTutorialStepGoal.SetupTugOfWarBar;

    void LoadStep(TutorialStep step, bool isCourtClean = false)
    {
        currentStep = step;
        var additions = step.gpa;
        var rules = _gameManager.rules;
        if (additions.skipForAutoplay && rules.autoplayCards || additions.onlyForAutoPlay && !rules.autoplayCards
            || additions.onlyForSkillUnlock && !rules.skillUnlockForCards)
        {
            MoveToNextStep(true);
            return;
        }
        if (additions.waitForGamePlayCleanUp && !isCourtClean)
        {
            _cleanUpSince = Clock.RealNow;
            return;
        }

        Show(additions.showItem);
        var isOver = Prepare(step);
        _textHelper.UpdateTextForStep(step, NumberFor(additions.textSwap));
        if (isOver) MoveToNextStep(true);
    }

    /// <summary>Prepares the goal of a step.</summary>
    /// <returns>Whether there is nothing to wait for.</returns>
    bool Prepare(TutorialStep step)
    {
        var additions = step.gpa;
        UpdateInput();
        switch (additions.stepGoal)
        {
            case RGTutorialStepGoal.MakeShot or RGTutorialStepGoal.BallAppear:
                MakeBall(step);
                if (additions.stepGoal == RGTutorialStepGoal.MakeShot) ResumeMatchTime();
                return false;
            case RGTutorialStepGoal.GameBeginTimer:
                Run(BeginTimer());
                return true;
            case RGTutorialStepGoal.ScoreChallenge:
                _scoreTarget = additions.score;
                return false;
            case RGTutorialStepGoal.BeatBot:
                _gsm.TutorialAllowGameEnd(true);
                return false;
            case RGTutorialStepGoal.WaitTime:
                _passStepAfter = MathF.Max(additions.time, 0.1f);
                return false;
            case RGTutorialStepGoal.SetupTugOfWarBar:
                winningPlayerScore = additions.score;
                _gameManager.hudManager.tugOfWarBar?.SetWinningAndInitialScores(additions.score, additions.score / 2);
                return false;
            case RGTutorialStepGoal.PauseGame:
                PauseGame();
                return true;
            case RGTutorialStepGoal.ResumeGame:
                ResumeGame();
                return true;
            case RGTutorialStepGoal.SkillUnlockCard: return !WaitForUnlock(step);
            case RGTutorialStepGoal.ActivateCard: return !OfferCard();
            case RGTutorialStepGoal.OpponentPlayCard: return !LetOpponentPlayCard();
            case RGTutorialStepGoal.WaitForOpponentCardDeactivate: return _gsm.EnemyPlayerState.activeCards.Count == 0;
            case RGTutorialStepGoal.OpenTutorialBox:
                OpenBox(step);
                return false;
            default: return additions.stepGoal != RGTutorialStepGoal.TapToContinue;
        }
    }

    /// <summary>Moves on to the next step. After a failure, this can be a different one.</summary>
    void MoveToNextStep(bool success)
    {
        if (_showingCleanShotStep)
        {
            // The explanation of the clean shot interrupts the script. Move on after it.
            _moveAfterCleanShot = success;
            return;
        }
        _passStepAfter = -1;
        _textHelper.HideTapToContinue();
        if (_cleanUpSince >= 0) return;
        if (_endsMatchAsWin && currentStep is null or { nextStepID: < 0 })
        {
            _didTutorialEnd = true;
            _gsm.HandleGameOverWithWinAfterTutorial();
            _textHelper.TextBarDisappear();
        }
        if (currentStep is not { } done) return;

        currentStep = _gameManager.metaGameAdapter.TutorialStepCompleted(tutorialType, done, currentTutorial.steps, success);
        _lastTapTime = Math.Max(_lastTapTime, Clock.RealNow);
        if (currentStep is { } next) LoadStep(next);
    }

    /// <summary>Called when play has ended and all balls and cards have their results.</summary>
    /// <returns>Whether the script decides what follows, so that the caller mustn't end the match.</returns>
    public bool TimeUpWithLocalScore(int localScore)
    {
        playingGame = false;
        var hasWon = localScore > _gsm.EnemyPlayerState.score;
        if (tutorialType == TutorialType.POWER_CARD) return End(true, endsMatch: true);
        switch (Goal)
        {
            case RGTutorialStepGoal.ScoreChallenge: return End(localScore >= _scoreTarget, endsMatch: false);
            case RGTutorialStepGoal.BeatBot: return End(hasWon, endsMatch: tutorialType == TutorialType.FIRST_OPPONENT);
        }
        if (hasWon || currentStep is null) return false;
        if (currentStep.alternativeStepID >= 0) return End(false, endsMatch: false);
        CleanUpBalls();
        return true;

        bool End(bool success, bool endsMatch)
        {
            _gsm.playerInputEnabled = _gsm.enemyInputEnabled = false;
            CleanUpBalls();
            _endsMatchAsWin = endsMatch && success;
            MoveToNextStep(success);
            return true;
        }
    }

    void OnTouchStart(RGTouchInput.TouchGesture touch)
    {
        if (!TapOnOfferedCard(touch)) UserDidTap();
    }

    void UserDidTap()
    {
        if (_showingCleanShotStep)
        {
            _lastTapTime = Clock.RealNow;
            EndCleanShotStep();
            return;
        }
        if (_didTutorialEnd || currentStep is not { } step) return;
        if (Clock.RealNow - _lastTapTime <= (step.gpa.tapDelay > 0 ? step.gpa.tapDelay : UsualTapDelay)) return;
        _lastTapTime = Clock.RealNow;
        if (WaitsForTap) MoveToNextStep(true);
    }

    // A lesson can stop the match, for example while the coach explains something. Until the match resumes, the player can't throw or play
    // cards.

    void StopMatchTime()
    {
        _standstill ??= DisposeAtEnd(Clock.Scale.Freeze());
        // The words about the last shot would stand still, too.
        _gameManager.effectsManager.HideCleanShotEffects();
        UpdateInput();
    }

    void ResumeMatchTime()
    {
        Release(_standstill);
        _standstill = null;
        UpdateInput();
    }

    void UpdateInput()
    {
        _gsm.playerInputEnabled = _standstill is null && (playingGame || Goal == RGTutorialStepGoal.MakeShot);
        if (!_gsm.playerInputEnabled && _gameManager.inputHelper.GetIsDragging()) _gameManager.inputHelper.CancelCurrentDrag();
    }
}
