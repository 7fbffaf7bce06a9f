namespace Rimvale.Game;

/// <summary>
/// Reminds the player on their desktop, while the window is minimised, of what waits for them in the game, and tells them of friends who
/// call.
/// </summary>
public sealed partial class PushNotifications(MainGameHandler game) : Component
{
    const string NOTIFICATION_TITLE = "Rimvale";
    const int PER_DAY_VALUE = 86400;
    const int PER_HOUR_VALUE = 3600;

    /// <summary>The seconds after which the player hears of what they could have done before they left.</summary>
    const int Soon = 300;

    const string AnyIcon = "icon-128";
    const string BoxIcon = "reminder-box";
    const string FreeBoxIcon = "reminder-free";

    static readonly int[] daysToNotify = [1, 3, 5, 7, 14, 30];

    /// <summary>Nobody is called back to a lesson, nor to a game that hasn't begun.</summary>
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

    /// <summary>Reminds of the box that counts down, or else of one that could. Answers whether there is any.</summary>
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

    /// <summary>Says one of some texts after a while.</summary>
    void Schedule(long seconds, string icon, params ReadOnlySpan<string> texts)
    {
        var text = game.GetText(texts[Host.Random.Next(texts.Length)]);
        Host.Notices.Schedule(MakeNotice(text, icon), seconds);
    }

    DesktopNotice MakeNotice(string text, string icon) => new(NOTIFICATION_TITLE, text, Host.Files.Content.PathOf($"art/app/{icon}.svg"));
}
