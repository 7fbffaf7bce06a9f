namespace Rimvale.Game;

/// <summary>
/// The manager of the lessons that teach a new player to throw, to win a match, to open a box and to play a card. Some lessons are matches.
/// The others point at the controls of a screen, one after the other. The manager only exists if the player has lessons left when the game
/// starts.
/// </summary>
public sealed class TutorialManager(MainGameHandler game) : Component
{
    readonly Dictionary<string, int> _timesShown = [];
    IReadOnlyList<BoxRewardsInfo> _boxRewards = [];
    TutorialData? _data;
    bool _hasFailed;

    /// <summary>The lesson that is in progress.</summary>
    public TutorialType currentTutorialType { get; private set; } = TutorialType.NONE;

    public TutorialStep? currentTutorialStep { get; private set; }

    public Signal<Action<TutorialType>> OnTutorialLevelStart { get; } = new();

    public Signal<Action<TutorialType>> OnTutorialLevelEnd { get; } = new();

    /// <summary>The steps of all lessons. They are read from their file on the first access.</summary>
    public TutorialData TutorialData => _data ??= Host.Files.Content.Read(
        game.rgVDDataHolder.RGMasterValues.IsTugOfWarMode ? "DataFiles/Tutorial_TugOfWar.json" : "DataFiles/Tutorial.json",
        TutorialData.Read)
        ?? throw new FileNotFoundException("The steps of the lessons are missing.");

    /// <summary>The coins and trophies that the player got for the lesson that they finished last.</summary>
    public (long Coins, long Trophies) LastWin { get; private set; }

    /// <summary>The lesson that the player gets instead of their next match. Null if these lessons are finished.</summary>
    public TutorialType? NextMatch =>
        !Progress.first_opponent ? TutorialType.FIRST_OPPONENT : !Progress.power_card ? TutorialType.POWER_CARD : null;

    GameSessionManager Session => game.gameSessionManager;

    TutorialProgress Progress => Session.TutorialSessionData;

    /// <summary>Starts a lesson that is a match.</summary>
    public void ShowTutorial(TutorialType type)
    {
        PrepareMatch(type);
        game.LoadScene(RVConstants.SCENE.GAMEPLAY, showAnim: false);
    }

    /// <summary>Prepares the match of a lesson. It is played on the first court.</summary>
    public void PrepareMatch(TutorialType type)
    {
        (currentTutorialType, currentTutorialStep, _hasFailed) = (type, null, false);
        OnTutorialLevelStart.Listeners?.Invoke(type);
        var court = Session.GetWagerGateWayInfo(VDConstants.FIRST_ROOM);
        var lesson = RGGamePlayTutorial.Init(type, TutorialData[type], game.rgVDDataHolder.RGMasterValues, Session.selectedBallID);
        // The first throws take place in the valley. Lessons with an opponent use the scenery of the court that the versus screen shows.
        if (type is TutorialType.FIRST_OPPONENT or TutorialType.POWER_CARD
            && game.rgVDDataHolder.GetCourtModelWithID(court?.courtID ?? "")?.assetBundleName is { } scenery)
            lesson.courtSettings!.assetBundleName = scenery;
        var parameters = new GameStartParameters(Session).InitForTutorial(lesson);
        // Otto loses the first match, and a trophy with it.
        (parameters.enemyPlayerName, parameters.enemyTrophies) = ("Otto", type == TutorialType.POWER_CARD ? 13 : 14);
        parameters.EnemyPicture = Host.Art["portraits/otto"];
        new MatchPreparation(game).Prepare(new(parameters) { Court = court });
    }

    /// <summary>Called when a lesson on a menu screen starts.</summary>
    public void OnTutorialStarted(TutorialType type)
    {
        (currentTutorialType, currentTutorialStep, _hasFailed) = (type, null, false);
        OnTutorialLevelStart.Listeners?.Invoke(type);
        game.metaAnalyticsManager.TriggerFTUEStageStart(type);
    }

    /// <summary>
    /// Called when a lesson on a menu screen closes. If it hasn't been finished, it starts again when the player returns there.
    /// </summary>
    public void LeaveTutorial(TutorialType type)
    {
        if (type != currentTutorialType) return;
        (currentTutorialType, currentTutorialStep) = (TutorialType.NONE, null);
        OnTutorialLevelEnd.Listeners?.Invoke(type);
    }

    /// <summary>Returns the step that a lesson on a menu screen must show next.</summary>
    public TutorialStep GetNextTutorialStep(TutorialType type) => currentTutorialStep is { } last
        ? FindStep(type, last.nextStepID) ?? throw new InvalidOperationException($"{type} has no step {last.nextStepID}.")
        : TutorialData[type][0];

    /// <summary>Called when the player has completed a step. The last step ends the lesson.</summary>
    public void TutorialStepEnded(TutorialType type, int stepId)
    {
        if (FindStep(type, stepId) is not { } step) return;
        currentTutorialStep = step;
        UpdateFTUEMessageShownCount(step.text);
        if (step.nextStepID > 0) return;
        if (_hasFailed) UserFinishedTutorialWithFail(type);
        else UpdateTutorialLevelCompleted(type);
    }

