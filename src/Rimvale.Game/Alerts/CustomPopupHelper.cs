namespace Rimvale.Game;

/// <summary>How all of the game speaks to the player when they must listen.</summary>
public static class CustomPopupHelper
{
    /// <summary>Raises an alert. It is shown when those before it are answered.</summary>
    public static void CreateAlert(this MainGameHandler game, AlertContainer alert)
    {
        alert = game.DiskWatch.Correct(game.ServerCompatibility.Correct(alert));
        if (alert.AnalyticsId == RVConstants.Alert_No_internet)
        {
            var run = game.runTimeInfoHandler;
            game.metaAnalyticsManager.TriggerPelloraInternetDisconnectEvent(run.connectionALertType, run.EventdebugResponseStr);
        }
        game.popupController.ShowAlert(alert);
    }

    /// <summary>Tells that there is no connection, or what else stood in the way, and does it again when the player wants to.</summary>
    /// <param name="left">Called when they leave it.</param>
    /// <param name="asker">Who asks. Once they are gone, nobody is called.</param>
    /// <param name="canLeave">Whether the player may. If not, it is done again however the alert goes, for nobody else goes on.</param>
    /// <param name="holds">Whether there is still something to try. When it came by itself, the alert goes.</param>
    public static void AskToTryAgain(
        this MainGameHandler game, Action tryAgain, Action? left = null, Component? asker = null, bool canLeave = true,
        string why = RVConstants.Alert_No_internet,
        string? analyticsId = null, Func<bool>? holds = null)
    {
        Action<string> hear = answer =>
        {
            if (answer == RVConstants.Try_Again || !canLeave) tryAgain();
            else left?.Invoke();
        };
        game.CreateAlert(new(why, canLeave ? [RVConstants.Cancel, RVConstants.Try_Again] : [RVConstants.Try_Again],
            asker?.OnceWhileAlive(hear) ?? hear)
        {
            AnalyticsId = analyticsId ?? why,
            IsStillValid = holds,
        });
    }

    /// <summary>Takes away the alert that the player sees.</summary>
    public static void ClearPopups(this MainGameHandler game) => game.popupController.ForceCloseCurrentPopup();
}
