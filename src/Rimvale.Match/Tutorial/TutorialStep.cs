namespace Rimvale.Match;

/// <summary>What ends a step of a scripted match.</summary>
public enum RGTutorialStepGoal
{
    TapToContinue = 0,

    /// <summary>A ball appears; the step stays until play ends.</summary>
    BallAppear = 1,
    MakeShot = 2,

    /// <summary>Starts the countdown, and with it the match, and goes on at once.</summary>
    GameBeginTimer = 3,
    ScoreChallenge = 4,
    ImmediateMove = 5,

    /// <summary>Goes on at once, to a step that was there before.</summary>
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

/// <summary>What a step of a scripted match shows, or does first.</summary>
public enum RGTutorialShowItem
{
    None, ShowScoreZones, ShowLocalPlayerScore, ShowTimer, FadeBlackLayer, ShowEnemyPlayerScore, ShowUserCard,

    /// <summary>The opponent's card that works, or the first one in their hand.</summary>
    ShowEnemyCardSlotOne,
    ShowWholeScoreBoard, ShowDragAnimation, DisableSlingShotInstructionsPermanently, ShowTargetWinningScore, UpdateWinningScore,
    CleanUpPracticeMode, DisplayTugOfWarTutorial,
}

/// <summary>One step of a lesson. Steps are data that ships with the game.</summary>
public sealed record TutorialStep
{
    public int id { get; set; }

    /// <summary>The name under which analytics count it.</summary>
    public string text { get; set; } = "";

    /// <summary>The key of what the coach says; empty if he is silent.</summary>
    public string keyIdentifier { get; set; } = "";

    /// <summary>The step that follows; 0 and less end the lesson, and less than 0 its match too.</summary>
    public int nextStepID { get; set; }

    /// <summary>The step that follows a failure.</summary>
    public int alternativeStepID { get; set; } = -1;

    /// <summary>In a match, where its ball lies. In the menu, where the hand points, seen from the control; (0, 0) for none.</summary>
    public Vector2 objectPosition { get; set; }

    /// <summary>Where the coach stands in a match: one of the names in <see cref="RGGamePlayTutorial"/>.</summary>
    public string textLocation { get; set; } = "";

    public TutorialStepGamePlayAdditions gpa { get; set; } = new();
}

/// <summary>What a step has only in a match.</summary>
public sealed record TutorialStepGamePlayAdditions
{
    public RGTutorialStepGoal stepGoal { get; set; }

    public RGTutorialShowItem showItem { get; set; }

    /// <summary>The zone for which the step's ball counts.</summary>
    public int pointZone { get; set; }

    /// <summary>Real seconds of a wait.</summary>
    public int time { get; set; }

    public int score { get; set; }

    /// <summary>The real seconds between two taps that count; 0 for the usual ones.</summary>
    public float tapDelay { get; set; }

    /// <summary>Whether the balls in the air come down first.</summary>
    public bool waitForGamePlayCleanUp { get; set; }

    // Steps that only some ways to play need.
    public bool onlyForSkillUnlock { get; set; }
    public bool skipForAutoplay { get; set; }
    public bool onlyForAutoPlay { get; set; }

    /// <summary>The number that the text holds: one of the names in <see cref="RGGamePlayTutorial"/>.</summary>
    public string textSwap { get; set; } = "";
}
