namespace Rimvale.Game;

/// <summary>The daily calendar: the player's current day and its reward. The server decides when the next day begins.</summary>
public sealed class DailyCalendarManager
{
    readonly MainGameHandler _game;

    public DailyCalendarManager(MainGameHandler game)
    {
        _game = game;
        game.SessionParts.Register<CalendarInfo>(ApplyServerData);
    }

    /// <summary>Raised when the server has sent the calendar, or a reward was claimed.</summary>
    public Signal<Action> OnChanged { get; } = new();

    public CalendarInfo Today { get; private set; } = new();

    /// <summary>This month's rewards. They are known even before the server has sent the player's day.</summary>
    public DailyCalendarInfo Month => _game.rgVDDataHolder.dailyCalendarInfos[
        (Today.month > 0 ? Today.month : DateTimeOffset.FromUnixTimeSeconds(_game.serverTimer.ServerTimeStamp).Month) - 1];

    /// <summary>
    /// When the next reward can be claimed, in seconds of the server's time. If the month ends before the player's day does, that is the
    /// next month's first reward. 0 after this month's last reward.
    /// </summary>
    public long NextReward => Today.day < CalendarInfo.Days ? Today.due : 0;

    /// <summary>Claims today's reward, and shows it.</summary>
    /// <param name="isDoubled">Whether the player has watched a video to double the reward.</param>
    /// <param name="answered">Called once with whether the reward was claimed.</param>
    public void Claim(bool isDoubled, Action<bool> answered)
    {
        var (month, today) = (Month, Today);
        _game.serverGameState.SendAndWait(
            new ClaimDayRequest(month.objectId, today.day, isDoubled ? 2 : 1),
            answer =>
            {
                today.is_claimed = true;
                if (isDoubled) _game.gameSessionManager.SpecialStats.has_unused_video = false;
                // If the day ended just before the claim arrived, the answer contains no rewards. They are in OwedRewards then.
                if (SessionReader.ReadRewards(answer.rewardDetails) is { } rewards)
                    RewardScreen.Give(_game, rewards, "Daily Calendar Claim", isDoubled, boxSource: "Quest");
                Report(month, today, isDoubled, isOver: false);
                OnChanged.Listeners?.Invoke();
            },
            answered);
    }

    /// <summary>
    /// Replaces the current day with the one from the server, and tells the server if the player sees it for the first time.
    /// </summary>
    public void ApplyServerData(CalendarInfo today)
    {
        var before = Today;
        Today = today;
        if (!today.is_seen && today.day > 0)
        {
            today.MarkSeen(_game.serverTimer.ServerTimeStamp);
            _game.serverGameState.UpdateGameState(new SeeDayRequest(today.day));
        }
        // The previous day ended with its reward unclaimed, so the server grants it by itself. Analytics count it as claimed.
        if (before.CanClaim && (before.month, before.day) != (today.month, today.day))
            Report(_game.rgVDDataHolder.dailyCalendarInfos[before.month - 1], before, isDoubled: false, isOver: true);
        _game.serverGameState.RefreshAt<CalendarInfo>(today.due);
        OnChanged.Listeners?.Invoke();
    }

    void Report(DailyCalendarInfo month, CalendarInfo day, bool isDoubled, bool isOver) => _game.RVAnalytics.LogEvent(
        RVAnalytics.Event.DailyCalendar,
        ("day", day.day),
        ("month", day.month),
        ("status", "Claimed"),
        ("claim_2x_used", isDoubled),
        ("isOnTimerCompletion", isOver),
        ("isAPIFailed", false),
        ("reward", month.rewardInfos[day.day - 1].rewardName));
}