    /// <summary>
    /// Called when the player has failed a step of a match. The lesson must then be repeated: at once or, if an alternative step follows a
    /// failure, at the end of the lesson.
    /// </summary>
    public void TutorialFailed(TutorialType type, int stepId)
    {
        _hasFailed = true;
        currentTutorialStep = FindStep(type, stepId);
        if (currentTutorialStep is null || FindStep(type, currentTutorialStep.alternativeStepID) is null)
            UserFinishedTutorialWithFail(type);
    }

    /// <summary>Counts how often the coach has said a text. Repetitions are reported to the analytics.</summary>
    public void UpdateFTUEMessageShownCount(string text)
    {
        if (text is "") return;
        var times = _timesShown[text] = _timesShown.GetValueOrDefault(text) + 1;
        if (times > 1) game.metaAnalyticsManager.TriggerFTUEMessageShownEvent(("message_id", text), ("times_shown", times));
    }

    TutorialStep? FindStep(TutorialType type, int id) => TutorialData[type].FirstOrDefault(step => step.id == id);

    void UpdateTutorialLevelCompleted(TutorialType type)
    {
        game.metaAnalyticsManager.TriggerFTUEStageEnd(type, Host.Find<GameManager>()?.GetShotStatistics());
        (currentTutorialType, currentTutorialStep) = (TutorialType.NONE, null);
        OnTutorialLevelEnd.Listeners?.Invoke(type);
        UpdateTutorialLevelStatus(type);
        if (!Session.TutorialFinished(TutorialType.FIRST_OPPONENT))
        {
            PrepareMatch(TutorialType.FIRST_OPPONENT);
            game.LoadScene(RVConstants.SCENE.VERSES_SCENE);
        }
        if (type != TutorialType.POWER_CARD) return;
        game.RVAnalytics.LogEvent(RVAnalytics.Event.FtueComplete);
        game.LoadScene(RVConstants.SCENE.MAINMENU);
    }

    /// <summary>Marks a lesson as finished, adds its rewards to the player's state, and reports it to the server.</summary>
    public void UpdateTutorialLevelStatus(TutorialType type)
    {
        if (Session.TutorialFinished(type)) return;
        Progress.Finish(type);
        Report(type);
        LastWin = LessonWin.RecordResult(
            type, game.rgVDDataHolder, Session.UserProfile.stats, Session.SpecialStats, Session.FindRoom(VDConstants.FIRST_ROOM));
        // The matches of lessons count as wins for the quests, but not as completed games: the first quest asks for games after the
        // lessons.
        if (LastWin.Coins > 0) game.questTaskHandler.ReportBall(QuestEventType.WIN_GAME, Session.selectedBallID);
        if (LastWin.Trophies > 0) Session.UpdateHUDValues(0, 0, LastWin.Trophies, isDeduction: false);
        if (LastWin.Coins > 0) Session.UpdateHUDValues(LastWin.Coins, 0, 0, isDeduction: false);
        if (type != TutorialType.POWER_CARD) return;
        var box = LessonBoxes.MakePowerCard(game.rgVDDataHolder);
        _boxRewards = Session.AddRewards(new() { coins = box.coins, cards = box.cards, boxType = box.box_type }, "box",
            isNotRequiredToUpdateUI: true);
    }

    /// <summary>Opens the box that the player gets at the end of the card lesson.</summary>
    public void OpenTutorialBox(Action closed)
    {
        // Add the rewards before the box opens. The player keeps them even if the game ends while the box is being shown.
        UpdateTutorialLevelStatus(TutorialType.POWER_CARD);
        BoxRewardsAnimationPanel.Open(game,
            new(LessonBoxes.MakePowerCard(game.rgVDDataHolder).box_type, _boxRewards) { DestroyBoxAction = closed });
    }

    void Report(TutorialType type)
    {
        var used = game.match?.gameplayUsedCards ?? [];
        var score = Host.Find<GameManager>()?.gsm.LocalPlayerState.score ?? 0;
        game.serverGameState.UpdateGameState(
            type switch
            {
                TutorialType.FIRST_OPPONENT => WithMatch(" ", 0),
                TutorialType.POWER_CARD =>
                    WithMatch(used.Count == 0 ? " " : string.Join(',', used).Replace("o", "", StringComparison.Ordinal), used.Count),
                _ => new LessonRequest((int)type),
            });

        LessonRequest WithMatch(string cards, int count) =>
            new((int)type, cards, Codes.GetNumber(VDConstants.FIRST_ROOM), GameResultRequest.Won, score, count);
    }

    /// <summary>Repeats a failed lesson. After the second failure, the player goes back to the lesson before.</summary>
    void UserFinishedTutorialWithFail(TutorialType type)
    {
        var next = Progress.Fail(type);
        LessonRequest? failure = type switch
        {
            TutorialType.SCORING_TIMER => new(sling_shot: Progress.sling_shot, scoringTimerFails: Progress.scoring_timer_fails),
            TutorialType.FIRST_OPPONENT => new(scoring: Progress.scoring, firstOpponentFails: Progress.first_opponent_fails),
            TutorialType.POWER_CARD => new(first_opponent: Progress.first_opponent, powerCardFails: Progress.power_card_fails),
            _ => null,
        };
        if (failure is not null) game.serverGameState.UpdateGameState(failure);
        ShowTutorial(next);
    }
}
