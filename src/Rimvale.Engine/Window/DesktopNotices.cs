using System.Collections.Concurrent;

namespace Rimvale.Engine;

/// <summary>
/// The notifications that the game shows on the desktop. Scheduled ones only appear while its window is minimised. Until they are due, they
/// wait here and not in the system, so that none appears after the game has ended.
/// </summary>
public sealed class DesktopNotices(Clock clock)
{
    static readonly TimeSpan Moment = TimeSpan.FromMinutes(1);

    readonly List<WaitingNotice> _waiting = [];
    readonly ConcurrentQueue<DesktopNotice> _clicked = [];

    /// <summary>Where the notifications are shown. The game's window sets this. If it is null, none are shown.</summary>
    public IDesktop? Desktop { get; set; }

    /// <summary>The scheduled notifications that haven't been shown yet.</summary>
    public IReadOnlyList<WaitingNotice> Waiting => _waiting;

    public void Schedule(DesktopNotice notice, long seconds) =>
        _waiting.Add(new(notice, clock.MonotonicNow + TimeSpan.FromSeconds(seconds)));

    /// <summary>Shows a notification at once, whether the window is minimised or not.</summary>
    public void Show(DesktopNotice notice) => Desktop?.Show(notice);

    /// <summary>Reports that the player has clicked on a notification. Can be called on any thread.</summary>
    public void Click(DesktopNotice notice) => _clicked.Enqueue(notice);

    /// <summary>Removes all notifications, waiting or visible.</summary>
    public void Clear()
    {
        _waiting.Clear();
        Desktop?.TakeBack();
    }

    /// <summary>Runs the actions of the notifications that the player has clicked on.</summary>
    internal void Frame()
    {
        while (_clicked.TryDequeue(out var notice)) notice.Clicked?.Invoke();
    }

    /// <summary>Shows the notifications that are due. Called while the window is minimised.</summary>
    public void ShowDue()
    {
        var now = clock.MonotonicNow;
        if (!_waiting.Exists(notice => notice.At <= now)) return;
        var due = _waiting.FindAll(notice => notice.At <= now);
        _waiting.RemoveAll(due.Contains);
        // After the computer has slept, many notifications can be due at once. Only the latest still matter.
        var last = due.Max(static notice => notice.At);
        foreach (var notice in due)
            if (notice.At > last - Moment)
                Desktop?.Show(notice.Notice);
    }
}

/// <param name="Icon">The file of the picture beside the text. Some desktops don't show it.</param>
public sealed record DesktopNotice(string Title, string Text, string Icon)
{
    /// <summary>
    /// The action for a click on the notification, besides bringing the game's window to the front. Some desktops don't report clicks.
    /// </summary>
    public Action? Clicked { get; init; }
}

/// <param name="At">The <see cref="Clock.MonotonicNow"/> at which the notification is due.</param>
public sealed record WaitingNotice(DesktopNotice Notice, TimeSpan At);

/// <summary>A desktop that can show notifications.</summary>
public interface IDesktop
{
    void Show(DesktopNotice notice);

    /// <summary>Removes all notifications that are still visible, if the system can do that.</summary>
    void TakeBack();
}
