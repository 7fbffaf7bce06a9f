namespace Rimvale.Game;

/// <summary>
/// The adapter between a match and the rest of the game. It supplies the match's parameters and configuration, and records the result.
/// </summary>
public sealed class ActualMetaGameAdapter(MainGameHandler game) : MetaGameAdapter
{
    /// <summary>The interval at which a changed score is saved during a match, in real seconds.</summary>
    const float BetweenNotes = 3;

    readonly CurrentMatch _match = game.match!;
    readonly MatchResults _results = new(game, game.match!);
    readonly MatchQuests _quests = new(game);
    GameEndParameters _end = new();
    MatchEnd? _gameOver;

    /// <summary>Whether the match counts. Set when the game reports the start of play to the server.</summary>
    bool _counts;

    /// <summary>Called when the match has been decided, before the results appear.</summary>
    public Action? Ended { get; set; }

    GameSessionManager Session => game.gameSessionManager;

    RG_VDDataHolder Configuration => game.rgVDDataHolder;

    public override MatchAnalytics GetAnalytics() => game.metaAnalyticsManager;

    public override TutorialStep? TutorialStepCompleted(
        TutorialType tutorial, TutorialStep step, IReadOnlyList<TutorialStep> steps, bool isSuccess)
    {
        if (isSuccess) game.tutorialManager?.TutorialStepEnded(tutorial, step.id);
        else game.tutorialManager?.TutorialFailed(tutorial, step.id);
        return base.TutorialStepCompleted(tutorial, step, steps, isSuccess);
    }

    public override void OpenTutorialBox(Action closed) => game.tutorialManager!.OpenTutorialBox(closed);

    public override bool TryBeginCleanShotLesson()
    {
        if (Session.userLocalDB.isCleanShotTutorialShown) return false;
        return Session.userLocalDB.isCleanShotTutorialShown = true;
    }

    public override void UpdateFTUEMessageShownCount(string text) => game.tutorialManager?.UpdateFTUEMessageShownCount(text);

    public override void GameSceneDidLoad(GameStartParameters parameters, bool isBotGame)
    {
        game.OnGameLaunchedSuccessfully(RVConstants.SCENE.GAMEPLAY);
        game.UpdateSleepTimeOut(neverSleep: true);
        game.Host.Find<AnimationManager>()!.Continue = LaunchGameOver;
    }

    public override void GameDidBegin(bool isRegularGame, bool isBotGame, bool isReplay)
    {
        if (!isRegularGame || isReplay || game.IsLessonPending(TutorialType.POWER_CARD)) return;
        var match = game.Host.Find<GameManager>()!;
        _quests.Follow(match);
        match.Run(Begin(isBotGame));
    }

    public override void SoloMatchMovedOn(int steps, int points) => _match.Solo?.MovedOn(steps, points);

    public override void GameDidEnd(bool isSuccessfulMatch, bool isGameOwn)
    {
        _match.Solo?.Ended(isGameOwn, _match.Parameters.streakAchieved, _end.playerScore);
        game.UpdateSleepTimeOut(neverSleep: false);
        foreach (var card in _match.gameplayUsedCards) game.collection.MarkSeen(card, isCard: true);
        var match = game.Host.Find<GameManager>()!;
        // Challenges and lessons can bring a ball that the player hasn't chosen.
        var ball = match.gameStartParameters.GetLocalBallId();
        if (ball == Session.selectedBallID) game.collection.MarkSeen(ball, isCard: false);
        if (_counts)
        {
            var end = _results.End(isGameOwn, isForfeit: !isSuccessfulMatch, _end, match.GetShotStatistics());
            _gameOver = end with { Quests = _quests.Report(isGameOwn, end.Coins, end.Player.Ball) };
            game.survey.UpdateNoOfMatchesPlayed();
        }
        else if (isGameOwn && match.tutorialDriver?.tutorialType == TutorialType.FIRST_OPPONENT)
            _gameOver = _results.EndLesson(_end, match.GetShotStatistics());
        // The result has been recorded by now, so an error while loading images can't lose it.
        if (_gameOver is not null) RVGameOver.LoadArt(game, _gameOver);
        if (_counts && match.matchLog is { } log) Keep(log.Copy(), _match.matchId, _gameOver!, _end);
        Ended?.Invoke();
    }

