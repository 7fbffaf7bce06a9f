using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>
/// A remote player, whose game runs the same match. Their actions arrive as messages and are repeated here when this match's clock reaches
/// the same time. While one of the two players is away, the match is paused in both games.
/// </summary>
public sealed class LivePlayer(GameManager match, MultiplayerMatch connection) : DistantPlayer
{
    // Real seconds.
    const float BetweenTicks = 1;
    const float BetweenBallStates = 1 / 15f;

    /// <summary>Heartbeats are sent unreliably. Some get lost, so send many.</summary>
    const float BetweenSigns = 0.2f;

    /// <summary>The match pauses after this long without a message from the opponent.</summary>
    const float LongestSilence = 2;

    /// <summary>
    /// The maximum time for which the match goes on here after it has ended in the opponent's game, because the last balls may still be in
    /// the air. Also the maximum wait for the opponent's game to agree that nobody is playing any more.
    /// </summary>
    const float LongestEnd = 3;

    /// <summary>
    /// The maximum seconds by which the opponent's round can have begun earlier than the round here. If the opponent's clock is even
    /// further ahead, it is ignored.
    /// </summary>
    const float LongestLead = 5;

    /// <summary>How long the player waits for a connected opponent who isn't ready for the match or for a tie round.</summary>
    const float LongestWait = 20;

    /// <summary>
    /// After this many tie rounds in a row without a throw, nobody seems to be playing any more, and the match ends without a winner.
    /// </summary>
    const int MaxIdleRounds = 3;

    /// <summary>
    /// The maximum difference between a score in the final result and the same score in this match. The last points may have been counted
    /// in only one of the two games.
    /// </summary>
    const int LatestPoints = 12;

    /// <summary>How long the player's game waits for the final score after the player has lost by being away.</summary>
    const float LongestWaitForScore = 2;

    /// <summary>
    /// The maximum total time per match that is spent waiting for an opponent who is connected but sends nothing. After that, the match
    /// goes on, and their game has to catch up.
    /// </summary>
    const float LongestSilences = 20;

    readonly RemoteScoreValidator _points = new();
    bool _isReady;
    bool _hasFinished;
    bool _isIdle;
    int _idleRounds;
    double _gaveUpAt;
    double _loadedAt;

    /// <summary>Since when the player has been ready for a round that the opponent isn't ready for, or null.</summary>
    double? _waitsSince;

    double _claimedAt;
    double _silences;

    /// <summary>How long this game has been frozen or in the background during the match, in seconds.</summary>
    double _frozen;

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

    /// <summary>The assumed time that a message takes to the opponent's game, in match seconds.</summary>
    public override float CardDelay => 1;

    /// <summary>The player who is away at the moment, if any.</summary>
    public Absence Absence { get; private set; }

    GameStateManager State => match.gsm;

    /// <summary>Whether the tug of war can end the match now.</summary>
    bool IsOnRope => match.rules.useTugOfWar && !State.IsTimeUp();

    public override void MatchDidLoad()
    {
        _loadedAt = Clock.RealNow;
        _waitsSince = _loadedAt;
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
        // A tie needs no agreement, because both games begin the next round together. But if the opponent's game claims a win, dispute it.
        if (score == othersScore && connection.Claim is null) return !TryEndIdleMatch(score);
        if (!_hasFinished && score == othersScore) connection.DisputeEnd();
        else if (!_hasFinished) connection.Finish(othersScore, score);
        _hasFinished = true;
        return false;
    }

    public override void OtherSideLeaves()
    {
        // If the player has pulled the rope over, they have won, even if the opponent's game hasn't reported that yet.
        var (score, othersScore) = (Side.State.score, Side.Other.State.score);
        if (IsOnRope && othersScore > score && match.hudManager.tugOfWarBar is { IsPulledOver: true }) TryConfirmResult(score, othersScore);
    }

    protected override void OnCreated()
    {
        Listen(match.gameEventManager.OnRoundDidBegin, _ =>
        {
            (_roundBegan, _waitsSince) = (Clock.RealNow, null);
            (_isIdle, _gaveUpAt) = (true, 0);
        });
        Listen(match.gameEventManager.OnBallThrown, _ => (_isIdle, _idleRounds) = (false, 0));
    }

