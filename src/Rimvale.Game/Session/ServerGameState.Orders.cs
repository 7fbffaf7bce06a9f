namespace Rimvale.Game;

partial class ServerGameState
{
    /// <summary>Sends a change that the player waits for, for somebody who only needs to hear whether it was made.</summary>
    /// <param name="made">Takes over what the server answers.</param>
    /// <param name="answered">Hears once whether the change was made.</param>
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
    /// Sends a change that the player waits for, such as a claim: until the server has answered, they can do nothing else. Without a connection nothing
    /// is sent, and they may try again or leave it.
    /// </summary>
    /// <param name="answered">Gets the answer once; nothing when the server refused.</param>
    /// <param name="left">Called in its place when the player left it.</param>
    public void SendAndWait<TAnswer>(UpdateRequest<TAnswer> request, Action<TAnswer?> answered, Action? left = null)
        where TAnswer : UpdateResult
    {
        var steps = Run(Steps());
        // A button that asked rests until then.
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
