using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Game;

/// <summary>An event that concerns a rematch: the opponent's request or answer, or the end of the session, whoever has left.</summary>
public enum RematchNews { Asked, Agreed, Refused, Left }

/// <summary>
/// The session with another player: their meeting in a room, all their matches and the results in between, until one of them leaves. The
/// messages between the two games pass through it.
/// </summary>
public sealed class PlayerVsPlayer(MainGameHandler game, Multiplayer rooms) : Component
{
    const float RefusalDeliverySeconds = 1;

    readonly MessageLedger _ledger = new();
    string _room = "";
    LiveMatch? _match;
    bool _hasMet;
    bool _hasReturned;
    bool _hasAsked;
    bool _isTakenBack;
    RoomVerdict? _verdict;

    /// <summary>The latest match, which may not have started yet. Null until both players are in the room.</summary>
    public MultiplayerMatch? currentMatch => _match;

    /// <summary>The current match's id, which is the same for both players and the server.</summary>
    public string MatchName => RoomProtocol.GetMatchId(_room, _match!.Number);

    /// <summary>The opponent's account id, or "" until it has arrived.</summary>
    public string opponentID { get; private set; } = "";

    public string opponentName { get; private set; } = "";

    /// <summary>Whether the opponent's cards for the match have arrived, so that its scene can be loaded.</summary>
    public bool AreCardsKnown => _match is { AreCardsKnown: true };

    /// <summary>Whether the server has ended the session, or couldn't be reached for too long.</summary>
    public bool IsOver { get; private set; }

    /// <summary>
    /// Whether the session ended because the player couldn't get back into the room in time. If a match was being played, only the server
    /// knows its result.
    /// </summary>
    public bool WasOutOfReach { get; private set; }

    /// <summary>Why the session is over although the opponent stayed: the player was away or had no connection. Otherwise null.</summary>
    public Wording? OwnAbsence =>
        _verdict == RoomVerdict.YouAreGone ? new("results_away_too_long")
        : WasOutOfReach ? new("Alert_Line_gone_for_too_long")
        : null;

    /// <summary>Whether the opponent has asked for a rematch.</summary>
    public bool IsAskedForRematch { get; private set; }

    /// <summary>The trophies that the opponent gains by winning this match, and those that they lose by losing it.</summary>
    public (long Win, long Loss) OpponentsStake { get; private set; }

    /// <summary>Raised when the opponent's name, picture, ball and cards are known.</summary>
    public Signal<Action<MatchOpponent>> OnOpponentNameReceived { get; } = new();

    public Signal<Action<RematchNews>> OnRematchNews { get; } = new();

    GameSessionManager Session => game.gameSessionManager;

    bool IsPlaying => Host.Find<GameManager>() is { gsm: { didBeginGame: true } state } && !state.DidGameEnd();

    /// <summary>Returns the host's current session, or null.</summary>
    public static PlayerVsPlayer? Find(Host host) =>
        MainGameHandler.Find(host)?.Object.Find(nameof(PlayerVsPlayer))?.Find<PlayerVsPlayer>();

    /// <summary>Starts a session, which outlives the change to the match's scene. Ends the previous session.</summary>
    public static PlayerVsPlayer Begin(MainGameHandler game)
    {
        Find(game.Host)?.handleExitAfterMatch();
        var rooms = Multiplayer.Of(game);
        var session = game.Object.Add(nameof(PlayerVsPlayer)).Add(new PlayerVsPlayer(game, rooms));
        rooms.CheckAndCreateOrJoinMatch();
        return session;
    }

    /// <summary>
    /// Sends a message to the opponent's game. After a lost connection, messages that may not have arrived are sent again, except for clock
    /// ticks.
    /// </summary>
    public void SendMessage(MultiPlayerMessage message)
    {
        var isOtherThere = rooms.IsOtherThere;
        var text = message.mT == TimeTick ? message.ConvertToTransmitString() : _ledger.Add(message, Clock.RealNow, isOtherThere);
        if (isOtherThere) rooms.SendMessage(text, path: message.ballPath);
    }

    /// <summary>Sends the player's ball and cards for the next match to the opponent.</summary>
    public void LocalPlayerSelectedCards() =>
        SendMessage(new(CardSelected)
        {
            mBD = game.gameStartParameters!.localBallData, cData = Session.GetSelectedCardDatas(), aUI = DescribePlayer()
        });

    /// <summary>
    /// Asks the opponent for a rematch. Returns false if the session is over. A disconnected opponent gets the request when they return.
    /// </summary>
    public bool checkForRematch()
    {
        if (IsOver) return false;
        SendMessage(new(RematchAsk));
        return _hasAsked = true;
    }

    /// <summary>
    /// Answers the opponent's request for a rematch. A refusal also withdraws the player's own request, and ends the session once the
    /// opponent has had time to receive it.
    /// </summary>
    public void AnswerRematch(bool isWelcome)
    {
        SendMessage(new(isWelcome ? RematchAnswerYes : RematchAnswerNo));
        if (isWelcome) BeginMatch();
        else Run(Leave());

        IEnumerator<Wait> Leave()
        {
            yield return Wait.RealSeconds(RefusalDeliverySeconds);
            handleExitAfterMatch();
        }
    }

