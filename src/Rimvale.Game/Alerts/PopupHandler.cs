namespace Rimvale.Game;

/// <summary>Shows the game's alerts, one after the other, in every scene.</summary>
public sealed class PopupHandler : Component
{
    const string OnForceClose = "OnForceClose";

    readonly Queue<AlertContainer> AlertQueue = [];
    double _end;
    RVPopupCanvas? _canvas;
    PopupController? _view;

    /// <summary>The alert that the player sees.</summary>
    public AlertContainer? CurrentAlertInfo { get; private set; }

    /// <summary>All that still have to be answered, in their order.</summary>
    public IReadOnlyList<AlertContainer> Unanswered => CurrentAlertInfo is null ? [] : [CurrentAlertInfo, .. AlertQueue];

    /// <summary>Shows an alert once those before it are answered. A button that raised it rests until then.</summary>
    public void ShowAlert(AlertContainer alert)
    {
        alert.IsDone = false;
        Host.CurrentAction?.Await(alert);
        var isInTheWay = alert.priority == AlertContainer.Priority.High && CurrentAlertInfo?.priority == AlertContainer.Priority.Normal;
        if (isInTheWay)
            while (AlertQueue.TryDequeue(out var waiting))
                Run(Answer(waiting, OnForceClose));
        AlertQueue.Enqueue(alert);
        if (isInTheWay) ForceCloseCurrentPopup();
        else ShowNext();
    }

    /// <summary>Takes the alert away that the player sees. The next one follows.</summary>
    public void ForceCloseCurrentPopup() => _view?.Close(OnForceClose);

    protected override void OnFrame()
    {
        if (Clock.RealNow > _end || CurrentAlertInfo?.IsStillValid?.Invoke() == false) ForceCloseCurrentPopup();
    }

    protected override void OnDestroyed()
    {
        // Nobody is left to answer them, but buttons may wait.
        foreach (var alert in AlertQueue) alert.IsDone = true;
        if (CurrentAlertInfo is not null) CurrentAlertInfo.IsDone = true;
    }

    void ShowNext()
    {
        if (CurrentAlertInfo is not null || IsDestroyed || !AlertQueue.TryDequeue(out var alert)) return;
        (CurrentAlertInfo, _end) = (alert, Clock.RealNow + alert.Seconds);
        _canvas ??= RVPopupCanvas.Build(Object, CanvasOrder.Alerts);
        _view = _canvas.InstantiateGameobject(new PopupController(alert, answer => Run(Answer(alert, answer)), OnAlertClose));
    }

    void OnAlertClose()
    {
        (_view, CurrentAlertInfo) = (null, null);
        ShowNext();
    }

    /// <summary>Tells who raised the alert. It lasts as long as what they do then.</summary>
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
