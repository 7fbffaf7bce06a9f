using System.Globalization;
using static Rimvale.Shared.RVAnalytics;

namespace Rimvale.Game;

/// <summary>
/// Logs analytics events of the game outside the matches. Some features log their own events without it. Matches log theirs through this
/// class, so that those events contain data about the player.
/// </summary>
public sealed class MetaAnalyticsManager(MainGameHandler game) : MatchAnalytics(game.RVAnalytics)
{
    /// <summary>The number of wins in the first lessons. Analytics don't count them: players repeat these lessons until they win.</summary>
    const int WonInFirstSteps = 2;

    public override string UserId => Session.CurrentUserGuestID;

    public override long GameNumber => Session.NumberOfMatchesPlayed - 1;

    public override bool IsInFirstSteps => !Session.TutorialFinished(TutorialType.ALL);

    GameSessionManager Session => game.gameSessionManager;

    /// <summary>
    /// Whether the player is in one of the first matches after the tutorial, or on the way to it. Additional events are logged for these
    /// matches.
    /// </summary>
    bool IsInFirstGames => GameNumber >= 1 && GameNumber <= game.rgVDDataHolder.RGMasterValues.postFTUEGamesCount;

    long GamesWon => Session.UserProfile.stats.matches_won - WonInFirstSteps;

    LocalNotes<VisitNotes> Visits => field ??= new(game, "Visits");

    string CourtName => Session.challengeInfo?.NameForAnalytics ?? "";

    string BallName => game.rgVDDataHolder.GetBallName(Session.selectedBallID);

    /// <summary>
    /// Logs that coins or gems were spent (<see cref="Event.PelloraCurrencySink"/>) or earned (<see cref="Event.PelloraCurrencySource"/>).
    /// Ignores all other events.
    /// </summary>
    public void TriggerCurrencySinkEvent(
        Event what, RimvaleCurrencyType currencyType, long amount, string name, string details, string modalType, long count)
    {
        if (what is not (Event.PelloraCurrencySink or Event.PelloraCurrencySource)) return;
        LogEvent(
            what,
            [
                ("type", currencyType), ("amount", amount), ("name", name), ("details", details), ("modal_type", modalType),
                .. count > 0 ? [("count", count)] : Array.Empty<(string, object?)>(),
            ]);
    }

    public void TriggerCourtUnlockEvent(string courtName) => LogEvent(Event.PelloraCourtUnlock, ("court_name", courtName));

    /// <summary>Logs that a box was opened, and what was in it.</summary>
    public void TriggerPelloraBoxOpenEvent(BoxDataForAnalyticsModel box) => LogEvent(
        Event.PelloraBoxOpen,
        ("box_type", box.box_type),
        ("box_source", box.box_source),
        ("unlock_time", box.unlock_time),
        ("unlock_time_left", box.unlock_time_left),
        ("unlock_cost", box.unlock_cost),
        ("slot", box.slot),
        ("num_empty_slots", box.num_empty_slots),
        ("currency_received", $"gems_{box.hard_currency_received} coins_{box.soft_currency_received}"),
        ("challenge_points_spent", box.challenge_points_spent),
        ("cards_balls_received", $"cards_{box.cardsReceived} balls_{box.ballsReceived}"));

    public void TriggerMessageRead(string type, string id, string timeRead) =>
        LogEvent(Event.PelloraMessageRead, ("type", type), ("id", id), ("time_read", timeRead));

    public void TriggerMessageEngage(string type, string id, string optionId) =>
        LogEvent(Event.PelloraMessageEngage, ("type", type), ("id", id), ("option_id", optionId));

    public void TriggerFTUEMessageShownEvent(params IEnumerable<(string Key, object? Value)> data) =>
        LogEvent(Event.PelloraFtueMessageShow, data);

