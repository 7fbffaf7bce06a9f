namespace Rimvale.Game;

/// <summary>
/// A rematch against the same opponent. Either player can ask for it on the results screen. If both agree, the next match opens; otherwise
/// neither can ask again.
/// </summary>
/// <param name="game">The game.</param>
/// <param name="end">The outcome of the last match.</param>
/// <param name="session">The session with the opponent.</param>
/// <param name="results">The results screen.</param>
public sealed class Rematch(MainGameHandler game, MatchEnd end, PlayerVsPlayer session, RVGameOver results) : Component
{
    /// <summary>
    /// The time to answer a request for a rematch, in real seconds, including a visit to the store for coins. Then the request expires for
    /// both players.
    /// </summary>
    public const int SecondsToAnswer = 60;

    /// <summary>
    /// The player who asked waits this many seconds longer than SecondsToAnswer, because the answer may still be on its way.
    /// </summary>
    const int ResponseDelay = 3;

    /// <summary>The timeout for receiving the opponent's cards, in real seconds.</summary>
    const float Patience = 15;

    StoreOutOfPanelInfo? _store;
    double _until;
    bool _isAsking;
    bool _isAsked;
    bool _isOver;

    /// <summary>Whether both players have agreed, so that the next match is about to open.</summary>
    public bool IsAgreed { get; private set; }

    long Fee => end.Court.Cost[0].Coins;

    bool HasFee => game.gameSessionManager.HudInfo.coins >= Fee;

    /// <summary>Asks the opponent for a rematch. If the player can't pay the fee, the store opens first.</summary>
    public void Ask()
    {
        if (HasFee) results.DecideBeforeRematch(Send);
        else Run(GetCoins(new(SG_COST_TYPE.COINS, Fee), () => results.DecideBeforeRematch(Send)));

        void Send()
        {
            // The opponent may have asked for a rematch in the meantime.
            if (_isAsked || IsAgreed) return;
            if (_isOver || !session.checkForRematch())
            {
                End(session.OwnAbsence);
                game.CreateAlert(RematchAlert.Make(end, results.WhyNoRematch!.Value, [RVConstants.Ok], mood: null));
                return;
            }
            (_isAsking, _until) = (true, Clock.RealNow + SecondsToAnswer);
            Show(RematchAlert.MakeWait(end, _until, _ =>
            {
                if (_isAsking) Refuse();
            }));
        }
    }

    protected override void OnCreated()
    {
        Listen(session.OnRematchNews, Hear);
        if (session.IsOver) End(session.OwnAbsence);
        // The opponent saw the results earlier and has already asked.
        else if (session.IsAskedForRematch) Hear(RematchNews.Asked);
    }

    protected override void OnFrame()
    {
        if (_isAsking && Clock.RealNow >= _until + ResponseDelay)
            Close(new("Alert_Rematch_unanswered", Parameter: end.Opponent.Name), Mood.Blink);
        // Keep the session open. If it closed now, the opponent would read that the player has left.
        else if (_isAsked && Clock.RealNow >= _until)
            Close(new("Alert_Rematch_missed", Parameter: end.Opponent.Name), Mood.Calm, isLeaving: false);
    }

    void Hear(RematchNews news)
    {
        if (_isOver || IsAgreed) return;
        switch (news)
        {
            // Both players have asked at the same time.
            case RematchNews.Asked when _isAsking: session.AnswerRematch(isWelcome: true); Begin(); break;
            case RematchNews.Asked:
                (_isAsked, _until) = (true, Clock.RealNow + SecondsToAnswer);
                // The player may be in the store, to buy coins before asking for a rematch themselves.
                _store.IfAlive()?.OnClose();
                Question();
                break;
            case RematchNews.Agreed when _isAsking: Begin(); break;
            // The opponent has refused, or has withdrawn their own request.
            case RematchNews.Refused: Close(new("Alert_Opponent_rejected_request", Parameter: end.Opponent.Name), Mood.Calm); break;
            // The opponent may still be there: after a lost connection, their time to wait can end before the player's time to answer.
            case RematchNews.Left when _isAsked && session.OwnAbsence is null:
                Close(new("Alert_Rematch_missed", Parameter: end.Opponent.Name), Mood.Calm);
                break;
            case RematchNews.Left when _isAsking || _isAsked: Close(session.OwnAbsence, mood: null); break;
            case RematchNews.Left: End(session.OwnAbsence); break;
        }
    }

    void Question() => Show(RematchAlert.MakeQuestion(end, _until, answer =>
    {
        if (!_isAsked) return;
        if (answer != RVConstants.Yes) Refuse();
        else if (HasFee) Accept();
        else Run(GetCoins(new(SG_COST_TYPE.COINS, Fee) { Decorate = ShowWaiting }, Accept, Question));
    }));

