using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>
/// Another player, whose game plays the same match. What they do there comes as messages, and is done here as soon as this match's clock is as
/// far. While one of both is away, everything rests in both games.
/// </summary>
public sealed class LivePlayer(GameManager match, MultiplayerMatch connection) : DistantPlayer
{
    // Real seconds.
    const float BetweenTicks = 1;
    const float BetweenBallStates = 1 / 15f;

    /// <summary>A sign of life may get lost, and delays nothing. So there are many.</summary>
    const float BetweenSigns = 0.2f;

    /// <summary>So long nothing may come from them until they count as away.</summary>
    const float LongestSilence = 2;

    /// <summary>So long the match goes on when it is decided there already, and its last balls still fly here.</summary>
    const float LongestEnd = 3;

    /// <summary>So much earlier their round may have begun.</summary>
    const float LongestLead = 5;

    /// <summary>So long they may let one wait who is ready to play.</summary>
    const float LongestWait = 20;

    /// <summary>So many tie rounds in a row may pass without a throw. Then nobody looks on any more, and the match counts for neither.</summary>
    const int MostIdleRounds = 3;

    /// <summary>So many points the last moments may bring that only one of both has seen.</summary>
    const int LatestPoints = 12;

    /// <summary>So long one waits in a match for somebody who is there and says nothing, however often. Then it goes on, and they have to catch up.</summary>
    const float LongestSilences = 20;

    readonly RemoteScoreValidator _points = new();
    bool _isReady;
    bool _hasFinished;
    bool _isIdle;
    int _idleRounds;
    double _gaveUpAt;
    double _loadedAt;
    double _waitsSince;
    double _claimedAt;
    double _silences;
    double _roundBegan;
    double _restsSince;
    double _heardAt;
    double _tickAt;
    double _ballStateAt;
    double _signAt;
    double _decidedAt;
    IDisposable? _rest;
    WaitBoard? _board;

    public override bool ReportsOwnResults => true;

    public override bool IsReady => _isReady;

    public override List<MultiplayerCardData> Cards => connection.enemyCards;

    /// <summary>So long a message is taken to be on its way.</summary>
    public override float CardDelay => 1;

    /// <summary>Who is missing at the moment.</summary>
    public Absence Absence { get; private set; }

    GameStateManager State => match.gsm;

    /// <summary>Whether a pull on the rope can end the match now.</summary>
    bool IsOnRope => match.rules.useTugOfWar && !State.IsTimeUp();

    public override void MatchDidLoad()
    {
        _loadedAt = _waitsSince = Clock.RealNow;
        connection.SendMultiplayerMessage(new(Ready));
    }

    public override void OtherSideDidEndThrowing() => Side.Other.Sender?.LocalPlayerThrowingEnded();

    public override void OtherSideIsReadyForTieRound(GameManager match, int tieRound)
    {
        _waitsSince = Clock.RealNow;
        Side.Other.Sender?.LocalPlayerReadyToBeginTieRound(tieRound);
    }

    public override bool TryConfirmResult(int score, int othersScore)
    {
        // Another round follows, and both begin it together anyway. Here everything of this one is known, so nobody can have won it.
        if (score == othersScore && connection.Claim is null) return !TryEndIdleMatch(score);
        if (!_hasFinished && score == othersScore) connection.DisputeEnd();
        else if (!_hasFinished) connection.Finish(othersScore, score);
        _hasFinished = true;
        return false;
    }

    public override void OtherSideLeaves()
    {
        // Who has pulled the rope over has won, though the other game hasn't said so yet.
        var (score, othersScore) = (Side.State.score, Side.Other.State.score);
        if (IsOnRope && othersScore > score && match.hudManager.tugOfWarBar is { IsPulledOver: true }) TryConfirmResult(score, othersScore);
    }

    protected override void OnCreated()
    {
        Listen(match.gameEventManager.OnRoundDidBegin, _ =>
        {
            _roundBegan = Clock.RealNow;
            (_isIdle, _gaveUpAt) = (true, 0);
        });
        Listen(match.gameEventManager.OnBallThrown, _ => (_isIdle, _idleRounds) = (false, 0));
    }

