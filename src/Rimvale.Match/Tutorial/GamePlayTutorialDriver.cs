namespace Rimvale.Match;

/// <summary>What a scripted match asks for.</summary>
public abstract class RGGamePlayTutorial
{
    public TutorialType tutorialType { get; set; }
    public string localBallId { get; set; } = "";
    public string enemyBallId { get; set; } = "";
    public bool singlePlayerGame { get; set; }
    public bool shouldInitiallyHideEnemyBasket { get; set; }

    /// <summary>Whether the court hides the numbers of its zones.</summary>
    public bool disablePointAreaDisplays { get; set; }

    // What the HUD leaves out.
    public bool hideHud { get; set; }
    public bool hideLocalCards { get; set; }
    public bool hideEnemyCards { get; set; }
    public bool hideLocalScore { get; set; }
    public bool hideEnemyScoreAndAvatar { get; set; }

    /// <summary>Whether the clock shows that it doesn't run.</summary>
    public bool useInfinityMode { get; set; }

    public abstract CourtSettings? GetCourtSettings();

    /// <summary>Match seconds. Below 0 the match's own duration holds.</summary>
    public abstract float GetDuration();

    public abstract List<string>? GetOverrideLocalCardIds();

    public abstract List<string>? GetOverrideEnemyCardIds();

    public abstract int GetOverridenTargetBotScore();
}

/// <summary>Runs the script of a scripted match. The match asks and tells it everything the script may want to change.</summary>
public abstract class GamePlayTutorialDriver : Component
{
    public TutorialType tutorialType { get; protected set; }

    /// <summary>The local score that the script plays for.</summary>
    public int winningPlayerScore { get; protected set; }

    public abstract void Init(GameManager gameManager);

    public abstract void SetBotPlayer(BotPlayer bot);

    public abstract void BeginTutorial();

    /// <summary>Whether the script starts the countdown itself.</summary>
    public abstract bool IsBeginTimerDisabled(GameStartTimer countdown);

    /// <summary>Whether the script begins play itself, by the action.</summary>
    public abstract bool ShouldDelayBeginGame(Action begin);

    public abstract void BallThrown(RGBall ball);

    public abstract void BallDidEnter(RGBall ball);

    public abstract void BallDidNotEnter(RGBall ball);

    /// <summary>Whether the script goes on in place of the match's end.</summary>
    public abstract bool TimeUpWithLocalScore(int localScore);

    public abstract bool GetUsePlayerScoreInsteadOfTimerToWin();

    public abstract int GetPlayerScoreToWin();

    public abstract bool ShouldUseTutorialLayerForBallAndTrajectory();

    public abstract bool IsSlingShotInsturctionsDisabled();

    public abstract bool AreCleanShotAnimationsDisabled();

    /// <summary>How much of the aim is shown at most, in times to the highest point; 0 and less leave it to the ball.</summary>
    public abstract float GetOverrideMaxArcLength();

    /// <summary>The cooldown in match seconds that the script forces on the local cards, or less than 0.</summary>
    public abstract float GetForceLocalPlayerCardCooldown();

    public abstract float GetBotScorePerSecond();

    public abstract int GetHardLimitBotScore();

    public abstract bool IsBotCardPlayingDisabled();

    public abstract bool DoesPreferBotNotPlayCard();

    public abstract float ShouldForceBotCardEvenIfUnlockedAfterSecondsLeft();

    public abstract bool ShouldIgnoreInterruptions();

    /// <summary>How long the lesson has been played, in seconds.</summary>
    public abstract float GetPlayTimeForAnalytics();
}
