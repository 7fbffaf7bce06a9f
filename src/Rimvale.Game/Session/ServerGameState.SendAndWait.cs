namespace Rimvale.Game;

partial class ServerGameState
{
    /// <summary>The number of changes whose responses the player is waiting for.</summary>
    int _waiting;

    /// <summary>The last change for which the player has stopped waiting. It is done when the response has arrived.</summary>
    IPending? _left;

    /// <summary>The price of the change in <see cref="_left"/>. The player can't spend it until the response has arrived.</summary>
    (SG_COST_TYPE Currency, long Amount) _held;

    /// <summary>
    /// Returns whether the player could pay a price if an earlier purchase weren't on its way. If so, lets them wait for that purchase,
    /// which may be the one that they want.
    /// </summary>
    public bool WaitForPurchase(SG_COST_TYPE currency, long price)
    {
        if (_left is not { IsDone: false } purchase || currency != _held.Currency
            || game.gameSessionManager.HudInfo.Of(currency) + _held.Amount < price) return false;
        var steps = Run(WaitFor(purchase, static () => { }));
        Host.CurrentAction?.Await(steps);
        return true;
    }

    /// <summary>
    /// Sends a change that the player waits for. This overload is for callers that need the response only if the server made the change.
    /// </summary>
    /// <param name="made">
    /// Called with the response if the server made the change, even if the player has stopped waiting. Update the player's data here.
    /// </param>
    /// <param name="answered">
    /// Called once: with true if the server made the change while the player waited, and otherwise with false. Continue on the screen here.
    /// </param>
    /// <param name="price">The price of the change.</param>
    /// <param name="refused">
    /// Called if the server refuses a request with <see cref="UpdateAttribute.MayBeRefused"/>. Tell the player why here.
    /// </param>
    public void SendAndWait<TAnswer>(UpdateRequest<TAnswer> request, Action<TAnswer> made, Action<bool> answered,
        (SG_COST_TYPE Currency, long Amount) price = default, Action? refused = null) where TAnswer : UpdateResult
    {
        var hasLeft = false;
        SendAndWait(
            request,
            answer =>
            {
                var isMade = answer is { validationResult: true };
                if (isMade) made(answer!);
                else if (answer is not null) refused?.Invoke();
                if (!hasLeft) answered(isMade);
            },
            () =>
            {
                hasLeft = true;
                answered(false);
            },
            price);
    }

    /// <summary>
    /// Sends a change that only the server can decide about, such as a purchase, and lets the player wait for the response. Without a
    /// connection nothing is sent, and the player can try again or cancel. If the connection is lost afterwards, the player can leave. The
    /// server then makes the change later.
    /// </summary>
    /// <param name="answered">
    /// Called once with the response, or with null if the change failed. Requests with <see cref="UpdateAttribute.MayBeRefused"/> also get
    /// a response if the server refuses. If the player leaves, this is called after <paramref name="left"/>, perhaps much later.
    /// </param>
    /// <param name="left">Called if the player cancels or leaves.</param>
    /// <param name="price">
    /// The price of the change. If the player leaves, it is taken from their balance until the response arrives, so that they can't spend
    /// it on something else as well. Then <paramref name="answered"/> must deduct it if the server made the change.
    /// </param>
    public void SendAndWait<TAnswer>(UpdateRequest<TAnswer> request, Action<TAnswer?> answered, Action? left = null,
        (SG_COST_TYPE Currency, long Amount) price = default) where TAnswer : UpdateResult
    {
        var steps = Run(Steps());
        // The button that the player pressed stays locked until the response arrives.
        Host.CurrentAction?.Await(steps);

        IEnumerator<Wait> Steps()
        {
            var hasLeft = false;
            var online = game.InternetValidator.ForceCheckInternetReachability();
            using (new ResponseWait(game, () => hasLeft = true)) yield return Wait.Until(() => online.IsCompleted || hasLeft);
            if (hasLeft)
            {
                left?.Invoke();
                yield break;
            }
            if (!online.Result)
            {
                game.AskToTryAgain(() => SendAndWait(request, answered, left, price), left);
                yield break;
            }

            // If an earlier change is still on its way, wait for that one instead, and don't send this one. It may be the same purchase. If
            // not, the player should see first what the earlier change has brought.
            var earlier = _left is { IsDone: false } ? _left : null;
            var change = earlier ?? Update(request, (answer, _) => ReturnHeld(() => answered(answer)));
            yield return Wait.For(Run(WaitFor(change, () =>
            {
                (hasLeft, _left) = (true, change);
                if (earlier is null) Hold(price.Currency, price.Amount);
            })));
            if (hasLeft || earlier is not null) left?.Invoke();
        }
    }

    /// <param name="left">Called if the player leaves before the response arrives.</param>
    IEnumerator<Wait> WaitFor(IPending change, Action left)
    {
        var hasLeft = false;
        // The player is waiting, so don't wait for the next retry.
        game.Outbox.TryAgain();
        _waiting++;
        using (new ResponseWait(game, () => hasLeft = true, isSaved: true)) yield return Wait.Until(() => change.IsDone || hasLeft);
        _waiting--;
        // The response may have arrived at the moment when the player left.
        if (!change.IsDone) left();
    }

    /// <summary>Takes the price of a change from the player's balance until the response arrives.</summary>
    void Hold(SG_COST_TYPE currency, long price)
    {
        var session = game.gameSessionManager;
        _held = (currency, Math.Min(price, session.HudInfo.Of(currency)));
        session.HudInfo.Add(currency, -_held.Amount);
        if (price > 0) session.UpdateHUDUI();
    }

    /// <summary>Gives back what was taken from the balance. Then the sender of the change deducts what the server has charged.</summary>
    void ReturnHeld(Action deduct)
    {
        var (scores, (currency, amount)) = (game.gameSessionManager.HudInfo, _held);
        var left = scores.Of(currency);
        scores.Add(currency, amount);
        _held = default;
        deduct();
        if (amount > 0 && scores.Of(currency) > left) game.gameSessionManager.UpdateHUDUI();
    }
}