    /// <summary>Adds the waiting opponent to the store panel, with a countdown of the time to answer.</summary>
    void ShowWaiting(IUIParent on)
    {
        var face = RematchAlert.AddWaiting(on, end, Mood.Cheer, _until).At(-560, 280);
        face.Object.Scale = new(0.6f);
    }

    /// <summary>
    /// Opens the store. Afterwards calls paid if the player can pay the fee, or else unpaid. Calls neither if the rematch is decided by
    /// then.
    /// </summary>
    IEnumerator<Wait> GetCoins(StoreOutOfPanelInfo store, Action paid, Action? unpaid = null)
    {
        yield return Wait.For(_store = game.OpenPanel(store));
        // The player may still be reading an alert about the purchase.
        yield return Wait.Until(() => game.popupController.CurrentAlertInfo is null);
        if (_isOver || IsAgreed) yield break;
        if (HasFee) paid();
        else unpaid?.Invoke();
    }

    void Accept() => results.DecideBeforeRematch(
        () =>
        {
            // The request may have ended in the meantime, for example because the opponent left.
            if (!_isAsked) return;
            session.AnswerRematch(isWelcome: true);
            Begin();
        },
        () => Run(AskAgain()));

    /// <summary>
    /// Shows the opponent's request again when the store is closed, in which the player may buy gems for a won box or their win streak. The
    /// time to answer doesn't stop.
    /// </summary>
    IEnumerator<Wait> AskAgain()
    {
        yield return Wait.Until(() => Host.Find<StoreOutOfPanelInfo>() is null);
        if (_isAsked) Question();
    }

    /// <summary>Refuses the opponent's request, or withdraws the player's own, and tells the opponent.</summary>
    void Refuse()
    {
        session.AnswerRematch(isWelcome: false);
        Stop("Alert_Rematch_off");
    }

    /// <summary>Shows an alert that closes when the request for a rematch ends.</summary>
    void Show(AlertContainer question) => game.CreateAlert(MoveFace(question) with { IsStillValid = () => _isAsking || _isAsked });

    /// <summary>Hides the opponent's face on the results screen while an alert is open that shows it.</summary>
    AlertContainer MoveFace(AlertContainer alert)
    {
        var face = results.OpponentFace;
        return alert with
        {
            Decorate = (on, panel) =>
            {
                face.IfAlive()?.IsOn = false;
                alert.Decorate!(on, panel);
            },
            CallBack = answer =>
            {
                face.IfAlive()?.IsOn = true;
                if (!IsDestroyed) alert.CallBack?.Invoke(answer);
            },
        };
    }

    /// <summary>Ends the request for a rematch, and shows the player an alert with the outcome.</summary>
    /// <param name="why">Why there is no rematch. Null if the opponent has left.</param>
    void Close(Wording? why, Mood? mood, bool isLeaving = true)
    {
        if (isLeaving) End(why);
        else Stop(why);
        // A high priority replaces all open alerts, such as one about buying coins for the rematch.
        var alert = RematchAlert.Make(end, results.WhyNoRematch!.Value, [], mood) with { priority = AlertContainer.Priority.High };
        game.CreateAlert(mood is null ? alert : MoveFace(alert));
    }

    /// <summary>Ends the request and the session.</summary>
    /// <param name="why">Why there is no rematch. Null if the opponent has left.</param>
    void End(Wording? why)
    {
        Stop(why);
        session.handleExitAfterMatch();
    }

    /// <summary>Ends the request. Neither player can ask again.</summary>
    /// <param name="why">Why there is no rematch. Null if the opponent has left.</param>
    void Stop(Wording? why)
    {
        (_isOver, _isAsking, _isAsked) = (true, false, false);
        _store.IfAlive()?.OnClose();
        results.DisableRematch(why);
    }

    void Begin()
    {
        IsAgreed = true;
        _isAsking = _isAsked = false;
        Run(Steps());

        IEnumerator<Wait> Steps()
        {
            using var touches = game.Holds.TouchLock.Take();
            using var back = game.Holds.lockBackBtnAction.Take();
            var (last, preparation) = (game.gameStartParameters!, new MatchPreparation(game));
            var amongFriends = last.IsWithFriend
                ? new GameStartParameters(game.gameSessionManager).InitForFriendVsFriend(last.FvFRoomName)
                : null;
            // A rematch always costs the fee, even if the last match was free.
            var parameters = preparation.PrepareDuel(end.Court, amongFriends).Parameters;
            (parameters.enemyPlayerName, parameters.enemyTrophies, parameters.EnemyPicture, parameters.enemyPlayerColor) =
                (last.enemyPlayerName, end.Opponent.Trophies, last.EnemyPicture, last.enemyPlayerColor);
            preparation.Validate();
            session.LocalPlayerSelectedCards();
            yield return Wait.For(Run(session.WaitForCards(Patience)));
            if (session.IsDestroyed) yield break;
            game.match!.matchId = session.MatchName;
            game.LoadScene(RVConstants.SCENE.GAMEPLAY);
        }
    }
}