    /// <summary>Adds the match to the player's past matches.</summary>
    /// <param name="log">The recording of the match.</param>
    /// <param name="matchId">The match's id, also on the server.</param>
    /// <param name="booked">The recorded result. Its trophies replace those in the log, which only knows what could be won or lost.</param>
    /// <param name="end">The final scores as displayed. In a tug of war they differ from those in the log.</param>
    void Keep(MultiplayerMatchLog log, string matchId, MatchEnd booked, GameEndParameters end) =>
        game.BattleLogs.UpdateBattleLogDataToFile(() => new()
        {
            matchId = matchId,
            win = booked.HasWon,
            court = log.data.generalData.courtSettings?.assetBundleName ?? "",
            battleMetaData = MatchSummaryData.FromMatchLogData(log.data) with
            {
                lps = end.localPlayerScore, eps = end.enemyPlayerScore, wtc = booked.HasWon ? booked.Trophies : 0,
                ltc = booked.HasWon ? 0 : booked.Trophies,
            },
            replayLog = log.ToJson(),
        });

    public override GameStartParameters GetGameStartParameters() => _match.Parameters;

    public override MultiplayerMatch? GetCurrentMatch() => PlayerVsPlayer.Find(game.Host)?.currentMatch;

    public override void GameWasCancelled(bool isForgotten)
    {
        var session = PlayerVsPlayer.Find(game.Host);
        if (!_counts)
        {
            session?.CallOff();
            return;
        }
        // Only the server knows what this match counts for, so reload the game with the server's data. If the connection was lost for too
        // long, the menu then shows how the match ended.
        var why = session is { WasOutOfReach: true } ? "Alert_Line_gone_for_too_long"
            : isForgotten ? "Alert_Match_forgotten"
            : "Alert_Match_counts_for_nobody";
        if (session is not { WasOutOfReach: true }) game.MissedMatches.NoteVoid(_match.matchId);
        Session.DisplayPopUP_withButtons(why, "alert", why, wayOn: "continue");
    }

    public override void IncrementPVPEventLoseCount() => Session.UserProfile.stats.total_event_lost++;

    public override void IncrementPVPEventWinCount() => Session.UserProfile.stats.total_events_won++;

    public override CardModel? GetCardModelWithId(string cardId) => Configuration.GetCardItemWithID(cardId);

    public override BallModel? GetBallItem(string ballId) => Configuration.GetBallItemWithID(ballId);

    public override SpawnBoxesModel? GetSpawnBoxesModel(string? spawnWeightsId) =>
        Configuration.GetSpawnBoxesModelWithId(spawnWeightsId ?? "");

    public override MultiplayerCardData GetCardDataForLocalPlayerCard(string cardId, int uniqueCardId) => Session.GetCardData(
        GetCardModelWithId(cardId) ?? throw new KeyNotFoundException($"There is no card \"{cardId}\"."), uniqueCardId);

    public override void LocalCardConsumed(string canonicalCardId) => _match.gameplayUsedCards.Add(canonicalCardId);

    public override List<CardModel> GetLocalPlayerSelectedCardModels() => _match.Cards;

    public override WagerGateWayInfo? GetCurrentChallengeInfo() => _match.Court;

    public override int GetTrajectoryDirection() => 1;

    public override AimConfig GetAimConfig() => Configuration.aimConfig ?? new();

    /// <summary>Returns the aim guide. Players without an average score yet are always shown how to throw.</summary>
    public override AimGuideConfig GetAimGuideConfig(string id)
    {
        var guide = Configuration.GetAimGuideConfigModel(id) ?? new();
        return GetPlayerAverageScorePerSecond() > 0 ? guide : guide with { showSlingShotInstructionsAtStart = true };
    }

