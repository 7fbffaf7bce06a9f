namespace Rimvale.Game;

/// <summary>How all of the game speaks to the player when they must listen.</summary>
public static class CustomPopupHelper
{
    /// <summary>Raises an alert. It is shown when those before it are answered.</summary>
    public static void CreateAlert(this MainGameHandler game, AlertContainer alert)
    {
        alert = game.diskWatch.Correct(alert);
        if (alert.AnalyticsId == RVConstants.Alert_No_internet)
        {
            var run = game.runTimeInfoHandler;
            game.metaAnalyticsManager.TriggerPelloraInternetDisconnectEvent(run.connectionALertType, run.EventdebugResponseStr);
        }
        game.popupController.ShowAlert(alert);
    }

    /// <summary>Takes away the alert that the player sees.</summary>
    public static void ClearPopups(this MainGameHandler game) => game.popupController.ForceCloseCurrentPopup();
}
