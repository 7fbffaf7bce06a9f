using Response = Rimvale.Game.NotificationData.NotificationRespose;

namespace Rimvale.Game;

/// <summary>
/// Shows the notices about friends, one after the other, on a banner above the menu. Notices wait during lessons, matches, the choice of a
/// ball, the opening of a box, and while an alert is open. That a friend is online isn't shown while the player has a panel open.
/// </summary>
public sealed class NotificationManager(MainGameHandler game) : Component
{
    /// <summary>The real seconds between two banners.</summary>
    const double Between = 1;

    /// <summary>The real seconds without anything open after which nothing more greets a player who has come home.</summary>
    const double Rest = 2;

    readonly List<(FriendNotice Notice, double Since)> notificationsPooled = [];
    NotificationView? _view;
    double _next;
    double _isRestedAt;

    double Now => Clock.RealNow;

    /// <summary>Whether the banner would cover a title.</summary>
    bool IsTitleAbove => RVPopupCanvas.Of(Host).HasPanel;

    public void Add(FriendNotice notice)
    {
        // Who wants to play doesn't wait for who is only there.
        if (notice.Court is not null) Remove(static other => other.Kind == InGameNotificationType.Online);
        notificationsPooled.Add((notice, Now));
    }

    /// <summary>The challenge of a friend, if it still waits for an answer.</summary>
    public FriendNotice? Find(string friend, string challenge) =>
        notificationsPooled.Find(entry => entry.Notice.Friend == friend && entry.Notice.Challenge == challenge).Notice;

    public bool Has(FriendNotice notice) => notificationsPooled.Exists(entry => entry.Notice == notice);

    /// <summary>Takes back what is no longer true. Nobody answers it.</summary>
    public void Remove(Predicate<FriendNotice> isOver)
    {
        notificationsPooled.RemoveAll(entry => isOver(entry.Notice));
        if (_view is { IsDestroyed: false } view && isOver(view.Notice)) view.Leave();
    }

    protected override void OnFrame()
    {
        for (var i = notificationsPooled.Count - 1; i >= 0; i--)
        {
            var (notice, since) = notificationsPooled[i];
            // The friend's clock may be wrong.
            if (notice.End > 0
                && (game.serverTimer.ServerTimeStampInMilliSec >= notice.End || Now - since > PlayVsFriendsController.ChallengeSeconds))
                Answer(notice, Response.Dismissed);
        }
        var isFree = (notificationsPooled.Count > 0 || _view is not null) && game.playVsFriendsController.IsReachable
            && game.popupController.CurrentAlertInfo is null;
        if (!isFree || !game.AndroidNativeHandle.IsEmpty) _isRestedAt = Now + Rest;
        if (_view is { IsDestroyed: true })
        {
            _view = null;
            _next = Now + Between;
        }
        if (_view is not null)
        {
            // It comes again, at its place and for its whole time.
            if (!isFree || _view.IsLow != IsTitleAbove || !CanAnswer(_view.Notice)) _view.Leave();
            return;
        }
        // Who came a while ago is no news.
        if (!isFree) notificationsPooled.RemoveAll(static entry => entry.Notice.Kind == InGameNotificationType.Online);
        else if (Now >= _next) ShowNext();
    }

    /// <summary>A tap may come in the moment in which its time is up. The first of both counts.</summary>
    public void Answer(FriendNotice notice, Response answer)
    {
        if (notificationsPooled.RemoveAll(entry => entry.Notice == notice) == 0) return;
        if (_view is { IsDestroyed: false } view && view.Notice == notice) view.Leave();
        notice.Answered(answer);
    }

    /// <summary>Whether the notice makes sense now: a friend who wants to play must be there, and not in a match.</summary>
    bool CanAnswer(FriendNotice notice) => notice.Court is null || game.friendsList.IsFriendOnline(notice.Friend);

    bool CanShow((FriendNotice Notice, double Since) entry) =>
        CanAnswer(entry.Notice) && (entry.Notice.Kind != InGameNotificationType.Online || Now >= _isRestedAt);

    void ShowNext()
    {
        // Who has gone again is no news either.
        notificationsPooled.RemoveAll(entry =>
            entry.Notice.Kind == InGameNotificationType.Online && !game.friendsList.IsFriendOnline(entry.Notice.Friend));
        if (notificationsPooled.Find(CanShow) is { Notice: { } next })
            _view = NotificationView.Open(game, next, IsTitleAbove, Answer);
    }
}
