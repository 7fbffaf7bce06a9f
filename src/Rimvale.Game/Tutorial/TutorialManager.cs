namespace Rimvale.Game;

/// <summary>
/// Leads a new player through their first lessons: throw, win a match, open a box, play a card. Some are matches, the others point at one
/// control of a screen after the other. It exists for who has any left when the game starts.
/// </summary>
public sealed class TutorialManager(MainGameHandler game) : Component
{
    readonly Dictionary<string, int> _timesShown = [];
    IReadOnlyList<BoxRewardsInfo> _boxRewards = [];
    TutorialData? _data;
    bool _hasFailed;

    /// <summary>The lesson that runs.</summary>
    public TutorialType currentTutorialType { get; private set; } = TutorialType.NONE;

    public TutorialStep? currentTutorialStep { get; private set; }

    public Signal<Action<TutorialType>> OnTutorialLevelStart { get; } = new();

    public Signal<Action<TutorialType>> OnTutorialLevelEnd { get; } = new();

    /// <summary>The steps, read once.</summary>
    public TutorialData TutorialData => _data ??= Host.Files.Content.Read(
        game.rgVDDataHolder.RGMasterValues.IsTugOfWarMode ? "DataFiles/Tutorial_TugOfWar.json" : "DataFiles/Tutorial.json",
        TutorialData.Read)
        ?? throw new FileNotFoundException("The steps of the lessons are missing.");

    /// <summary>What the match of a lesson brought last.</summary>
    public (long Coins, long Trophies) LastWin { get; private set; }

    /// <summary>The lesson that takes the place of the player's next match.</summary>
    public TutorialType? NextMatch =>
        !Progress.first_opponent ? TutorialType.FIRST_OPPONENT : !Progress.power_card ? TutorialType.POWER_CARD : null;

    GameSessionManager Session => game.gameSessionManager;

    TutorialProgress Progress => Session.TutorialSessionData;

    /// <summary>Begins a lesson in a match.</summary>
    public void ShowTutorial(TutorialType type)
    {
        PrepareMatch(type);
        game.LoadScene(RVConstants.SCENE.GAMEPLAY, showAnim: false);
    }

    /// <summary>Makes a lesson's match. It is played on the first court.</summary>
    public void PrepareMatch(TutorialType type)
    {
        (currentTutorialType, currentTutorialStep, _hasFailed) = (type, null, false);
        OnTutorialLevelStart.Tell?.Invoke(type);
        var court = Session.GetWagerGateWayInfo(VDConstants.FIRST_ROOM);
        var lesson = RGGamePlayTutorial.Init(type, TutorialData[type], game.rgVDDataHolder.RGMasterValues, Session.selectedBallID);
        // Who throws for the first time does it in the valley; opponents wait where the versus screen says.
        if (type is TutorialType.FIRST_OPPONENT or TutorialType.POWER_CARD
            && game.rgVDDataHolder.GetCourtModelWithID(court?.courtID ?? "")?.assetBundleName is { } scenery)
            lesson.courtSettings!.assetBundleName = scenery;
        var order = new GameStartParameters(Session).InitForTutorial(lesson);
        // He loses two in the first match, and comes back with what he left with.
        (order.enemyPlayerName, order.enemyTrophies) = ("Otto", type == TutorialType.POWER_CARD ? 12 : 14);
        order.EnemyPicture = Host.Art["portraits/otto"];
        new MatchPreparation(game).Prepare(new(order) { Court = court });
    }

    /// <summary>A screen of the menu begins a lesson.</summary>
    public void OnTutorialStarted(TutorialType type)
    {
        (currentTutorialType, currentTutorialStep, _hasFailed) = (type, null, false);
        OnTutorialLevelStart.Tell?.Invoke(type);
        game.metaAnalyticsManager.TriggerFTUEStageStart(type);
    }

    /// <summary>A lesson in the menu can't go on. It begins anew when the player comes there again.</summary>
    public void LeaveTutorial(TutorialType type)
    {
        if (type != currentTutorialType) return;
        (currentTutorialType, currentTutorialStep) = (TutorialType.NONE, null);
        OnTutorialLevelEnd.Tell?.Invoke(type);
    }

    /// <summary>The step that a lesson in the menu shows next.</summary>
    public TutorialStep GetNextTutorialStep(TutorialType type) => currentTutorialStep is { } last
        ? FindStep(type, last.nextStepID) ?? throw new InvalidOperationException($"{type} has no step {last.nextStepID}.")
        : TutorialData[type][0];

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
        if (currentTutorialStep is null || FindStep(type, currentTutorialStep.alternativeStepID) is null)
            UserFinishedTutorialWithFail(type);
    }

    /// <summary>Counts what the coach says, so that it is seen what he has to repeat.</summary>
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
        OnTutorialLevelEnd.Tell?.Invoke(type);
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

    /// <summary>Notes that a lesson is finished, gives the player what it brings, and tells the server.</summary>
    public void UpdateTutorialLevelStatus(TutorialType type)
    {
        if (Session.TutorialFinished(type)) return;
        Progress.Finish(type);
        Report(type);
        LastWin = LessonWin.RecordResult(
            type, game.rgVDDataHolder, Session.UserProfile.stats, Session.SpecialStats, Session.FindRoom(VDConstants.FIRST_ROOM));
        // They are wins like any other, but the first quest asks for matches after the lessons.
        if (LastWin.Coins > 0) game.questTaskHandler.ReportBall(QuestEventType.WIN_GAME, Session.selectedBallID);
        if (LastWin.Trophies > 0) Session.UpdateHUDValues(0, 0, LastWin.Trophies, isDeduction: false);
        if (LastWin.Coins > 0) Session.UpdateHUDValues(LastWin.Coins, 0, 0, isDeduction: false);
        if (type != TutorialType.POWER_CARD) return;
        var box = LessonBoxes.MakePowerCard(game.rgVDDataHolder);
        _boxRewards = Session.AddRewards(new() { coins = box.coins, cards = box.cards, boxType = box.box_type }, "box",
            isNotRequiredToUpdateUI: true);
    }

    /// <summary>Opens the box with which the card lesson ends.</summary>
    public void OpenTutorialBox(Action closed)
    {
        // Whatever happens while the player looks at it, they have it.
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
            },
            isAwaited: false);

        LessonRequest WithMatch(string cards, int count) =>
            new((int)type, cards, Codes.GetNumber(VDConstants.FIRST_ROOM), GameResultRequest.Won, score, count);
    }

    /// <summary>Whoever fails twice goes back a lesson.</summary>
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
        if (failure is not null) game.serverGameState.UpdateGameState(failure, isAwaited: false);
        ShowTutorial(next);
    }
}
