namespace Rimvale.Game;

/// <summary>The daily calendar: the player's day, and what it brings. The server lets the days pass.</summary>
public sealed class DailyCalendarManager
{
    readonly MainGameHandler _game;

    public DailyCalendarManager(MainGameHandler game)
    {
        _game = game;
        game.SessionParts.Register<CalendarInfo>(ApplyServerData);
    }

    /// <summary>Another day began, or its reward was claimed.</summary>
    public Signal<Action> OnChanged { get; } = new();

    public CalendarInfo Today { get; private set; } = new();

    /// <summary>This month's rewards, also before the server has told the player's day.</summary>
    public DailyCalendarInfo Month => _game.rgVDDataHolder.dailyCalendarInfos[
        (Today.month > 0 ? Today.month : DateTimeOffset.FromUnixTimeSeconds(_game.serverTimer.ServerTimeStamp).Month) - 1];

    /// <summary>When there is another reward, in seconds of the server's time; 0 when there is none this month.</summary>
    public long NextReward => Today.day < CalendarInfo.Days ? Today.day_end : 0;

    /// <summary>Gives the player today's reward, and shows it.</summary>
    /// <param name="isDoubled">Whether they have seen a film for twice as much.</param>
    /// <param name="answered">Hears once whether it was claimed.</param>
    public void Claim(bool isDoubled, Action<bool> answered)
    {
        var (month, today) = (Month, Today);
        _game.serverGameState.SendAndWait(
            new ClaimDayRequest(month.objectId, today.day, isDoubled ? 2 : 1),
            answer =>
            {
                today.is_claimed = true;
                if (isDoubled) _game.gameSessionManager.SpecialStats.has_unused_video = false;
                // If the day ended a moment before, its reward is among those that the player is owed.
                if (SessionReader.ReadRewards(answer.rewardDetails) is { } rewards)
                    RewardScreen.Give(_game, rewards, "Daily Calendar Claim", isDoubled, boxSource: "Quest");
                Report(month, today, isDoubled, isOver: false);
                OnChanged.Tell?.Invoke();
            },
            answered);
    }

    /// <summary>Takes the day over as the server has it.</summary>
    public void ApplyServerData(CalendarInfo today)
    {
        var before = Today;
        Today = today;
        if (!today.is_seen && today.day > 0)
        {
            today.See(_game.serverTimer.ServerTimeStamp);
            _game.serverGameState.UpdateGameState(new SeeDayRequest(today.day));
        }
        // Nobody claimed what the last day brought, and so it is given by itself.
        if (before.CanClaim && (before.month, before.day) != (today.month, today.day))
            Report(_game.rgVDDataHolder.dailyCalendarInfos[before.month - 1], before, isDoubled: false, isOver: true);
        _game.serverGameState.RefreshAt<CalendarInfo>(today.due);
        OnChanged.Tell?.Invoke();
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
