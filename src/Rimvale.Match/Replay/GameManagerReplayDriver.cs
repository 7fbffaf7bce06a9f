using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>Somebody who played long ago. What they did comes from the match's log, and so does what it brought.</summary>
public class RecordedPlayer : DistantPlayer
{
    public override bool ReportsOwnResults => true;
}

/// <summary>
/// Plays a recorded match: on both sides it does again what was done, when it was done, and ends the match where it ended. It sits in the
/// opponent's place.
/// </summary>
public sealed class GameManagerReplayDriver(GameManager match, MultiplayerMatchLog log) : RecordedPlayer
{
    readonly BallPathLog? _balls = log.GetBallPathLog();

    GameLogEvent? _next = log.GetEvent(0);
    int _nextNumber;

    /// <summary>How many times as fast as it was played it is shown.</summary>
    public int Speed
    {
        get;
        set => Clock.Scale.Base = (field = value) * RimvaleConstants.timeScaleCorrection;
    } = 1;

    /// <summary>Whether it soon ends by itself.</summary>
    public bool IsReplayAlmostOver => State.DidGameEnd() || State.IsTimeUp() && State.currentTieRound >= End.Round;

    GameStateManager State => match.gsm;

    /// <summary>Where the match ended. Old logs end with what was done last.</summary>
    (int Round, float Time) End => log.data.generalData is { endTime: > 0 } general ? (general.endTieRound, general.endTime)
        : log.data.gameLogEvents is [.., var last] ? (last.tieRound, last.timestamp)
        : (0, match.gameStartParameters.gameDuration);

    public BallRecord? GetBallRecord(bool isEnemy, int ballId) => _balls?.GetBallRecord(isEnemy, ballId);

    /// <summary>Another round follows where one followed then. The end comes by itself.</summary>
    public override bool TryConfirmResult(int score, int othersScore)
    {
        if (State.upcomingTieRound >= Math.Max(End.Round, log.data.generalData.tieRounds) || !IsRoundDone) return false;
        if (score == othersScore) return true;
        // A log that contradicts itself shall not hold anybody up.
        Conclude();
        return false;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        if (State.DidGameEnd()) return;
        // A ball takes two frames to end. What came after it comes after it again.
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
            // The end of a round is known here without it, and better.
            case { mT: ThrowingEnded }: break;
            // Between two players it left the hand a moment before it worked.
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
        // Who leaves loses, whatever the score.
        State.TakeScores(score, opponentsScore);
        if (general.didWin) State.EnemyDisconnected();
        else State.PlayerDisconnected();
    }
}
