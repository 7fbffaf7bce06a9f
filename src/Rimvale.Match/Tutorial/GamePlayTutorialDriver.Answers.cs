namespace Rimvale.Match;

// What the match asks its script.
public sealed partial class GamePlayTutorialDriver
{
    /// <summary>Never: the match seconds left at which the opponent plays cards whatever the player does.</summary>
    const float Never = -100;

    const int FirstOpponentsBarScore = 1000;

    GameStartTimer? _countdown;
    Action? _begin;
    float _playTime;

    /// <summary>The script starts the countdown itself.</summary>
    public bool IsBeginTimerDisabled(GameStartTimer countdown)
    {
        _countdown = countdown;
        return true;
    }

    /// <summary>Where there is an opponent, the script begins play itself.</summary>
    public bool ShouldDelayBeginGame(Action begin)
    {
        _begin = begin;
        return tutorialType != TutorialType.SLINGSHOT;
    }

    public bool GetUsePlayerScoreInsteadOfTimerToWin() => currentTutorial.usePlayerScoreInsteadOfTimerToWin;

    public int GetPlayerScoreToWin() => winningPlayerScore;

    /// <summary>Who learns to throw sees nothing but ball, path and hoop.</summary>
    public bool ShouldUseTutorialLayerForBallAndTrajectory() => tutorialType == TutorialType.SLINGSHOT && !_isPaused;

    public bool IsSlingShotInsturctionsDisabled() => _slingshotInstructionDisabled;

    public bool AreCleanShotAnimationsDisabled() => currentTutorial.cleanShotAnimationsDisabled;

    /// <summary>How much of the aim is shown at most, in times to the highest point; 0 and less leave it to the ball.</summary>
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

    /// <summary>The cooldown in match seconds that the script forces on the local cards, or less than 0.</summary>
    public float GetForceLocalPlayerCardCooldown() => currentTutorial.forceLocalPlayerCardCooldown;

    /// <summary>The displayed points at which the local cards unlock, or -1.</summary>
    public int GetCardUnlockScore() => currentTutorial.cardUnlockScore;

    /// <summary>The displayed points that win the pull, if the script has its own: they stand there from the first picture on.</summary>
    public int? GetWinningBarScore() =>
        tutorialType == TutorialType.FIRST_OPPONENT ? FirstOpponentsBarScore
        : currentTutorial.steps.FirstOrDefault(static step => step.gpa.stepGoal == RGTutorialStepGoal.SetupTugOfWarBar)?.gpa.score;

    public float GetBotScorePerSecond() => currentTutorial.botScorePerSecond;

    public int GetHardLimitBotScore() => currentTutorial.hardLimitBotScore;

    public bool IsBotCardPlayingDisabled() => currentTutorial.dontLetBotPlayCards;

    public bool DoesPreferBotNotPlayCard() => IsGamePlayClean();

    public float ShouldForceBotCardEvenIfUnlockedAfterSecondsLeft() => Never;

    /// <summary>Who learns may look away.</summary>
    public bool ShouldIgnoreInterruptions() => true;

    /// <summary>How long the lesson has been played, in seconds.</summary>
    public float GetPlayTimeForAnalytics() => _playTime;

    LocalizationManager Texts => LocalizationManager.Of(Host);

    /// <summary>The number that a step's text holds.</summary>
    float? NumberFor(string textSwap) => textSwap switch
    {
        RGGamePlayTutorial.TEXT_SWAP_WINNING_SCORE => winningPlayerScore,
        RGGamePlayTutorial.TEXT_SWAP_CARD_UNLOCK_SCORE => GetCardUnlockScore(),
        RGGamePlayTutorial.TEXT_SWAP_DURATION => currentTutorial.duration,
        _ => null,
    };
}
