using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>Does in a match what a message tells that one side did, whoever sent or recorded it. It undoes the mirroring of <see cref="MatchLogSender"/>.</summary>
public sealed class GameManagerEventProcessor(GameManager match)
{
    public void ProcessEvent(MultiPlayerMessage message, MatchSide side)
    {
        switch (message.mT)
        {
            case BallAppeared: match.ForceBallAppear(message.a, side, side.Mirror(message.bP), message.gBID, message.pVID); break;
            case ThrowBall: match.ForceThrowBall(message.gBID, side, side.Mirror(message.bV), side.Direction * message.bAV); break;
            case InAirBallPush:
                match.ForcePushBall(
                    message.gBID, side, side.Mirror(message.bP), side.Mirror(message.bV), side.Direction * message.bAV, side.Mirror(message.iABPI));
                break;
            case IntermediaryBallScoreEvent when message.bR is { } result: match.ProcessIntermediaryBallScoringEvent(result.SeenFrom(side), side); break;
            case BallResolved when message.bR is { } result: match.BallResolved(result.SeenFrom(side), side, message.ballPath); break;
            case CardDrawn when message.cCID is { } card: match.ForceDrawCard(card, side, message.sI); break;
            case CardPlayed when message.uCID is { } card: match.ForcePlayCard(card, side, message.ccd?.SeenFrom(side)); break;
            case CardResolved when message.cR is { } results: match.CardResolved(results.SeenFrom(side), message.sP ? side : side.Other); break;
            // The player's own end of a round is seen here.
            case ThrowingEnded when !side.IsOwn: match.gsm.EnemyThrowingEnded(); break;
            case TugOfWarLost when !side.IsOwn: match.hudManager.tugOfWarBar?.ForceOpponentLostTugOfWar(); break;
        }
    }
}
