namespace Rimvale.Match;

/// <summary>Tells the other side, and the match log, what one side does.</summary>
public abstract class GameMessageSender
{
    public abstract void PlayerBallAppeared(int zone, Vector2 position, int ballId);

    public abstract void PlayerThrewBall(
        int ballId, int zone, Vector2 position, Vector2 velocity, float angularVelocity, List<MultiplayerCardData>? activeCards);

    public abstract void PlayerInAirBallPush(int ballId, Vector2 position, Vector2 velocity, float angularVelocity, Vector2 impulse);

    public abstract void PlayerBallIntermediateScoreEvent(BallThrowResult result);

    public abstract void PlayerBallResolved(BallThrowResult result, RGBall.BallPath? path);

    /// <param name="card">The card.</param>
    /// <param name="context">What must be known of the moment.</param>
    /// <param name="delay">The match seconds until it works.</param>
    public abstract void PlayerCardPlayed(Card card, CardContextData? context, float delay);

    public abstract void PlayerCardDrawn(MultiplayerCardData card, int slot);

    public abstract void PlayerCardResolved(CardResults results, bool samePlayer);

    public abstract void LocalPlayerThrowingEnded();

    public abstract void LocalPlayerReadyToBeginTieRound(int tieRound);

    public abstract void PlayerDidLoseWithTugOfWar();
}
