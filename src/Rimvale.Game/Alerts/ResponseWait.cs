namespace Rimvale.Game;

/// <summary>
/// The wait for a response that the player needs before they can go on. It blocks all input until it is disposed. If that takes more than a
/// few seconds, an alert tells the player that there is no connection, and lets them wait longer or leave.
/// </summary>
public sealed class ResponseWait : IDisposable
{
    /// <summary>The time until the alert, in real seconds. It starts again when the player chooses to wait longer.</summary>
    const float Patience = 4;

    readonly MainGameHandler _game;
    readonly Action _left;
    readonly bool _isSaved;
    readonly IDisposable _touchLock;
    readonly IDisposable _spinner;
    IDisposable _backKeyLock;
    bool _isOver;

    /// <param name="left">Called if the player leaves. The wait is over then.</param>
    /// <param name="pressed">The button at whose end the spinner is shown, or null for the middle of the view.</param>
    /// <param name="isSaved">
    /// Whether what the player wants will be done even if they leave, because the outbox has it. The alert then says so.
    /// </param>
    public ResponseWait(MainGameHandler game, Action left, Button? pressed = null, bool isSaved = false)
    {
        (_game, _left, _isSaved) = (game, left, isSaved);
        _touchLock = game.Holds.TouchLock.Take();
        _spinner = RVPopupCanvas.Of(game.Host).EnableLoadingSpinner(pressed);
        _backKeyLock = game.Holds.lockBackBtnAction.Take();
        game.Run(OfferToLeave());
    }

    public void Dispose()
    {
        if (_isOver) return;
        _isOver = true;
        _touchLock.Dispose();
        _spinner.Dispose();
        _backKeyLock.Dispose();
    }

    /// <summary>
    /// Whether the outbox has reported that it can't deliver the change. If the server is down, there is another alert about that.
    /// </summary>
    bool HasFailed => _isSaved && _game.Outbox.DeliveryFailure is { isServerDown: false };

    IEnumerator<Wait> OfferToLeave()
    {
        while (true)
        {
            var end = _game.Host.Clock.RealNow + Patience;
            yield return Wait.Until(() => _isOver || _game.Host.Clock.RealNow >= end || HasFailed);
            if (_isOver) yield break;

            // The player can answer the alert with the back key. Touches stay blocked, except on the alert.
            _backKeyLock.Dispose();
            var answer = "";
            _game.CreateAlert(new(
                _isSaved ? RVConstants.Alert_DoneLater : RVConstants.Alert_No_internet,
                [new(RVConstants.Cancel, _isSaved ? "box_later" : RVConstants.Cancel), RVConstants.Try_Again],
                given => answer = given)
            {
                AnalyticsId = RVConstants.Alert_No_internet, IsStillValid = () => !_isOver,
            });
            yield return Wait.Until(() => _isOver || answer is not "");
            if (_isOver) yield break;

            if (answer != RVConstants.Try_Again)
            {
                Dispose();
                // The request may still be running. Don't let the button that the player pressed wait for it.
                _game.Host.CurrentAction?.End();
                _left();
                yield break;
            }
            _backKeyLock = _game.Holds.lockBackBtnAction.Take();
            _game.Outbox.TryAgain();
        }
    }
}
