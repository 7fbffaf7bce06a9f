namespace Rimvale.Game;

/// <summary>
/// The monitor for files that can't be saved, by the game or by its own server. It tells the player the reason. The next alert only comes
/// after everything has been saved, or after the player has tried again. The game goes on, and nothing is lost if there is space again
/// before it ends.
/// </summary>
public sealed class DiskWatch(MainGameHandler game) : Component
{
    /// <summary>
    /// The delay before the alert, in real seconds. A request that waits for the server may show an alert of its own first.
    /// </summary>
    const double Pause = 1;

    double? _since;
    bool _isTold;

    bool IsServerStuck => game.Outbox.DeliveryFailure is { IsUnsaved: true };

    /// <summary>The key of the text that says why files can't be saved. Null if there is no known reason.</summary>
    string? Reason => UnwritableException.FindAlert(Host.Files.Player.Fault) ?? (IsServerStuck ? RVConstants.Alert_UnableToSave : null);

    /// <summary>Corrects an alert that blames the connection although the server's disk is the reason.</summary>
    public AlertContainer Correct(AlertContainer alert)
    {
        // If this alert already says why files can't be saved, don't show another one about that.
        _isTold |= alert.Description.Text == Reason;
        if (alert.Description.Text is not (RVConstants.Alert_No_internet or RVConstants.Alert_DoneLater) || !IsServerStuck) return alert;
        _isTold = true;
        return alert with
        {
            Description = Reason!,
            AnalyticsId = Reason!,
            CallBack = answer =>
            {
                if (answer == RVConstants.Try_Again) Host.Files.Player.WriteAgain();
                alert.CallBack?.Invoke(answer);
            },
        };
    }

    protected override void OnFrame()
    {
        if (Reason is not { } reason)
        {
            _since = null;
            if (game.Outbox.Waiting.Count == 0) _isTold = false;
            return;
        }
        _since ??= Clock.RealNow;
        // The start shows its own alerts about the disk, and a match must not be interrupted.
        if (_isTold || Clock.RealNow - _since < Pause || !game.runTimeInfoHandler.gameLaunched || game.serverGameState.IsInMatch) return;
        _isTold = true;
        game.CreateAlert(new(reason, [RVConstants.Cancel, RVConstants.Try_Again], answer =>
        {
            if (answer != RVConstants.Try_Again) return;
            Host.Files.Player.WriteAgain();
            game.Outbox.TryAgain();
            (_since, _isTold) = (null, false);
        }));
    }

    protected override void OnQuitting() => Host.Files.Player.WriteAgain();
}