    /// <summary>
    /// Allows the opponent's clock to be further ahead after this game has frozen or the computer has slept. The opponent's match went on
    /// until it noticed the silence, and again when it had waited for <see cref="LongestSilences"/> in total.
    /// <see cref="Clock.RealNow"/> doesn't include that time.
    /// </summary>
    protected override void OnResumed(TimeSpan away)
    {
        _frozen += away.TotalSeconds;
        _roundBegan -= Math.Min(away.TotalSeconds, LongestSilence + Math.Max(0, _frozen - LongestSilences));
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
        // The match has ended, so absences don't matter any more.
        if (!IsOn || State.DidGameEnd() || connection.Result is { End: LiveEnd.PlayerLeft }) return;
        UpdateAbsence();
        if (Clock.RealNow >= _tickAt) SendTick();
        if (Clock.RealNow >= _signAt) SendSign();
        if (Absence != Absence.None) return;
        if (connection.Claim is not null && !_hasFinished) AnswerClaim();
        EndLongWait();
        while (match.eventProcessor.ProcessNext() is { } done) Note(done);
        if (Clock.RealNow >= _ballStateAt) SendBallStates();
    }

    void Hear(MultiPlayerMessage message)
    {
        _heardAt = Clock.RealNow;
        if (!_points.TryAccept(message, connection.enemyCards, Clock.RealNow - _loadedAt))
        {
            // These points aren't counted here, so this game won't confirm a win that depends on them.
            Log.Warning($"The opponent's game reported points that are impossible to score: {message}");
            return;
        }
        switch (message.mT)
        {
            case Ready: _isReady = true; break;
            // Follow the opponent's clock, unless it is further ahead than possible.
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
    /// Handles the opponent's claim that the match has ended. Usually the match soon ends here as well, and <see cref="TryConfirmResult"/>
    /// responds. If the player's own round still goes on after <see cref="LongestEnd"/>, this method disputes the claim: the opponent's
    /// game may have been tampered with.
    /// </summary>
    void AnswerClaim()
    {
        if (_claimedAt == 0) _claimedAt = Clock.RealNow;
        if (Clock.RealNow - _claimedAt <= LongestEnd) return;
        if (State.Phase == MatchPhase.LastBalls && Side.Other.State.HasEndedThrowing)
        {
            // The claim means that the round has ended in the opponent's game. The message about that may have been lost with the
            // connection, so go on without it, and don't wait for balls that are still in the air.
            State.EnemyThrowingEnded();
            LastBalls.GiveUpBalls(Side);
            match.CardBook.GiveUpWaiting();
            return;
        }
        _hasFinished = true;
        connection.DisputeEnd();
    }

    /// <summary>
    /// Ends a match in which nobody has thrown for several tie rounds. Returns true while waiting for the opponent's game to agree. If it
    /// doesn't agree in time, the match goes on.
    /// </summary>
    bool TryEndIdleMatch(int score)
    {
        if (_gaveUpAt == 0)
        {
            if (!_isIdle || State.currentTieRound == 0 || ++_idleRounds < MaxIdleRounds) return false;
            _gaveUpAt = Clock.RealNow;
            connection.Finish(score, score);
        }
        return Clock.RealNow - _gaveUpAt <= LongestEnd;
    }

    /// <summary>
    /// Stops waiting for a connected opponent who isn't ready: cancels a match that hasn't begun, or begins the tie round without them.
    /// </summary>
    void EndLongWait()
    {
        if (_waitsSince is not { } since || Clock.RealNow - since <= LongestWait) return;
        if (!_isReady) CancelMatch();
        // The opponent can still join the round. Their clock catches up.
        else if (State.Phase == MatchPhase.TieBreak) match.ReadyToBeginTieMessageReceived(State.upcomingTieRound);
    }

    /// <summary>Ends the match with its final result.</summary>
    void Conclude(LiveResult result)
    {
        if (_decidedAt == 0) _decidedAt = Clock.RealNow;
        if (result.End == LiveEnd.Void || !State.didBeginGame || IsTooEarly(result))
        {
            CancelMatch();
            return;
        }
        // If the last balls are still in the air here, let the player see them land.
        if (result.End == LiveEnd.Played && !_hasFinished && !IsOnRope && Clock.RealNow - _decidedAt <= LongestEnd) return;
        if (result is { End: LiveEnd.PlayerLeft, Score: null } && Clock.RealNow - _decidedAt <= LongestWaitForScore) return;
        SetAbsence(Absence.None);
        if (result.End == LiveEnd.OpponentLeft) connection.Finish(Side.Other.State.score, Side.State.score);
        if (result is (var end, { } score, { } opponentsScore) && IsSeen(score, opponentsScore))
        {
            if (end == LiveEnd.Played)
            {
                State.EndAsAgreed(score, opponentsScore);
                return;
            }
            State.TakeScores(score, opponentsScore);
        }
        if (result.End == LiveEnd.OpponentLeft || (result.End == LiveEnd.Played && result.Score > result.OpponentsScore))
            State.EnemyDisconnected();
        else State.PlayerDisconnected();
    }

    /// <summary>
    /// Whether the scores of a result are close to the scores in this game. If not, the opponent's game may have reported false points, and
    /// the match ends as if the loser had left.
    /// </summary>
    bool IsSeen(int score, int opponentsScore) =>
        Math.Abs((long)score - Side.Other.State.score) <= LatestPoints
        && Math.Abs((long)opponentsScore - Side.State.score) <= LatestPoints;

    /// <summary>
    /// Whether the opponent's game reports the end of a match that has only just begun. Nobody can have won by then, so their game was
    /// tampered with, and the server would refuse the player's win. One second less is counted here, because the server rounds its times.
    /// </summary>
    bool IsTooEarly(LiveResult result) =>
        result.End == LiveEnd.Played && State is { Phase: MatchPhase.Running, currentTieRound: 0 }
        && match.hudManager.tugOfWarBar is not { IsPulledOver: true }
        && !MatchLimits.MayBeWon((long)(Clock.RealNow - _roundBegan) - 1, (int)match.gameStartParameters.GetGameDuration(),
            match.rules.useTugOfWar);

    /// <summary>Cancels the match without a winner. The match stays frozen until its scene closes.</summary>
    void CancelMatch()
    {
        IsOn = false;
        _rest ??= DisposeAtEnd(Clock.Scale.Freeze());
        match.audioManager.AreEffectsPaused = true;
        // The board says that the match will go on, which is no longer true.
        _board.IfAlive()?.Leave();
        match.metaGameAdapter.GameWasCancelled(isForgotten: _gaveUpAt > 0);
    }

    void UpdateAbsence()
    {
        var absence = connection.Absence;
        // Restart the timeouts during an absence, so that a player who has just returned has time to send something.
        if (absence != Absence.None)
        {
            _heardAt = Clock.RealNow;
            if (_waitsSince is not null) _waitsSince = Clock.RealNow;
        }
        else if (_isReady && Clock.RealNow - _heardAt > LongestSilence)
        {
            absence = connection.ReceivesNothing ? Absence.Player : Absence.Opponent;
            if (absence == Absence.Opponent) _silences += Absence == absence ? Clock.RealDelta : LongestSilence;
            if (absence == Absence.Opponent && _silences > LongestSilences) absence = Absence.None;
        }
        // Don't wait for an opponent who claims the end of the match: this game can check the claim without them.
        if (absence == Absence.Opponent && connection.Claim is not null) absence = Absence.None;
        SetAbsence(absence);
    }

    void SetAbsence(Absence absence)
    {
        if (absence == Absence) return;
        // Rounds are paused during an absence, so don't count the absence as part of the round.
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

    /// <summary>Sends this match's clock. This keeps both games in step, and shows that the player is still connected.</summary>
    void SendTick()
    {
        _tickAt = Clock.RealNow + BetweenTicks;
        connection.SendMultiplayerMessage(new(TimeTick)
        {
            ts = State.GetTieAdjustedPlayTime(), pT = State.GetPlayTime(), cTRN = State.currentTieRound
        });
    }

    /// <summary>Sends a heartbeat, even while no ball is in the air: a state for ball 0, which doesn't exist.</summary>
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