    /// <summary>Waits for the opponent's cards. If they don't arrive, or the opponent leaves, calls the match off.</summary>
    /// <param name="seconds">The timeout, in real seconds.</param>
    public IEnumerator<Wait> WaitForCards(float seconds)
    {
        var end = Clock.RealNow + seconds;
        yield return Wait.Until(() => AreCardsKnown || IsOver || Clock.RealNow >= end);
        if (!AreCardsKnown || IsOver) CallOff();
    }

    /// <summary>
    /// Ends the session before play has begun. If the opponent has left, searches for another one. Nobody can replace a friend or the
    /// opponent of a rematch. In these cases, and if the player's own connection was lost, returns to the main menu, with an alert that
    /// gives the reason.
    /// </summary>
    public void CallOff()
    {
        var isOwnConnectionLost = _verdict == RoomVerdict.Nobody || _match is { Absence: Absence.Player };
        if (OwnAbsence is null && !isOwnConnectionLost && _match is not { Number: > 0 } && !game.match!.Parameters.IsWithFriend)
        {
            game.match.LeftBy.Add(opponentName);
            handleExitAfterMatch();
            game.LoadScene(RVConstants.SCENE.VERSES_SCENE);
            return;
        }
        var why = OwnAbsence ?? (isOwnConnectionLost
            ? "Alert_Line_gone_for_too_long"
            : new Wording(_isTakenBack ? "Alert_Opponent_rejected_request" : "Alert_Match_is_off", Parameter: opponentName));
        handleExitAfterMatch();
        game.CreateAlert(new(why, [RVConstants.Ok]));
        game.LoadScene(RVConstants.SCENE.MAINMENU);
    }

    /// <summary>Ends the session. The server notifies the opponent.</summary>
    public void handleExitAfterMatch()
    {
        if (IsDestroyed) return;
        rooms.Shutdown(MultiplayerState.None);
        Object.DestroyNow();
    }

    protected override void OnCreated()
    {
        Listen(rooms.OnMultiplayerStateChange, OnMultiplayerStateChange);
        Listen(rooms.OnMessageReceived, OnMessageReceived);
        Listen(rooms.OnBallState, (ball, state) => _match?.Add(ball, state));
        Listen(rooms.OnWinClaimed, scores =>
        {
            // Pass the claim on if it is about the match that is being played and hasn't been disputed yet. Otherwise dispute it, even if
            // this was done before: the first dispute may have got lost with the connection.
            if (_match is { HasObjected: false } match && match.Number == scores.Match && IsPlaying)
                match.Claim = new(LiveEnd.Played, scores.Own, scores.Other);
            else rooms.DisputeEnd();
        });
        Listen(rooms.OnFinished, scores =>
        {
            if (_match is { } match && match.Number == scores.Match) match.End(new(LiveEnd.Played, scores.Own, scores.Other));
        });
        Listen(rooms.OnDecided, OnDecided);
    }

    protected override void OnQuitting()
    {
        if (IsPlaying) Host.Find<GameManager>()!.Opponent.Player.OtherSideLeaves();
        rooms.Shutdown(MultiplayerState.None);
    }

    protected override void OnPaused() => ReportLoss("Player_Game_Pause_");

    void OnMultiplayerStateChange(MultiplayerState state)
    {
        if (state == MultiplayerState.RoomDisconnectWithException) ReportLoss("Connection_Dropped_");
        if (state == MultiplayerState.OpponentDisconnected) ReportLoss("Opponent_Disconnected_");
        if (state != MultiplayerState.ConnectionEstablished) return;
        if (_hasMet)
        {
            _hasReturned = true;
            foreach (var (text, path) in _ledger.Resend(Clock.RealNow)) rooms.SendMessage(text, path: path);
            return;
        }
        _hasMet = true;
        _room = game.match!.matchId;
        BeginMatch();
        SendUserName();
    }

    /// <summary>Reports a lost connection or a paused game to analytics, except in a player's first matches, which say little.</summary>
    void ReportLoss(string what)
    {
        const int FewMatches = 3;
        var match = Host.Find<GameManager>();
        if (!_hasMet || Session.NumberOfMatchesPlayed < FewMatches || match?.gsm.DidGameEnd() == true) return;
        var when = match is null ? "VsScreen" : match.gsm.didBeginGame ? "After_Match_Start" : "Prior_To_Match_Start";
        game.RVAnalytics.LogEvent(
            RVAnalytics.Event.PlayDisconnect, ("context", what + when), ("matchId", game.match!.matchId), ("reconnect", _hasReturned));
    }

    void BeginMatch()
    {
        _hasAsked = IsAskedForRematch = false;
        _match = new(this, rooms, _match is { } last ? last.Number + 1 : 0);
    }

    AdditionalUserInfo DescribePlayer()
    {
        var match = game.match!;
        var player = new AdditionalUserInfo
        {
            face = PlayerPictures.NameOf(PlayerPictures.FindOwn(game)), win = GetTrophies(true), loss = GetTrophies(false)
        };
        player.SetProfileColor(game.runTimeInfoHandler.selectedProfileColor);
        return player;

        long GetTrophies(bool hasWon) =>
            new DecidedMatch(match.Parameters.gameType, match.Court!, match.isFreeEntry, hasWon)
                .GetTrophies(Session.FindRoom(match.Court!.ID));
    }

