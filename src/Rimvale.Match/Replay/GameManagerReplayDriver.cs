using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>Somebody who played long ago. What they did comes from the match's log, and so does what it brought.</summary>
public class RecordedPlayer : DistantPlayer
{
    public override bool SpeaksForItself => true;
}

/// <summary>
/// Plays a recorded match: on both sides it does again what was done, when it was done, and ends the match where it ended. It sits in the
/// opponent's place.
/// </summary>
public sealed class GameManagerReplayDriver(GameManager match, MultiplayerMatchLog log) : RecordedPlayer
{
    readonly BallPathLog? _balls = log.GetBallPathLog();

    /// <summary>What was done, by round and time.</summary>
    readonly (int Round, float Time, GameLogEvent Event)[] _events =
        [.. log.data.gameLogEvents.Select(static it => (it.tieRound, FindTime(it), it)).OrderBy(static it => it.tieRound).ThenBy(static it => it.Item2)];

    int _next;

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
        : _events is [.., var last] ? (last.Round, last.Time)
        : (0, match.gameStartParameters.gameDuration);

    public BallRecord? GetBallRecord(bool isEnemy, int ballId) => _balls?.GetBallRecord(isEnemy, ballId);

    /// <summary>Another round follows where one followed then. The end comes by itself.</summary>
    public override bool Agrees(int score, int othersScore)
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
            if (_next < _events.Length && IsPast(_events[_next].Round, _events[_next].Time))
            {
                Do(_events[_next++].Event);
                continue;
            }
            if (State.IsTimeUp() && IsRoundDone) State.EnemyThrowingEnded();
            if (IsPast(End.Round, End.Time)) Conclude();
            return;
        }
    }

    bool IsRoundDone => _next == _events.Length || _events[_next].Round > State.currentTieRound;

    /// <summary>Between two players a card was played a moment before it worked, and the next one was drawn for it.</summary>
    static float FindTime(GameLogEvent it) =>
        it.message.mT is CardPlayed or CardDrawn ? MathF.Max(it.timestamp, it.message.ts - 1000 * it.tieRound) : it.timestamp;

    bool IsPast(int round, float time) => State.currentTieRound > round || State.currentTieRound == round && State.GetPlayTime() >= time;

    void Do(GameLogEvent it)
    {
        // The end of a round is known here without it, and better.
        if (it.message.mT != ThrowingEnded) match.eventProcessor.ProcessEvent(it.message, it.localPlayer ? match.Own : match.Opponent);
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
