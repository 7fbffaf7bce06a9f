namespace Rimvale.Match;

// The settings that the match reads from the tutorial script.
public sealed partial class GamePlayTutorialDriver
{
    /// <summary>
    /// If a lesson lets the opponent choose when to play cards, they only do so while the player is aiming or has a ball in the air. This
    /// rule ends when fewer match seconds than this are left. Lessons have no clock, and their time left is negative: it gets there after
    /// 100 match seconds.
    /// </summary>
    const float Never = -100;

    const int FirstOpponentsBarScore = 1000;

    GameStartTimer? _countdown;
    Action? _begin;
    float _playTime;

    /// <summary>
    /// Gives the countdown to the script, which starts it. Always returns true, so that the match doesn't start it as well.
    /// </summary>
    public bool IsBeginTimerDisabled(GameStartTimer countdown)
    {
        _countdown = countdown;
        return true;
    }

    /// <summary>
    /// Stores the callback that begins play, and returns whether the script will call it. In the throwing lesson, the match calls it
    /// instead.
    /// </summary>
    public bool ShouldDelayBeginGame(Action begin)
    {
        _begin = begin;
        return tutorialType != TutorialType.SLINGSHOT;
    }

    public bool GetUsePlayerScoreInsteadOfTimerToWin() => currentTutorial.usePlayerScoreInsteadOfTimerToWin;

    public int GetPlayerScoreToWin() => winningPlayerScore;

    /// <summary>
    /// Returns whether the ball and its path are shown above the dark layer. In the throwing lesson, only the ball, its path and the hoop
    /// are visible.
    /// </summary>
    public bool ShouldUseTutorialLayerForBallAndTrajectory() => tutorialType == TutorialType.SLINGSHOT && !_isPaused;

    public bool IsSlingShotInsturctionsDisabled() => _slingshotInstructionDisabled;

    public bool AreCleanShotAnimationsDisabled() => currentTutorial.cleanShotAnimationsDisabled;

    /// <summary>
    /// Returns the maximum length of the aiming line, as a multiple of the time to the path's highest point. With 0 or less, the ball's own
    /// maximum is used.
    /// </summary>
    public float GetOverrideMaxArcLength()
    {
        var values = _gameManager.metaGameAdapter.GetMasterValues();
        return tutorialType switch
        {
            TutorialType.SLINGSHOT => values.slingShotArcLengthOverride,
            TutorialType.FIRST_OPPONENT => values.firstOpponentArcLengthOverride,
            TutorialType.POWER_CARD => values.powerCardArcLengthOverride,
            _ => -1,
        };
    }

    /// <summary>Returns the cooldown that the script sets for the local cards, in match seconds, or a negative number for none.</summary>
    public float GetForceLocalPlayerCardCooldown() => currentTutorial.forceLocalPlayerCardCooldown;

    /// <summary>Returns the points on the tug-of-war bar that unlock the local cards, or -1.</summary>
    public int GetCardUnlockScore() => currentTutorial.cardUnlockScore;

    /// <summary>
    /// Returns the points on the tug-of-war bar that win the match, or null if the script doesn't set them. They are shown from the first
    /// frame on.
    /// </summary>
    public int? GetWinningBarScore() =>
        tutorialType == TutorialType.FIRST_OPPONENT ? FirstOpponentsBarScore
        : currentTutorial.steps.FirstOrDefault(static step => step.gpa.stepGoal == RGTutorialStepGoal.SetupTugOfWarBar)?.gpa.score;

    public float GetBotScorePerSecond() => currentTutorial.botScorePerSecond;

    public int GetHardLimitBotScore() => currentTutorial.hardLimitBotScore;

    public bool IsBotCardPlayingDisabled() => currentTutorial.dontLetBotPlayCards;

    public bool DoesPreferBotNotPlayCard() => IsGamePlayClean();

    public float ShouldForceBotCardEvenIfUnlockedAfterSecondsLeft() => Never;

    /// <summary>Always true: leaving the game for a while has no consequences in a lesson.</summary>
    public bool ShouldIgnoreInterruptions() => true;

    /// <summary>Returns how long the lesson has been played, in real seconds.</summary>
    public float GetPlayTimeForAnalytics() => _playTime;

    LocalizationManager Texts => LocalizationManager.Of(Host);

    /// <summary>Returns the number for the placeholder in a step's text, if there is one.</summary>
    float? NumberFor(string textSwap) => textSwap switch
    {
        RGGamePlayTutorial.TEXT_SWAP_WINNING_SCORE => winningPlayerScore,
        RGGamePlayTutorial.TEXT_SWAP_CARD_UNLOCK_SCORE => GetCardUnlockScore(),
        RGGamePlayTutorial.TEXT_SWAP_DURATION => currentTutorial.duration,
        _ => null,
    };
}
