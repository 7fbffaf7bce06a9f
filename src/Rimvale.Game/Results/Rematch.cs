namespace Rimvale.Game;

/// <summary>
/// Another match against the same opponent: they ask each other on the results screen, and when both want it, the next match opens. After any other
/// answer nobody can be asked again.
/// </summary>
/// <param name="game">The game.</param>
/// <param name="end">The match that is over.</param>
/// <param name="session">The session with the opponent.</param>
/// <param name="results">The screen.</param>
public sealed class Rematch(MainGameHandler game, MatchEnd end, PlayerVsPlayer session, RVGameOver results) : Component
{
    // Real seconds.

    /// <summary>For the answer, and for some coins that it may take. Then the question ends by itself, for both.</summary>
    public const int SecondsToAnswer = 60;

    /// <summary>So much longer waits who has asked, for the answer may still be on its way.</summary>
    const int Way = 3;

    /// <summary>For the other game to tell its cards.</summary>
    const float Patience = 15;

    StoreOutOfPanelInfo? _store;
    double _until;
    bool _isAsking;
    bool _isAsked;
    bool _isOver;

    /// <summary>Whether the next match is about to open.</summary>
    public bool IsAgreed { get; private set; }

    long Fee => end.Court.Cost[0].Coins;

    bool HasFee => game.gameSessionManager.HudInfo.coins >= Fee;

    /// <summary>Asks the opponent. Who lacks the coins sees first where there are some.</summary>
    public void Ask()
    {
        if (HasFee) results.DecideAboutBox(Send);
        else Run(GetCoins(new(SG_COST_TYPE.COINS, Fee), () => results.DecideAboutBox(Send)));

        void Send()
        {
            // They may have been quicker, or gone.
            if (_isAsked || IsAgreed) return;
            if (_isOver || !session.checkForRematch())
            {
                End();
                game.CreateAlert(RematchAlert.Make(end, "Alert_Opponent_left_Cannot_rematch", [RVConstants.Ok], mood: null));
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
        if (session.IsOver) End();
        // Their results were there sooner.
        else if (session.IsAskedForRematch) Hear(RematchNews.Asked);
    }

    protected override void OnFrame()
    {
        if (_isAsking && Clock.RealNow >= _until + Way) Close(new("Alert_Rematch_unanswered", Parameter: end.Opponent.Name), Mood.Blink);
        // The session stays, so that the other one doesn't read that the player has left.
        else if (_isAsked && Clock.RealNow >= _until)
            Close(new("Alert_Rematch_missed", Parameter: end.Opponent.Name), Mood.Calm, isLeaving: false);
    }

    void Hear(RematchNews news)
    {
        if (_isOver || IsAgreed) return;
        switch (news)
        {
            // Both want it at the same time.
            case RematchNews.Asked when _isAsking: session.AnswerRematch(isWelcome: true); Begin(); break;
            case RematchNews.Asked:
                (_isAsked, _until) = (true, Clock.RealNow + SecondsToAnswer);
                // The player may look for coins to ask the same.
                _store.IfAlive()?.OnClose();
                Question();
                break;
            case RematchNews.Agreed when _isAsking: Begin(); break;
            // Who has asked may also think better of it.
            case RematchNews.Refused: Close(new("Alert_Opponent_rejected_request", Parameter: end.Opponent.Name), Mood.Calm); break;
            case RematchNews.Left when _isAsking || _isAsked: Close("Alert_Opponent_left_Cannot_rematch", mood: null); break;
            case RematchNews.Left: End(); break;
        }
    }

    void Question() => Show(RematchAlert.MakeQuestion(end, _until, answer =>
    {
        if (!_isAsked) return;
        if (answer != RVConstants.Yes) Refuse();
        else if (HasFee) Accept();
        else Run(GetCoins(new(SG_COST_TYPE.COINS, Fee) { Decorate = ShowWaiting }, Accept, Question));
    }));

    /// <summary>The opponent looks over the shelf, for their time runs on.</summary>
    void ShowWaiting(IUIParent on)
    {
        var face = RematchAlert.AddWaiting(on, end, Mood.Cheer, _until).At(-560, 280);
        face.Object.Scale = new(0.6f);
    }

    /// <summary>Lets the player look for coins, and goes on when they have them.</summary>
    IEnumerator<Wait> GetCoins(StoreOutOfPanelInfo store, Action paid, Action? unpaid = null)
    {
        yield return Wait.For(_store = game.OpenPanel(store));
        // They may still read what they have bought.
        yield return Wait.Until(() => game.popupController.CurrentAlertInfo is null);
        if (_isOver || IsAgreed) yield break;
        if (HasFee) paid();
        else unpaid?.Invoke();
    }

    void Accept() => results.DecideAboutBox(
        () =>
        {
            // They may have left meanwhile.
            if (!_isAsked) return;
            session.AnswerRematch(isWelcome: true);
            Begin();
        },
        () => Run(AskAgain()));

    /// <summary>Whoever didn't decide about their box may have gone for gems to open it. The opponent waits as long as they do for coins.</summary>
    IEnumerator<Wait> AskAgain()
    {
        yield return Wait.Until(() => !RVPopupCanvas.Of(Host).HasPanel);
        if (_isAsked) Question();
    }

    /// <summary>The player doesn't want another match, or no longer. The opponent hears so.</summary>
    void Refuse()
    {
        session.AnswerRematch(isWelcome: false);
        Stop();
    }

    /// <summary>Shows what the players ask each other. The opponent's face looks over it until it is answered.</summary>
    void Show(AlertContainer question)
    {
        var face = results.OpponentFace;
        face.IsOn = false;
        game.CreateAlert(question with
        {
            IsStillValid = () => _isAsking || _isAsked,
            CallBack = answer =>
            {
                face.IfAlive()?.IsOn = true;
                if (!IsDestroyed) question.CallBack!(answer);
            },
        });
    }

    /// <summary>Takes the question away, and says what became of it.</summary>
    void Close(Wording what, Mood? mood, bool isLeaving = true)
    {
        if (isLeaving) End();
        else Stop();
        // Nobody shall still buy coins for it.
        game.CreateAlert(RematchAlert.Make(end, what, [], mood) with { priority = AlertContainer.Priority.High });
    }

    void End()
    {
        Stop();
        session.handleExitAfterMatch();
    }

    /// <summary>Nobody is asked any more.</summary>
    void Stop()
    {
        (_isOver, _isAsking, _isAsked) = (true, false, false);
        _store.IfAlive()?.OnClose();
        results.SendOpponentAway();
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
            var amongFriends = last.gameType != RGGameType.FriendVsFriend ? null
                : new GameStartParameters(game.gameSessionManager).InitForFriendVsFriend(last.FvFRoomName);
            // It takes the fee, also after a free match.
            var order = preparation.PrepareDuel(end.Court, amongFriends).Parameters;
            (order.enemyPlayerName, order.enemyTrophies, order.EnemyPicture, order.enemyPlayerColor) =
                (last.enemyPlayerName, end.Opponent.Trophies, last.EnemyPicture, last.enemyPlayerColor);
            preparation.Validate();
            session.LocalPlayerSelectedCards();
            yield return Wait.For(Run(session.WaitForCards(Patience)));
            if (!session.AreCardsKnown) yield break;
            game.match!.matchId = session.MatchName;
            game.LoadScene(RVConstants.SCENE.GAMEPLAY);
        }
    }
}
