namespace Rimvale.Game;

/// <summary>
/// Tells the player why nothing can be kept on this machine, be it by the game or by its own server: once, until all is saved again.
/// Play goes on meanwhile, and nothing is lost when there is room again before the game ends.
/// </summary>
public sealed class DiskWatch(MainGameHandler game) : Component
{
    /// <summary>The real seconds in which somebody who waits for the server may tell first.</summary>
    const double Pause = 1;

    double? _since;
    bool _isTold;

    bool IsServerStuck => game.Outbox.DeliveryFailure is { IsUnsaved: true };

    /// <summary>The text that tells why; nothing while all can be kept.</summary>
    string? Reason => UnwritableException.FindAlert(Host.Files.Player.Fault) ?? (IsServerStuck ? RVConstants.Alert_UnableToSave : null);

    /// <summary>Who gets nothing from the server takes the connection for lost. When it is the disk, the player hears that instead.</summary>
    public AlertContainer Correct(AlertContainer alert)
    {
        // Whoever couldn't save something may tell so themselves.
        _isTold |= alert.Description.Text == Reason;
        if (alert.Description.Text != RVConstants.Alert_No_internet || !IsServerStuck) return alert;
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
        // The start has questions of its own about the disk, and a match isn't disturbed.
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
