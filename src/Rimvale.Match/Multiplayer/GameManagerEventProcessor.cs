using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>
/// The processor of messages from the opponent's game or from a recorded match: it repeats in this match what a side did there. It undoes
/// the mirroring of <see cref="MatchLogSender"/>.
/// </summary>
public sealed class GameManagerEventProcessor(GameManager match)
{
    /// <summary>The messages that still have to be applied, ordered by timestamp.</summary>
    readonly List<(MultiPlayerMessage Message, MatchSide Side)> _queue = [];

    /// <summary>
    /// Queues a message until the match's clock reaches its timestamp. Messages are applied in the order of their timestamps.
    /// </summary>
    public void Queue(MultiPlayerMessage message, MatchSide side)
    {
        var place = _queue.Count;
        while (place > 0 && _queue[place - 1].Message.ts > message.ts) place--;
        _queue.Insert(place, (message, side));
    }

    /// <summary>
    /// Applies the next message that is due and returns it, or null if there is none. Once a round's time is up, all messages of that round
    /// are due.
    /// </summary>
    public MultiPlayerMessage? ProcessNext()
    {
        var state = match.gsm;
        if (_queue.Count == 0) return null;
        var (message, side) = _queue[0];
        if (message.ts > state.GetTieAdjustedPlayTime() && !(state.IsTimeUp() && message.cTRN == state.currentTieRound)) return null;
        _queue.RemoveAt(0);
        ProcessEvent(message, side);
        return message;
    }

    public void ProcessEvent(MultiPlayerMessage message, MatchSide side)
    {
        switch (message.mT)
        {
            case BallAppeared: match.ForceBallAppear(message.a, side, side.Mirror(message.bP), message.gBID); break;
            case ThrowBall:
                // Older games don't report that a ball must bounce off the floor. Such balls are thrown down, which others hardly ever are.
                match.ForceThrowBall(
                    message.gBID, side, side.Mirror(message.bV), side.Direction * message.bAV, message.bMB ?? message.bV.Y < 0);
                break;
            case InAirBallPush:
                match.ForcePushBall(
                    message.gBID, side, side.Mirror(message.bP), side.Mirror(message.bV), side.Direction * message.bAV,
                    side.Mirror(message.iABPI));
                break;
            case IntermediaryBallScoreEvent when message.bR is { } result:
                match.ProcessIntermediaryBallScoringEvent(result.SeenFrom(side), side);
                break;
            case BallResolved when message.bR is { } result:
                match.BallResolved(result.SeenFrom(side), side, message.ballPath?.SeenFrom(side));
                break;
            case CardDrawn when message.cCID is { } card: match.ForceDrawCard(card, side, message.sI); break;
            case CardPlayed when message.uCID is { } card: match.ForcePlayCard(card, side, message.ccd?.SeenFrom(side)); break;
            case CardResolved when message.cR is { } results:
                match.CardResolved(results.SeenFrom(side), message.sP ? side : side.Other);
                break;
            // Only for the opponent: this game notices by itself when the player's own round has ended.
            case ThrowingEnded when !side.IsOwn && message.cTRN == match.gsm.currentTieRound: match.gsm.EnemyThrowingEnded(); break;
            // Never reached at present: only live and recorded matches have such messages, and they end with their final result instead.
            case TugOfWarLost when !side.IsOwn && !side.Player.ReportsOwnResults:
                match.hudManager.tugOfWarBar?.ForceOpponentLostTugOfWar();
                break;
        }
    }
}
