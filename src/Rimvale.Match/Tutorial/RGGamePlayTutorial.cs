namespace Rimvale.Match;

/// <summary>
/// The setup of a scripted match: the balls and cards of both sides, the hidden parts of the HUD, and when the match is won.
/// </summary>
public sealed record RGGamePlayTutorial
{
    // The placeholders in a step's text.
    public const string TEXT_SWAP_WINNING_SCORE = "WINNING_SCORE";
    public const string TEXT_SWAP_CARD_UNLOCK_SCORE = "CARD_UNLOCK_SCORE";
    public const string TEXT_SWAP_DURATION = "DURATION";

    // The positions of the coach. With any other value, he is in the middle.
    public const string TOP_CENTER = "TOP_CENTER";
    public const string BOTTOM = "BOTTOM";

    // How long an opponent takes to reach their maximum score, in match seconds.
    const float FirstOpponentSeconds = 80;

    const float CardOpponentSeconds = 90;

    public required TutorialType tutorialType { get; init; }

    public IReadOnlyList<TutorialStep> steps { get; init; } = [];

    public CourtSettings? courtSettings { get; init; }

    /// <summary>The duration in match seconds. 0 is a match without a clock; a negative number keeps the match's own duration.</summary>
    public float duration { get; init; } = -1;

    public string localBallId { get; init; } = VDConstants.DEFAULT_BALL;
    public string enemyBallId { get; init; } = VDConstants.DEFAULT_BALL;

    // The cards that each side gets instead of its own; null keeps its own.
    public List<string>? localCardIDs { get; init; }
    public List<string>? enemyCardIDs { get; init; }

    /// <summary>Whether there is no opponent.</summary>
    public bool singlePlayerGame { get; init; }

    public bool shouldInitiallyHideEnemyBasket { get; init; }

    /// <summary>Whether the numbers and markings of the court's zones are hidden.</summary>
    public bool disablePointAreaDisplays { get; init; }

    // Hidden parts of the HUD.
    public bool hideHud { get; init; }
    public bool hideLocalCards { get; init; }
    public bool hideEnemyCards { get; init; }
    public bool hideLocalScore { get; init; }
    public bool hideEnemyScoreAndAvatar { get; init; }

    /// <summary>Whether the cards are visible from the beginning, without being animated in.</summary>
    public bool skipCardEntryAnimations { get; init; }

    public bool cleanShotAnimationsDisabled { get; init; }

    /// <summary>Whether the clock shows an infinity sign instead of the time.</summary>
    public bool useInfinityMode { get; init; }

    // Negative numbers keep the match's own values.

    /// <summary>The points on the tug-of-war bar that unlock the player's cards.</summary>
    public int cardUnlockScore { get; init; } = -1;

    /// <summary>The score that the opponent aims for, if <see cref="botScorePerSecond"/> isn't set.</summary>
    public int approximateBotScore { get; init; } = -1;
    /// <summary>The maximum score that the opponent aims for, unless the player is about to win too early.</summary>
    public int hardLimitBotScore { get; init; } = -1;
    public float botScorePerSecond { get; init; } = -1;

    /// <summary>The cooldown of all the player's cards, in match seconds.</summary>
    public float forceLocalPlayerCardCooldown { get; init; } = -1;

    /// <summary>Whether the match uses the scoreboard even if the configuration enables the tug-of-war bar.</summary>
    public bool UsesScoreBoard { get; init; }

    /// <summary>
    /// Whether play ends at a score and not after a time: at <see cref="winningPlayerScore"/> or, in a tug of war, when the rope is pulled
    /// over.
    /// </summary>
    public bool usePlayerScoreInsteadOfTimerToWin { get; init; }
    public int winningPlayerScore { get; init; } = -1;

    /// <summary>Whether the match can't end before the script reaches its BeatBot step, whatever the score.</summary>
    public bool dontLetGameEndUntilBeatBotStep { get; init; }

    /// <summary>Whether the opponent plays cards only when a step tells them to.</summary>
    public bool dontLetBotPlayCards { get; init; }

    /// <summary>Whether the coach explains the player's first clean shot.</summary>
    public bool showCleanShotTextWhenCleanShot { get; init; }

    /// <summary>Returns the setup for the match of a lesson.</summary>
    /// <param name="type">The lesson.</param>
    /// <param name="steps">The lesson's steps.</param>
    /// <param name="values">The configured values for lessons.</param>
    /// <param name="selectedBall">The id of the ball that the player has selected, or empty.</param>
    public static RGGamePlayTutorial Init(TutorialType type, IReadOnlyList<TutorialStep> steps,
        RGMasterValues values, string selectedBall = "")
    {
        var lesson = new RGGamePlayTutorial
        {
            tutorialType = type, steps = steps, duration = 0,
            courtSettings = CourtSettings.CreateDefaultSettings(Court.Generic, null, values),
        };
        return type switch
        {
            TutorialType.SLINGSHOT => lesson with
            {
                localCardIDs = [], enemyCardIDs = [],
                hideHud = true, hideLocalCards = true, hideEnemyCards = true, hideLocalScore = true, hideEnemyScoreAndAvatar = true,
                singlePlayerGame = true, cleanShotAnimationsDisabled = true,
            },
            // A player who has lost twice against the first opponent practises alone.
            TutorialType.SCORING_TIMER => lesson with
            {
                localCardIDs = [], enemyCardIDs = [], hideLocalCards = true, hideEnemyCards = true, hideEnemyScoreAndAvatar = true,
                singlePlayerGame = true, UsesScoreBoard = true, useInfinityMode = true,
                usePlayerScoreInsteadOfTimerToWin = true, winningPlayerScore = (int)values.firstOpponent,
            },
            TutorialType.FIRST_OPPONENT => lesson with
            {
                localBallId = values.firstOpponentTutorialBallId,
                localCardIDs = [], enemyCardIDs = [], hideLocalCards = true, hideEnemyCards = true, useInfinityMode = true,
                approximateBotScore = 10, hardLimitBotScore = (int)values.firstOpponentBotCap,
                botScorePerSecond = values.firstOpponentBotCap / FirstOpponentSeconds,
                usePlayerScoreInsteadOfTimerToWin = true, winningPlayerScore = (int)values.firstOpponent,
                showCleanShotTextWhenCleanShot = true,
            },
            TutorialType.POWER_CARD => lesson with
            {
                localBallId = new[] { values.powerCardTutorialBallId, selectedBall, VDConstants.DEFAULT_BALL }.First(
                    static ball => ball is not ""),
                localCardIDs = [values.powerCardTutorialLocalCardId],
                enemyCardIDs = [values.PowercardUse is "" ? "o208" : values.PowercardUse],
                skipCardEntryAnimations = true, useInfinityMode = true, cardUnlockScore = 250,
                approximateBotScore = (int)values.powerCardBotScore, hardLimitBotScore = (int)values.powerCardBotScore,
                botScorePerSecond = values.powerCardBotScore / CardOpponentSeconds,
                usePlayerScoreInsteadOfTimerToWin = true, winningPlayerScore = (int)values.powerCardPlayerScore,
                dontLetGameEndUntilBeatBotStep = true, dontLetBotPlayCards = true,
                forceLocalPlayerCardCooldown = values.ftuePowerCardCooldown,
            },
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, "This lesson has no match."),
        };
    }
}
