namespace Rimvale.Match;

/// <summary>The goal that ends a step of a scripted match.</summary>
public enum RGTutorialStepGoal
{
    TapToContinue = 0,

    /// <summary>Makes a ball appear. The step lasts until play ends.</summary>
    BallAppear = 1,
    MakeShot = 2,

    /// <summary>Starts the countdown to the match. The next step follows immediately.</summary>
    GameBeginTimer = 3,
    ScoreChallenge = 4,
    ImmediateMove = 5,

    /// <summary>Goes back to an earlier step immediately.</summary>
    RestartTutorial = 6,
    BeatBot = 7,
    SkillUnlockCard = 8,
    ActivateCard = 9,
    PauseGame = 11,
    ResumeGame = 12,
    OpenTutorialBox = 13,
    SlowDownSlingshotRestrictions = 14,
    OpponentPlayCard = 16,
    WaitForOpponentCardDeactivate = 17,
    WaitTime = 18,
    SetupTugOfWarBar = 21,
}

/// <summary>An item that a step of a scripted match shows, or an action that it takes, at its beginning.</summary>
public enum RGTutorialShowItem
{
    None, ShowScoreZones, ShowLocalPlayerScore, ShowTimer, FadeBlackLayer, ShowEnemyPlayerScore, ShowUserCard,

    /// <summary>The opponent's active card, or the first one in their hand if none is active.</summary>
    ShowEnemyCardSlotOne,
    ShowWholeScoreBoard, ShowDragAnimation, DisableSlingShotInstructionsPermanently, ShowTargetWinningScore, UpdateWinningScore,
    CleanUpPracticeMode, DisplayTugOfWarTutorial,
}

/// <summary>One step of a lesson. Steps are data that ships with the game.</summary>
public sealed record TutorialStep
{
    public int id { get; set; }

    /// <summary>The step's name in analytics.</summary>
    public string text { get; set; } = "";

    /// <summary>The key of the coach's text; empty if he says nothing.</summary>
    public string keyIdentifier { get; set; } = "";

    /// <summary>The id of the next step. 0 ends the lesson; a negative number ends the lesson and its match.</summary>
    public int nextStepID { get; set; }

    /// <summary>The id of the next step after a failure, or -1.</summary>
    public int alternativeStepID { get; set; } = -1;

    /// <summary>
    /// In a match, the position of the step's ball. In the menu, where the hand points, relative to the control; (0, 0) for no hand.
    /// </summary>
    public Vector2 objectPosition { get; set; }

    /// <summary>The coach's position in a match: one of the names in <see cref="RGGamePlayTutorial"/>.</summary>
    public string textLocation { get; set; } = "";

    public TutorialStepGamePlayAdditions gpa { get; set; } = new();
}

/// <summary>The data that a step has only in a match.</summary>
public sealed record TutorialStepGamePlayAdditions
{
    public RGTutorialStepGoal stepGoal { get; set; }

    public RGTutorialShowItem showItem { get; set; }

    /// <summary>The zone of the step's ball.</summary>
    public int pointZone { get; set; }

    /// <summary>The duration of a wait, in real seconds.</summary>
    public int time { get; set; }

    public int score { get; set; }

    /// <summary>The minimum time between two taps, in real seconds; 0 for the default.</summary>
    public float tapDelay { get; set; }

    /// <summary>Whether the step waits until the player's balls have landed and no ball is being dragged.</summary>
    public bool waitForGamePlayCleanUp { get; set; }

    // The step is skipped in some matches, depending on whether cards unlock by score, and whether they are played automatically.
    public bool onlyForSkillUnlock { get; set; }
    public bool skipForAutoplay { get; set; }
    public bool onlyForAutoPlay { get; set; }

    /// <summary>The placeholder in the text: one of the names in <see cref="RGGamePlayTutorial"/>.</summary>
    public string textSwap { get; set; } = "";
}