    public override string GetAimGuideConfigIdWithFTUE(TutorialType tutorial) => tutorial switch
    {
        TutorialType.SLINGSHOT => GetMasterValues().SlingshotAimGuideConfig,
        TutorialType.FIRST_OPPONENT => GetMasterValues().FirstOpponentAimGuideConfig,
        TutorialType.POWER_CARD => GetMasterValues().PowerCardAimGuideConfig,
        TutorialType.SECOND_OPPONENT => GetMasterValues().SecondOpponentAimGuideConfig,
        _ => "",
    };

    public override BotUser? GetBotUser() => _match.Parameters.botUser;

    public override float GetPlayerAverageScorePerSecond() => Session.SpecialStats.avgBallPerSec;

    public override RGMasterValues GetMasterValues() => Configuration.RGMasterValues;

    public override bool IsCheatEnabled() => RVConstants.IsDevelopment || GetMasterValues().enableCheat;

    public override string GetProfileId(bool localPlayer, bool forAnalytics) =>
        localPlayer ? Session.UserID : PlayerVsPlayer.Find(game.Host)?.opponentID ?? GetBotUser()?.botDetails?.botProfile ?? "";

    public override void InitGameEndParameters() => _end = new();

    public override GameEndParameters GetGameEndParameters() => _end;

    public override bool IsSoundOn() => Session.UserProfile.sounds;

    public override bool IsMusicOn() => Session.UserProfile.music;

    public override HapticsManager GetHapticsManager() => game.Managers!.hapticsManager;

    // The player's statistics count the cards when the match is reported, as on the server.
    public override void IncrementBoosterCardUsedAchievement() => _match.boosterCardsUsedInGame++;

    /// <summary>Shows the results, or returns to the menu if the match has none.</summary>
    void LaunchGameOver()
    {
        if (_match.Solo is { } solo) solo.ShowResults();
        // The results of an event's match against an opponent are shown in the menu, not here.
        else if (_match.Parameters.gameType != RGGameType.SpecialEvent_PVP_Streak && _gameOver is { } end) RVGameOver.Open(game, end);
        // A replay needs no fade: its picture shrinks into the television in the list of past matches.
        else game.LoadScene(RVConstants.SCENE.MAINMENU, showAnim: !_match.Parameters.isReplay);
    }

    /// <summary>
    /// Reports the start of play to the server. Without a connection, the match pauses until there is one or the player gives up.
    /// </summary>
    IEnumerator<Wait> Begin(bool isBotGame)
    {
        var validator = game.InternetValidator;
        if (!validator.IsInternetAvailable)
        {
            using var pause = game.Holds.match.Take();
            while (true)
            {
                var look = validator.ForceCheckInternetReachability();
                yield return Wait.For(look);
                if (look.Result) break;

                bool? goesOn = null;
                game.AskToTryAgain(() => goesOn = true, () => goesOn = false);
                yield return Wait.Until(() => goesOn is not null);
                if (goesOn is true) continue;
                game.LoadScene(RVConstants.SCENE.MAINMENU);
                yield break;
            }
        }
        // The match may have ended in the meantime, for example because the player was away for too long.
        if (game.Host.Find<GameManager>()!.gsm.DidGameEnd()) yield break;
        _counts = true;
        _results.Begin(isBotGame);
        game.Host.Find<GameManager>()!.Run(NoteScores());
    }

    /// <summary>Saves the current score regularly, so that the list of past matches has it even if the game crashes.</summary>
    IEnumerator<Wait> NoteScores()
    {
        var (match, figures) = (game.Host.Find<GameManager>()!, new GameEndParameters());
        for (var noted = (-1, -1); !match.gsm.DidGameEnd() && match.matchLog is { } log;)
        {
            match.metaStateHelper.WriteFigures(figures);
            var scores = (figures.localPlayerScore, figures.enemyPlayerScore);
            if (scores != noted)
                game.BattleLogs.NoteOpenMatch(new()
                {
                    matchId = _match.matchId,
                    court = log.data.generalData.courtSettings?.assetBundleName ?? "",
                    battleMetaData = MatchSummaryData.FromMatchLogData(log.data) with
                    {
                        lps = scores.localPlayerScore, eps = scores.enemyPlayerScore
                    },
                });
            noted = scores;
            yield return Wait.RealSeconds(BetweenNotes);
        }
    }
}