    protected override void OnFrame()
    {
        if (!match.gameLoaded || State.DidGameEnd()) return;
        while (connection.TakeMessage() is { } message) Hear(message);
        while (connection.TakeBallState() is var (ball, state))
        {
            _heardAt = Clock.RealNow;
            Side.Court.GetBallWithId(ball)?.Follow(state);
        }
        if (connection.Result is { } result) Conclude(result);
        // Who is away doesn't matter any more.
        if (!IsOn || State.DidGameEnd()) return;
        LookWhoIsThere();
        if (Clock.RealNow >= _tickAt) SendTick();
        if (Clock.RealNow >= _signAt) SendSign();
        if (Absence != Absence.None) return;
        if (connection.Claim is not null && !_hasFinished) Consider();
        EndLongWait();
        while (match.eventProcessor.ProcessNext() is { } done) Note(done);
        if (Clock.RealNow >= _ballStateAt) SendBallStates();
    }

    void Hear(MultiPlayerMessage message)
    {
        _heardAt = Clock.RealNow;
        if (!_points.TryAccept(message, connection.enemyCards, Clock.RealNow - _loadedAt))
        {
            // When it says that it has won with them, it hears that nobody saw them.
            Log.Warning($"The other game told of points that nobody can make: {message}");
            return;
        }
        switch (message.mT)
        {
            case Ready: _isReady = true; break;
            // Nobody is further than the time allows.
            case TimeTick when message.pT <= Clock.RealNow - _roundBegan + LongestLead:
                State.SyncToOpponentTime(message.pT, message.cTRN);
                break;
            case TimeTick: break;
            case ReadyToBeginTieRound: match.ReadyToBeginTieMessageReceived(message.tRNTB); break;
            default: match.eventProcessor.Queue(message, Side); break;
        }
    }

    void Note(MultiPlayerMessage message) => match.matchLog?.EnemyPlayerMessageGenerated(
        message, State.GetPlayTime(), State.currentTieRound, (Side.Other.State.score, Side.State.score));

    /// <summary>
    /// Answers the opponent, who says that they have won. That is soon seen here too, and then <see cref="TryConfirmResult"/> answers. A game that says so while the
    /// match still goes on was tampered with.
    /// </summary>
    void Consider()
    {
        if (_claimedAt == 0) _claimedAt = Clock.RealNow;
        if (Clock.RealNow - _claimedAt <= LongestEnd) return;
        if (State.Phase == MatchPhase.LastBalls && Side.Other.State.HasEndedThrowing)
        {
            // With their win they have told all. The word before it may have gone with a line that was cut, and nobody waits for what still flies.
            State.EnemyThrowingEnded();
            LastBalls.GiveUpBalls(Side);
            match.CardBook.GiveUpWaiting();
            return;
        }
        _hasFinished = true;
        connection.DisputeEnd();
    }

    /// <summary>Whether nobody has thrown for too long. The match ends when the other game says the same; if it doesn't, somebody plays there.</summary>
    bool TryEndIdleMatch(int score)
    {
        if (_gaveUpAt == 0)
        {
            if (!_isIdle || State.currentTieRound == 0 || ++_idleRounds < MostIdleRounds) return false;
            _gaveUpAt = Clock.RealNow;
            connection.Finish(score, score);
        }
        return Clock.RealNow - _gaveUpAt <= LongestEnd;
    }

    /// <summary>Goes on without an opponent who is there and doesn't begin.</summary>
    void EndLongWait()
    {
        if (Clock.RealNow - _waitsSince <= LongestWait) return;
        if (!_isReady) CallOff();
        // They can still join in, and their clock catches up.
        else if (State.Phase == MatchPhase.TieBreak) match.ReadyToBeginTieMessageReceived(State.upcomingTieRound);
    }

