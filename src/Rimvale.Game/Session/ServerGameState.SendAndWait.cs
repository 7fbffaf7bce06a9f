namespace Rimvale.Game;

partial class ServerGameState
{
    /// <summary>
    /// Sends a change that the player waits for. This overload is for callers that need the response only if the server made the change.
    /// </summary>
    /// <param name="made">Called with the response if the server made the change.</param>
    /// <param name="answered">Called once, with true if the server made the change, and otherwise with false.</param>
    public void SendAndWait<TAnswer>(UpdateRequest<TAnswer> request, Action<TAnswer> made, Action<bool> answered)
        where TAnswer : UpdateResult => SendAndWait(
            request,
            answer =>
            {
                if (answer is not null) made(answer);
                answered(answer is not null);
            },
            () => answered(false));

    /// <summary>
    /// Sends a change that the player waits for, such as a claim. All input is blocked until the server responds. Without a connection
    /// nothing is sent, and the player can try again or cancel.
    /// </summary>
    /// <param name="answered">
    /// Called once with the response, or with null if the change failed. Requests with <see cref="UpdateAttribute.MayBeRefused"/> also get
    /// a response if the server refuses.
    /// </param>
    /// <param name="left">Called instead if the player cancels.</param>
    public void SendAndWait<TAnswer>(UpdateRequest<TAnswer> request, Action<TAnswer?> answered, Action? left = null)
        where TAnswer : UpdateResult
    {
        var steps = Run(Steps());
        // The button that the player pressed stays locked until the response arrives.
        Host.CurrentAction?.Await(steps);

        IEnumerator<Wait> Steps()
        {
            var online = game.InternetValidator.ForceCheckInternetReachability();
            using (game.Holds.TouchLock.Take())
            using (game.Holds.lockBackBtnAction.Take())
            using (RVPopupCanvas.Of(Host).EnableLoadingSpinner())
            {
                yield return Wait.For(online);
                if (online.Result)
                {
                    var (isAnswered, given) = (false, default(TAnswer));
                    UpdateGameState(request, answer => (isAnswered, given) = (true, answer));
                    yield return Wait.Until(() => isAnswered);
                    answered(given);
                    yield break;
                }
            }
            game.AskToTryAgain(() => SendAndWait(request, answered, left), left);
        }
    }
}
