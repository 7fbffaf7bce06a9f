namespace Rimvale.Match;

/// <summary>How a scripted match is set up: who has what, what the HUD leaves out, and when it is won.</summary>
public sealed record RGGamePlayTutorial
{
    // What a step's text may hold.
    public const string TEXT_SWAP_WINNING_SCORE = "WINNING_SCORE";
    public const string TEXT_SWAP_CARD_UNLOCK_SCORE = "CARD_UNLOCK_SCORE";
    public const string TEXT_SWAP_DURATION = "DURATION";

    // Where the coach may stand. Wherever else, he is in the middle.
    public const string TOP_CENTER = "TOP_CENTER";
    public const string BOTTOM = "BOTTOM";

    /// <summary>How long an opponent takes to get to the score that he never exceeds, in match seconds.</summary>
    const float FirstOpponentSeconds = 80;

    const float CardOpponentSeconds = 90;

    public required TutorialType tutorialType { get; init; }

    public IReadOnlyList<TutorialStep> steps { get; init; } = [];

    public CourtSettings? courtSettings { get; init; }

    /// <summary>Match seconds. Below 0 the match's own duration holds, and 0 is a match without a clock.</summary>
    public float duration { get; init; } = -1;

    public string localBallId { get; init; } = VDConstants.DEFAULT_BALL;
    public string enemyBallId { get; init; } = VDConstants.DEFAULT_BALL;

    /// <summary>The cards that a side is given in place of its own.</summary>
    public List<string>? localCardIDs { get; init; }
    public List<string>? enemyCardIDs { get; init; }

    /// <summary>Whether there is no opponent.</summary>
    public bool singlePlayerGame { get; init; }

    public bool shouldInitiallyHideEnemyBasket { get; init; }

    /// <summary>Whether the court hides the numbers of its zones.</summary>
    public bool disablePointAreaDisplays { get; init; }

    // What the HUD leaves out.
    public bool hideHud { get; init; }
    public bool hideLocalCards { get; init; }
    public bool hideEnemyCards { get; init; }
    public bool hideLocalScore { get; init; }
    public bool hideEnemyScoreAndAvatar { get; init; }

    /// <summary>Whether the cards are there from the beginning.</summary>
    public bool skipCardEntryAnimations { get; init; }

    public bool cleanShotAnimationsDisabled { get; init; }

    /// <summary>Whether the clock shows that it doesn't run.</summary>
    public bool useInfinityMode { get; init; }

    // Below 0 the match's own values hold.

    /// <summary>The displayed points at which the player's cards unlock.</summary>
    public int cardUnlockScore { get; init; } = -1;

    /// <summary>The score at which the opponent aims, and the one that they never exceed.</summary>
    public int approximateBotScore { get; init; } = -1;
    public int hardLimitBotScore { get; init; } = -1;
    public float botScorePerSecond { get; init; } = -1;

    /// <summary>The cooldown of all the player's cards, in match seconds.</summary>
    public float forceLocalPlayerCardCooldown { get; init; } = -1;

    /// <summary>Whether points are simply counted, also where the game plays tug of war.</summary>
    public bool UsesScoreBoard { get; init; }

    /// <summary>Whether play ends when the player has <see cref="winningPlayerScore"/>.</summary>
    public bool usePlayerScoreInsteadOfTimerToWin { get; init; }
    public int winningPlayerScore { get; init; } = -1;

    /// <summary>Whether play goes on, whatever the score, until the step that tells to win.</summary>
    public bool dontLetGameEndUntilBeatBotStep { get; init; }

    /// <summary>Whether the opponent plays cards only when a step tells them to.</summary>
    public bool dontLetBotPlayCards { get; init; }

    /// <summary>Whether the coach explains the player's first clean shot.</summary>
    public bool showCleanShotTextWhenCleanShot { get; init; }

    /// <summary>The match of a lesson.</summary>
    /// <param name="type">The lesson.</param>
    /// <param name="steps">Its steps.</param>
    /// <param name="values">What the configuration says about lessons.</param>
    /// <param name="selectedBall">The player's own ball, if they have one.</param>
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
            // Who lost twice against the first opponent practises alone.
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
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, "is no lesson in a match"),
        };
    }
}