    /// <summary>Ends the match as both games hear it.</summary>
    void Conclude(LiveResult result)
    {
        if (_decidedAt == 0) _decidedAt = Clock.RealNow;
        // Who sees the last balls land a little later shall see them land.
        if (result.End == LiveEnd.Played && !_hasFinished && !IsOnRope && Clock.RealNow - _decidedAt <= LongestEnd) return;
        if (result.End == LiveEnd.Void || !State.didBeginGame)
        {
            CallOff();
            return;
        }
        SetAbsence(Absence.None);
        if (result.End == LiveEnd.Played && IsSeen(result)) State.EndAsAgreed(result.Score, result.OpponentsScore);
        else if (result.End == LiveEnd.OpponentLeft || result.Score > result.OpponentsScore) State.EnemyDisconnected();
        else State.PlayerDisconnected();
    }

    /// <summary>Whether the match can have ended so. Who gives up early, or tells points that there never were, has just left.</summary>
    bool IsSeen(LiveResult result) =>
        Math.Abs((long)result.Score - Side.Other.State.score) <= LatestPoints
        && Math.Abs((long)result.OpponentsScore - Side.State.score) <= LatestPoints;

    /// <summary>Nobody has won. What is still seen of the match rests until the player has read why.</summary>
    void CallOff()
    {
        IsOn = false;
        _rest ??= DisposeAtEnd(Clock.Scale.Freeze());
        match.audioManager.AreEffectsPaused = true;
        // It promises that the match goes on.
        _board.IfAlive()?.Leave();
        match.metaGameAdapter.GameWasCancelled(isForgotten: _gaveUpAt > 0);
    }

    void LookWhoIsThere()
    {
        var absence = connection.Absence;
        // Who has just come back needs a moment to speak.
        if (absence != Absence.None) _heardAt = _waitsSince = Clock.RealNow;
        else if (_isReady && Clock.RealNow - _heardAt > LongestSilence)
        {
            absence = connection.ReceivesNothing ? Absence.Player : Absence.Opponent;
            if (absence == Absence.Opponent) _silences += Absence == absence ? Clock.RealDelta : LongestSilence;
            if (absence == Absence.Opponent && _silences > LongestSilences) absence = Absence.None;
        }
        // Who says that they have won has said all. Whether it is true is seen here without them.
        if (absence == Absence.Opponent && connection.Claim is not null) absence = Absence.None;
        SetAbsence(absence);
    }

    void SetAbsence(Absence absence)
    {
        if (absence == Absence) return;
        // No round goes on while somebody is away.
        if (Absence == Absence.None) _restsSince = Clock.RealNow;
        else if (absence == Absence.None) (_roundBegan, _claimedAt) = (_roundBegan + Clock.RealNow - _restsSince, 0);
        Absence = absence;
        Release(_rest);
        _rest = absence == Absence.None ? null : DisposeAtEnd(Clock.Scale.Freeze());
        match.audioManager.AreEffectsPaused = absence != Absence.None;
        match.touchInput.CancelCurrentTouches();
        _board.IfAlive()?.Leave();
        _board = absence == Absence.None ? null : WaitBoard.Open(match, absence == Absence.Player ? Side.Other : Side);
    }

    /// <summary>Tells how far this match is, so that both stay together, and that somebody is there.</summary>
    void SendTick()
    {
        _tickAt = Clock.RealNow + BetweenTicks;
        connection.SendMultiplayerMessage(new(TimeTick)
        {
            ts = State.GetTieAdjustedPlayTime(), pT = State.GetPlayTime(), cTRN = State.currentTieRound
        });
    }

    /// <summary>Shows that somebody is there, also while no ball flies: it is the state of none.</summary>
    void SendSign()
    {
        _signAt = Clock.RealNow + BetweenSigns;
        connection.SendBallState(0, default);
    }

    void SendBallStates()
    {
        _ballStateAt = Clock.RealNow + BetweenBallStates;
        foreach (var ball in Side.Other.Court.balls)
            if (ball is { isThrown: true, ballPhysicallyResolved: false })
                connection.SendBallState(ball.ballId, ball.GetState());
    }
}
