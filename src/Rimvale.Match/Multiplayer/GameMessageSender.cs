namespace Rimvale.Match;

/// <summary>
/// The sender that reports everything that one side does to the match log and, if the opponent is another player, to their game.
/// </summary>
public abstract class GameMessageSender
{
    public abstract void PlayerBallAppeared(int zone, Vector2 position, int ballId);

    public abstract void PlayerThrewBall(
        int ballId, int zone, Vector2 position, Vector2 velocity, float angularVelocity, bool mustBounce,
        List<MultiplayerCardData>? activeCards);

    public abstract void PlayerInAirBallPush(int ballId, Vector2 position, Vector2 velocity, float angularVelocity, Vector2 impulse);

    public abstract void PlayerBallIntermediateScoreEvent(BallThrowResult result);

    public abstract void PlayerBallResolved(BallThrowResult result, RGBall.BallPath? path);

    /// <param name="card">The card.</param>
    /// <param name="context">Data about the moment at which the card was played, if the card needs any.</param>
    /// <param name="delay">The match seconds until the card takes effect.</param>
    public abstract void PlayerCardPlayed(Card card, CardContextData? context, float delay);

    public abstract void PlayerCardDrawn(MultiplayerCardData card, int slot);

    public abstract void PlayerCardResolved(CardResults results, bool samePlayer);

    public abstract void LocalPlayerThrowingEnded();

    public abstract void LocalPlayerReadyToBeginTieRound(int tieRound);

    public abstract void PlayerDidLoseWithTugOfWar();
}
