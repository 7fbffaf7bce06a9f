namespace Rimvale.Game;

/// <summary>The methods with which all of the game shows and closes alerts.</summary>
public static class CustomPopupHelper
{
    /// <summary>The time between two checks whether the connection is back, in real seconds.</summary>
    const float PauseBetweenChecks = 5;

    /// <summary>Shows an alert after the earlier ones are answered, or in their place if its priority is higher.</summary>
    public static void CreateAlert(this MainGameHandler game, AlertContainer alert)
    {
        alert = game.DiskWatch.Correct(game.ServerCompatibility.Correct(alert));
        // Only ask whether to try again if there is a button for it.
        if (alert.Description.Text == RVConstants.Alert_No_internet && !alert.Buttons.Any(static button => button.Id == RVConstants.Try_Again))
            alert = alert with { Description = RVConstants.Alert_Offline };
        if (alert.AnalyticsId == RVConstants.Alert_No_internet)
        {
            var run = game.runTimeInfoHandler;
            game.metaAnalyticsManager.TriggerPelloraInternetDisconnectEvent(run.connectionALertType, run.EventdebugResponseStr);
        }
        game.popupController.ShowAlert(alert);
    }

    /// <summary>
    /// Shows an alert at once, or after the match if the player is in one. Use this for the response to a request for which the player
    /// doesn't have to wait: on a bad connection, it can take so long that they have begun a match.
    /// </summary>
    public static void CreateAlertAfterMatch(this MainGameHandler game, AlertContainer alert) =>
        game.ShowAfterMatch(() => game.CreateAlert(alert));

    /// <summary>Tells the player why something failed, by default that there is no connection, and lets them try it again.</summary>
    /// <param name="left">Called if the player cancels, or the alert closes without an answer.</param>
    /// <param name="asker">The component that asks. If it is destroyed before the answer, no callback is called.</param>
    /// <param name="canLeave">
    /// Whether the player can cancel. If not, any way of closing the alert tries again, because nothing else would start another attempt.
    /// An alert about a lost connection then closes by itself as soon as the connection is back.
    /// </param>
    public static void AskToTryAgain(
        this MainGameHandler game, Action tryAgain, Action? left = null, Component? asker = null, bool canLeave = true,
        string why = RVConstants.Alert_No_internet, string? analyticsId = null)
    {
        var (connection, isAnswered) = (game.InternetValidator, false);
        var waitsForConnection = !canLeave && why == RVConstants.Alert_No_internet && !connection.IsInternetAvailable;
        Action<string> hear = answer =>
        {
            if (answer == RVConstants.Try_Again || !canLeave) tryAgain();
            else left?.Invoke();
        };
        if (asker is not null) hear = asker.OnceWhileAlive(hear);
        game.CreateAlert(new(why, canLeave ? [RVConstants.Cancel, RVConstants.Try_Again] : [RVConstants.Try_Again], answer =>
        {
            isAnswered = true;
            hear(answer);
        })
        {
            AnalyticsId = analyticsId ?? why, IsStillValid = waitsForConnection ? () => !connection.IsInternetAvailable : null,
        });
        if (waitsForConnection) game.Run(Check());

        IEnumerator<Wait> Check()
        {
            while (true)
            {
                yield return Wait.RealSeconds(PauseBetweenChecks);
                if (isAnswered) yield break;
                yield return Wait.For(connection.FindConnection());
            }
        }
    }

    /// <summary>Closes the alert that is shown.</summary>
    public static void ClearPopups(this MainGameHandler game) => game.popupController.ForceCloseCurrentPopup();
}
