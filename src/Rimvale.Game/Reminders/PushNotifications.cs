namespace Rimvale.Game;

/// <summary>
/// The game's desktop notifications: reminders of what waits for the player while the window is minimised, and messages from friends.
/// </summary>
public sealed partial class PushNotifications(MainGameHandler game) : Component
{
    const string NOTIFICATION_TITLE = "Rimvale";
    const int PER_DAY_VALUE = 86400;
    const int PER_HOUR_VALUE = 3600;

    /// <summary>The delay of a reminder about a box that could be opened or started already, in seconds.</summary>
    const int Soon = 300;

    const string AnyIcon = "icon-128";
    const string BoxIcon = "reminder-box";
    const string FreeBoxIcon = "reminder-free";

    static readonly int[] daysToNotify = [1, 3, 5, 7, 14, 30];

    /// <summary>Whether reminders can be scheduled: not during a lesson, nor before the game has started up.</summary>
    bool CanRegister => game.runTimeInfoHandler.isGamelaunchedSuccessfully && !game.IsInLesson;

    protected override void OnPaused()
    {
        if (!CanRegister) return;
        Schedule(2 * PER_DAY_VALUE, AnyIcon, "notofication5", "notofication6", "notofication7");
        foreach (var day in daysToNotify) Schedule(day * PER_DAY_VALUE, AnyIcon, "notofication1", "notofication2");
        if (!ScheduleBoxes()) ScheduleFreeBoxes();
        ScheduleDailyChange();
    }

    protected override void OnResumed(TimeSpan away) => Host.Notices.Clear();

    /// <summary>
    /// Schedules a reminder for the box whose countdown is running, or else for a locked box that could be started. Returns false if there
    /// is neither.
    /// </summary>
    bool ScheduleBoxes()
    {
        var boxes = game.rewardBoxes;
        if (boxes.Held.regular.Find(box => boxes.GetStatus(box) == BOX_STATUS.TIMER_RUNNING) is { } running)
            Schedule(boxes.GetSecondsLeft(running), BoxIcon, "shoe_timer_finished");
        else if (boxes.Held.regular.Exists(box => boxes.GetStatus(box) == BOX_STATUS.LOCKED)) Schedule(Soon, BoxIcon, "notofication8");
        else return false;
        return true;
    }

    void ScheduleFreeBoxes()
    {
        var boxes = game.rewardBoxes;
        if (boxes.FreeBoxes.Count == 0) return;
        var times = boxes.FreeBoxes.Select(boxes.GetSecondsLeft).Where(static left => left > 0).DefaultIfEmpty(Soon);
        foreach (var left in times) Schedule(left, FreeBoxIcon, "notofication3", "notofication4");
    }

    void ScheduleDailyChange()
    {
        if (game.quests.DailyEnd == 0) return;
        var change = game.quests.GetEndTimerForQuest() + PER_HOUR_VALUE;
        Schedule(change, AnyIcon, "notofication10");
        Schedule(change, AnyIcon, "notofication9");
    }

    /// <summary>Schedules a notification with one of the texts, picked at random.</summary>
    void Schedule(long seconds, string icon, params ReadOnlySpan<string> texts)
    {
        var text = game.GetText(texts[Host.Random.Next(texts.Length)]);
        Host.Notices.Schedule(MakeNotice(text, icon), seconds);
    }

    DesktopNotice MakeNotice(string text, string icon) => new(NOTIFICATION_TITLE, text, Host.Files.Content.PathOf($"art/app/{icon}.svg"));
}
