using System.Collections.Concurrent;

namespace Rimvale.Engine;

/// <summary>
/// What the game has to say on the desktop while its window is minimised. It waits here and not in the system, so nothing comes after the
/// program's end.
/// </summary>
public sealed class DesktopNotices(Clock clock)
{
    static readonly TimeSpan Moment = TimeSpan.FromMinutes(1);

    readonly List<WaitingNotice> _waiting = [];
    readonly ConcurrentQueue<DesktopNotice> _clicked = [];

    /// <summary>Where they are shown. The window brings the system's desktop; without one nobody sees them.</summary>
    public IDesktop? Desktop { get; set; }

    /// <summary>What has yet to come.</summary>
    public IReadOnlyList<WaitingNotice> Waiting => _waiting;

    public void Schedule(DesktopNotice notice, long seconds) => _waiting.Add(new(notice, clock.UtcNow.AddSeconds(seconds)));

    /// <summary>Shows something at once, whether the window is minimised or not.</summary>
    public void Show(DesktopNotice notice) => Desktop?.Show(notice);

    /// <summary>The player has clicked on a notice. Any thread may tell.</summary>
    public void Click(DesktopNotice notice) => _clicked.Enqueue(notice);

    /// <summary>Forgets what waits, and takes back what is shown.</summary>
    public void Clear()
    {
        _waiting.Clear();
        Desktop?.TakeBack();
    }

    /// <summary>Lets the game hear of the clicks.</summary>
    internal void Frame()
    {
        while (_clicked.TryDequeue(out var notice)) notice.Clicked?.Invoke();
    }

    /// <summary>Shows what is due. The window calls this while it is minimised.</summary>
    public void ShowDue()
    {
        var now = clock.UtcNow;
        if (!_waiting.Exists(notice => notice.At <= now)) return;
        var due = _waiting.FindAll(notice => notice.At <= now);
        _waiting.RemoveAll(due.Contains);
        // When the machine has slept, there may be a heap of them. Only the last still matter.
        var last = due.Max(static notice => notice.At);
        foreach (var notice in due)
            if (notice.At > last - Moment)
                Desktop?.Show(notice.Notice);
    }
}

/// <param name="Icon">The file of the picture beside the text. Not every desktop shows it.</param>
public sealed record DesktopNotice(string Title, string Text, string Icon)
{
    /// <summary>What a click on it does in the game, besides bringing its window to the front. Not every desktop tells of clicks.</summary>
    public Action? Clicked { get; init; }
}

public sealed record WaitingNotice(DesktopNotice Notice, DateTimeOffset At);

/// <summary>A desktop that shows notices beside whatever the player does there.</summary>
public interface IDesktop
{
    void Show(DesktopNotice notice);

    /// <summary>Takes all notices away that are still seen, where the system can do that.</summary>
    void TakeBack();
}
