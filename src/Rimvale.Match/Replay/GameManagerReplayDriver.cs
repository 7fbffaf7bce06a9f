using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>A player of a recorded match. Their actions and results come from the match log.</summary>
public class RecordedPlayer : DistantPlayer
{
    public override bool ReportsOwnResults => true;
}

/// <summary>
/// The driver of a recorded match, which takes the opponent's place. It repeats the actions of both sides at the recorded times, and ends
/// the match where it ended then.
/// </summary>
public sealed class GameManagerReplayDriver(GameManager match, MultiplayerMatchLog log) : RecordedPlayer
{
    readonly BallPathLog? _balls = log.GetBallPathLog();

    GameLogEvent? _next = log.GetEvent(0);
    int _nextNumber;

    /// <summary>The speed of the replay, as a multiple of the original speed.</summary>
    public int Speed
    {
        get;
        set => Clock.Scale.Base = (field = value) * RimvaleConstants.timeScaleCorrection;
    } = 1;

    /// <summary>Whether the replay has ended or will soon end by itself.</summary>
    public bool IsReplayAlmostOver => State.DidGameEnd() || State.IsTimeUp() && State.currentTieRound >= End.Round;

    GameStateManager State => match.gsm;

    /// <summary>The round and the play time at which the match ended. In old logs, these are taken from the last event.</summary>
    (int Round, float Time) End => log.data.generalData is { endTime: > 0 } general ? (general.endTieRound, general.endTime)
        : log.data.gameLogEvents is [.., var last] ? (last.tieRound, last.timestamp)
        : (0, match.gameStartParameters.gameDuration);

    public BallRecord? GetBallRecord(bool isEnemy, int ballId) => _balls?.GetBallRecord(isEnemy, ballId);

    /// <summary>
    /// Returns true at the end of a round that was followed by another one. After the last round, it returns false, because the replay ends
    /// by itself.
    /// </summary>
    public override bool TryConfirmResult(int score, int othersScore)
    {
        if (State.upcomingTieRound >= Math.Max(End.Round, log.data.generalData.tieRounds) || !IsRoundDone) return false;
        if (score == othersScore) return true;
        // The log contradicts itself: another round follows, although the scores aren't equal. End the replay, or it would get stuck.
        Conclude();
        return false;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        if (State.DidGameEnd()) return;
        // A ball takes two frames to end. Apply no more events until then, so that their order is kept.
        while (!IsBallEnding(match.Own) && !IsBallEnding(match.Opponent))
        {
            if (_next is { } it && IsPast(it.tieRound, it.timestamp))
            {
                _next = log.GetEvent(++_nextNumber);
                Do(it);
                continue;
            }
            if (State.IsTimeUp() && IsRoundDone) State.EnemyThrowingEnded();
            if (IsPast(End.Round, End.Time)) Conclude();
            return;
        }
    }

    bool IsRoundDone => _next is null || _next.tieRound > State.currentTieRound;

    bool IsPast(int round, float time) => State.currentTieRound > round || State.currentTieRound == round && State.GetPlayTime() >= time;

    void Do(GameLogEvent it)
    {
        var side = it.localPlayer ? match.Own : match.Opponent;
        switch (it.message)
        {
            // Not needed: the log shows more exactly when a round has ended.
            case { mT: ThrowingEnded }: break;
            // Between two players, a card leaves the hand some time before it takes effect.
            case { mT: CardPlayed, uCID: { } card } when it.delay > 0: side.Hand.ActivateCardWithId(card, context: null, it.delay); break;
            default: match.eventProcessor.ProcessEvent(it.message, side); break;
        }
    }

    static bool IsBallEnding(MatchSide side)
    {
        foreach (var ball in side.Court.balls)
            if (ball.IsEndingAsRecorded)
                return true;
        return false;
    }

    void Conclude()
    {
        var general = log.data.generalData;
        var (score, opponentsScore) = (general.localPlayerScore, general.enemyPlayerScore);
        if (score != opponentsScore && general.didWin == score > opponentsScore)
        {
            State.EndAsAgreed(score, opponentsScore);
            return;
        }
        // A player who left has lost, whatever the score.
        State.TakeScores(score, opponentsScore);
        if (general.didWin) State.EnemyDisconnected();
        else State.PlayerDisconnected();
    }
}
