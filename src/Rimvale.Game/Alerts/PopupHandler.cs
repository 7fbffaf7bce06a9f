namespace Rimvale.Game;

/// <summary>The queue of the game's alerts. They are shown one at a time, in every scene.</summary>
public sealed class PopupHandler : Component
{
    const string OnForceClose = "OnForceClose";

    readonly Queue<AlertContainer> AlertQueue = [];
    double _end;
    RVPopupCanvas? _canvas;
    PopupController? _view;

    /// <summary>The alert that is shown, or null.</summary>
    public AlertContainer? CurrentAlertInfo { get; private set; }

    /// <summary>The shown alert and all waiting ones, in order.</summary>
    public IReadOnlyList<AlertContainer> Unanswered => CurrentAlertInfo is null ? [] : [CurrentAlertInfo, .. AlertQueue];

    /// <summary>
    /// Shows an alert after the earlier ones are answered, or in their place if its priority is higher. If a button press raised the alert,
    /// that button takes no presses until the alert is done.
    /// </summary>
    public void ShowAlert(AlertContainer alert)
    {
        alert.IsDone = false;
        Host.CurrentAction?.Await(alert);
        if (TryTakePlace(alert)) return;
        var isInTheWay = alert.priority == AlertContainer.Priority.High && CurrentAlertInfo?.priority == AlertContainer.Priority.Normal;
        if (isInTheWay)
            while (AlertQueue.TryDequeue(out var waiting))
                Run(Answer(waiting, OnForceClose));
        AlertQueue.Enqueue(alert);
        if (isInTheWay) ForceCloseCurrentPopup();
        else ShowNext();
    }

    /// <summary>Closes the shown alert. The next one follows.</summary>
    public void ForceCloseCurrentPopup() => _view?.Close(OnForceClose);

    protected override void OnFrame()
    {
        if (Clock.RealNow > _end || CurrentAlertInfo?.IsStillValid?.Invoke() == false) ForceCloseCurrentPopup();
    }

    protected override void OnDestroyed()
    {
        // These alerts can't be answered any more. Mark them as done, because buttons may be waiting for them.
        foreach (var alert in AlertQueue) alert.IsDone = true;
        if (CurrentAlertInfo is not null) CurrentAlertInfo.IsDone = true;
    }

    /// <summary>
    /// Lets an alert take the place of the shown one, if that no longer applies but looks the same. Otherwise, the player would see the
    /// same alert twice in a row when a request fails while they are asked whether to wait for it.
    /// </summary>
    bool TryTakePlace(AlertContainer alert)
    {
        if (_view is not { IsClosing: false } || CurrentAlertInfo is not { } shown || shown.IsStillValid?.Invoke() != false
            || !alert.LooksLike(shown)) return false;
        (CurrentAlertInfo, _end) = (alert, Clock.RealNow + alert.Seconds);
        Run(Answer(shown, OnForceClose));
        return true;
    }

    void ShowNext()
    {
        if (CurrentAlertInfo is not null || IsDestroyed || !AlertQueue.TryDequeue(out var alert)) return;
        // The alert may have become pointless while it waited.
        if (alert.IsStillValid?.Invoke() == false)
        {
            Run(Answer(alert, OnForceClose));
            ShowNext();
            return;
        }
        (CurrentAlertInfo, _end) = (alert, Clock.RealNow + alert.Seconds);
        _canvas ??= RVPopupCanvas.Build(Object, CanvasOrder.Alerts);
        _view = _canvas.InstantiateGameobject(new PopupController(alert, answer => Run(Answer(CurrentAlertInfo, answer)), OnAlertClose));
    }

    void OnAlertClose()
    {
        (_view, CurrentAlertInfo) = (null, null);
        ShowNext();
    }

    /// <summary>
    /// Passes the answer to the alert's callback. The alert is done when everything that the callback started has finished.
    /// </summary>
    IEnumerator<Wait> Answer(AlertContainer alert, string answer)
    {
        PlayerAction? playerAction = null;
        try
        {
            playerAction = Host.RunPlayerAction(() => alert.CallBack?.Invoke(answer));
            yield return Wait.For(playerAction);
        }
        finally
        {
            playerAction?.End();
            alert.IsDone = true;
        }
    }
}