    /// <summary>Logs that a quest has progressed or was claimed.</summary>
    public void TriggerQuestEvent(UserQuests quest)
    {
        var name = quest.Details.questAnalyticName is "" ? quest.Details.questName : quest.Details.questAnalyticName;
        var (status, claimStatus) = quest switch
        {
            { claim_status: true } => ("Completed", "Claimed"),
            { IsReadyToClaim: true } => ("Completed", "Ready To Claim"),
            _ => ("In Progress", "In Progress"),
        };
        LogEvent(
            Event.Quest,
            ("id", quest.quest_id),
            ("type", quest.Category == QuestCatagory.DAILY ? "Daily Quest" : "All Time Quest"),
            ("name", name.ToUpperInvariant().Replace("{0}", quest.goal.ToString(CultureInfo.InvariantCulture), StringComparison.Ordinal)),
            ("status", status),
            ("claim_status", claimStatus));
    }

    public void TriggerPelloraInternetDisconnectEvent(string errorType, string description) =>
        LogEvent(Event.PelloraInternetDisconnect, ("error_type", errorType), ("description", description));

    /// <summary>Logs that a step of the tutorial is finished.</summary>
    /// <param name="tutorialType">The step.</param>
    /// <param name="shots">The shots of the match, or null if the step wasn't a match.</param>
    public void TriggerFTUEStageEnd(TutorialType tutorialType, ShotStatistics? shots) => LogEvent(
        Event.PelloraFtueStageEnd,
        [
            ("step", GetFTUEStepName(tutorialType)),
            .. shots is null
                ? Array.Empty<(string, object?)>()
                : [("total_shots", shots.NumShots), ("shots_made", shots.NumShotsMade), ("clean_shots_made", shots.numCleanShots)],
        ]);

    /// <summary>
    /// Logs that a screen on the way to a match was opened, if this is one of the player's first matches after the tutorial.
    /// </summary>
    /// <param name="panelType">The screen.</param>
    /// <param name="onLaunch">Whether the game has only just started.</param>
    public void TriggerPostFTUEGamePlayAnalytics(PANEL_TYPE panelType, bool onLaunch)
    {
        if (!IsInFirstGames) return;
        var counts = Visits.Known.counts;
        var screen = $"{GameNumber} {panelType}";
        var visits = counts[screen] = counts.GetValueOrDefault(screen) + 1;
        Visits.Save();
        LogEvent(
            Event.MainMenuToGamePlay,
            [
                ("game_number", GameNumber),
                ("screen_name", panelType),
                ("visit_count", visits),
                .. panelType == PANEL_TYPE.MainMenu ? [("on_launch", onLaunch)] : Array.Empty<(string, object?)>(),
            ]);
    }

    public override void TriggerPostFTUEGameStartEvent()
    {
        if (!IsInFirstGames) return;
        LogEvent(
            Event.PostFTUE_GameStart,
            ("game_number", GameNumber),
            ("games_won", GamesWon),
            ("selected_ball_id", Session.selectedBallID),
            ("ball_name", BallName),
            ("court_name", CourtName));
    }

    public override void TriggerPostFTUEGameEndEvent(string matchResult, ShotStatistics shots)
    {
        if (!IsInFirstGames) return;
        (string, object?)[] data =
            [("game_number", GameNumber), ("games_won", GamesWon), ("match_result", matchResult), .. ShotsByZone(shots)];
        LogEvent(Event.PostFTUE_GameEnd, AnalyticsType.ANALYTICS_ONLY, data);
        LogEvent(
            Event.PostFTUE_GameEnd,
            AnalyticsType.ENGAGEMENT_ONLY,
            [.. data, ("ball_name", BallName), ("court_name", CourtName), .. CleanShotsByZone(shots)]);
    }
}

/// <summary>
/// The number of times that the player has visited each screen, counted separately for each of the first matches. The keys consist of the
/// match's number and the screen, such as "3 MainMenu".
/// </summary>
public sealed record VisitNotes
{
    public Dictionary<string, int> counts { get; set; } = [];
}
