namespace Rimvale.Game;

/// <summary>
/// Leads a new player through their first lessons: throw, win a match, open a box, play a card. Some are matches, the others point at one
/// control of a screen after the other. It exists for who hasn't finished them when the game starts.
/// </summary>
public sealed class TutorialManager(MainGameHandler game) : Component
{
    // Real seconds.
    const float SearchSeconds = 1.5f;
    const float LookSeconds = 2;

    readonly Dictionary<string, int> _timesShown = [];
    TutorialData? _data;
    bool _hasFailed;

    /// <summary>The lesson that runs.</summary>
    public TutorialType currentTutorialType { get; private set; } = TutorialType.NONE;

    public TutorialStep? currentTutorialStep { get; private set; }

    public Signal<Action<TutorialType>> OnTutorialLevelStart { get; } = new();

    public Signal<Action<TutorialType>> OnTutorialLevelEnd { get; } = new();

    /// <summary>The steps, read once.</summary>
    public TutorialData tutorialData => _data ??= Host.Files.Content.Read(
        game.rgVDDataHolder.RGMasterValues.IsTugOfWarMode ? "DataFiles/Tutorial_TugOfWar.json" : "DataFiles/Tutorial.json", TutorialData.Read)
        ?? throw new FileNotFoundException("The steps of the lessons are missing.");

    /// <summary>The lesson that takes the place of the player's next match.</summary>
    public TutorialType? NextMatch =>
        !Progress.first_opponent ? TutorialType.FIRST_OPPONENT : !Progress.power_card ? TutorialType.POWER_CARD : null;

    GameSessionManager Session => game.gameSessionManager;

    TutorialInfo Progress => Session.TutorialSessionData;

    /// <summary>Begins a lesson in a match.</summary>
    public void ShowTutorial(TutorialType type)
    {
        Order(type);
        game.LoadScene(RVConstants.SCENE.GAMEPLAY, showAnim: false);
    }

    /// <summary>Shows the opponent of the next lesson, and begins it.</summary>
    public IEnumerator<Wait> MeetOpponent(IVersusScreen screen)
    {
        var order = Order(NextMatch!.Value);
        return Steps();

        IEnumerator<Wait> Steps()
        {
            yield return Wait.RealSeconds(SearchSeconds);
            var isShown = false;
            var opponent = new MatchOpponent(order.enemyPlayerName, order.enemyTrophies, order.enemyPicture!, order.GetEnemyBallId(), []);
            screen.ShowOpponent(opponent, () => isShown = true);
            yield return Wait.Until(() => isShown);
            yield return Wait.RealSeconds(LookSeconds);
            game.LoadScene(RVConstants.SCENE.GAMEPLAY, showAnim: false);
        }
    }

    /// <summary>A step ended well.</summary>
    public void TutorialStepEnded(TutorialType type, int stepId)
    {
        if (FindStep(type, stepId) is not { } step) return;
        currentTutorialStep = step;
        UpdateFTUEMessageShownCount(step.text);
        if (step.nextStepID > 0) return;
        if (_hasFailed) UserFinishedTutorialWithFail(type);
        else UpdateTutorialLevelCompleted(type);
    }

    /// <summary>A step of a match failed. The lesson goes on along its other steps, and then begins again.</summary>
    public void TutorialFailed(TutorialType type, int stepId)
    {
        _hasFailed = true;
        currentTutorialStep = FindStep(type, stepId);
        if (currentTutorialStep is null || FindStep(type, currentTutorialStep.alternativeStepID) is null) UserFinishedTutorialWithFail(type);
    }

    /// <summary>Counts what the coach says, so that it is seen what he has to repeat.</summary>
    public void UpdateFTUEMessageShownCount(string text)
    {
        if (text is "") return;
        var times = _timesShown[text] = _timesShown.GetValueOrDefault(text) + 1;
        if (times > 1) game.metaAnalyticsManager.TriggerFTUEMessageShownEvent(("message_id", text), ("times_shown", times));
    }

    GameStartParameters Order(TutorialType type)
    {
        (currentTutorialType, currentTutorialStep, _hasFailed) = (type, null, false);
        OnTutorialLevelStart.Tell?.Invoke(type);
        Session.challengeInfo ??= Session.GetWagerGateWayInfo(VDConstants.FIRST_ROOM);
        var lesson = RGGamePlayTutorial.Init(type, tutorialData[type], game.rgVDDataHolder.RGMasterValues, Session.selectedBallID);
        var order = new GameStartParameters(Session).InitForTutorial(lesson);
        (order.localPlayerName, order.localTrophies, order.localPicture) = (Session.ProfileName, Session.HudInfo.trophies, game.runTimeInfoHandler.profilePic);
        (order.enemyPlayerName, order.enemyTrophies) = type == TutorialType.POWER_CARD ? ("Player1015", 12) : ("Player1010", 4);
        order.enemyPicture = Host.Art["portraits/otto"];
        return game.gameStartParameters = order;
    }

    TutorialStep? FindStep(TutorialType type, int id) => tutorialData[type].FirstOrDefault(step => step.id == id);

    void UpdateTutorialLevelCompleted(TutorialType type)
    {
        game.metaAnalyticsManager.TriggerFTUEStageEnd(type, Host.Find<GameManager>()?.GetShotStatistics());
        (currentTutorialType, currentTutorialStep) = (TutorialType.NONE, null);
        OnTutorialLevelEnd.Tell?.Invoke(type);
        UpdateTutorialLevelStatus(type);
        if (!Session.TutorialFinished(TutorialType.FIRST_OPPONENT)) game.LoadScene(RVConstants.SCENE.VERSES_SCENE);
        if (type == TutorialType.POWER_CARD) game.RVAnalytics.LogEvent(RVAnalytics.Event.FtueComplete);
    }

    /// <summary>Notes that a lesson is finished, and tells the server.</summary>
    public void UpdateTutorialLevelStatus(TutorialType type)
    {
        if (Session.TutorialFinished(type)) return;
        Progress.Finish(type);
    }

    /// <summary>Whoever fails twice goes back a lesson.</summary>
    void UserFinishedTutorialWithFail(TutorialType type) => ShowTutorial(Progress.Fail(type));
}