    void SendUserName()
    {
        SendMessage(new(UserName)
        {
            uID = game.PlayerIdentity.Account,
            sID = game.PlayerIdentity.Account,
            uN = Session.ProfileName,
            uT = Session.HudInfo.trophies,
            uLv = 1,
            uLg = game.league.currentLeagueId,
            mBD = game.gameStartParameters!.localBallData,
            cData = Session.GetSelectedCardDatas(),
            aUI = DescribePlayer(),
            cN = Session.challengeInfo!.Name,
        });
    }

    void OnMessageReceived(string text, RGBall.BallPath? path)
    {
        if (PeerMessages.Read(text, path) is not { } message) return;
        if (message.mT != TimeTick && !_ledger.TryAccept(message.messageID)) return;
        if (!PeerMessages.IsSound(message))
        {
            Log.Warning($"The opponent's game sent an invalid message of type {message.mT}.");
            return;
        }
        switch (message.mT)
        {
            case UserName: Meet(message); break;
            case CardSelected: TakeCards(message); break;
            // The opponent withdrew their request before the player's acceptance arrived.
            case RematchAnswerNo when _match is { Number: > 0, AreCardsKnown: false }: _isTakenBack = true; break;
            // A rematch needs a decided match. If both players have asked for it, each game accepts the other's request automatically. That
            // acceptance arrives when the rematch has already begun, and is ignored.
            case RematchAsk or RematchAnswerYes or RematchAnswerNo when _match?.Result is null: break;
            case RematchAsk when IsAskedForRematch: break;
            case RematchAsk:
                IsAskedForRematch = true;
                OnRematchNews.Listeners?.Invoke(RematchNews.Asked);
                break;
            case RematchAnswerYes:
                // Ignore the acceptance if the player hasn't asked for a rematch.
                if (!_hasAsked) break;
                BeginMatch();
                OnRematchNews.Listeners?.Invoke(RematchNews.Agreed);
                break;
            case RematchAnswerNo: OnRematchNews.Listeners?.Invoke(RematchNews.Refused); break;
            case GameOver: break;
            default: _match?.Add(message); break;
        }
    }

    void Meet(MultiPlayerMessage message)
    {
        if (opponentID != "") return;
        (opponentID, opponentName) = (message.uID ?? "", PlayerName.Filter(message.uN ?? ""));
        var color = message.aUI ?? new();
        var disc = game.gameStartParameters!.enemyPlayerColor = new(color.r, color.g, color.b);
        TakeBall(message);
        Run(new PlayerPictures(game).FindSoon(color.face ?? "", face => OnOpponentNameReceived.Listeners?.Invoke(new(
            opponentName, Math.Max(0, message.uT), face, game.gameStartParameters.GetEnemyBallId(), ReadCards(message), disc))));
    }

    void TakeCards(MultiPlayerMessage message)
    {
        if (_match is not { } match) return;
        TakeBall(message);
        match.enemyCards = ReadCards(message);
        var most = Session.challengeInfo!.rewards[0];
        OpponentsStake = message.aUI is { } told
            ? (Math.Clamp(told.win, 0, most.WinTrophys), Math.Clamp(told.loss, 0, most.loseTrophys))
            : default;
        match.AreCardsKnown = true;
    }

    // The opponent's ball and cards are looked up by id and level instead of using the received values. So nobody can play with better ones
    // than the game has.

    void TakeBall(MultiPlayerMessage message)
    {
        var parameters = game.gameStartParameters!;
        var ball = message.mBD is { bID: { } id } told ? parameters.GetBallData(id, Math.Max(1, told.bL)) : null;
        parameters.SetEnemyPlayerBallData(ball ?? parameters.GetDefaultBallData()!, parameters.localRoomName);
    }

    List<MultiplayerCardData> ReadCards(MultiPlayerMessage message)
    {
        const int MostCards = 6;
        List<MultiplayerCardData> cards = [];
        foreach (var (place, told) in message.cData?.Take(MostCards).Index() ?? [])
            if (game.rgVDDataHolder.GetCardItemWithID(told.cCID ?? "") is { } card && !cards.Exists(other => other.cCID == card.CardID))
                cards.Add(CardDataUtils.GetMultiplayerCardData(card,
                    Math.Clamp(told.cL - 1, 0, Math.Max(0, card.cardUpgradeModels.Count - 1)), place + 1));
        return cards;
    }

    void OnDecided(RoomVerdict? verdict)
    {
        (IsOver, WasOutOfReach, _verdict) = (true, verdict is null, verdict);
        _match?.End(new(verdict switch
        {
            RoomVerdict.OtherIsGone => LiveEnd.OpponentLeft,
            RoomVerdict.YouAreGone => LiveEnd.PlayerLeft,
            _ => LiveEnd.Void,
        }));
        OnRematchNews.Listeners?.Invoke(RematchNews.Left);
    }
}
