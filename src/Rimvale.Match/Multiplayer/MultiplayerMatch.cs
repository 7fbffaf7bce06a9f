namespace Rimvale.Match;

/// <summary>Which of the two players is away.</summary>
public enum Absence { None, Opponent, Player }

/// <summary>
/// How a match between two players has ended. Both games receive the same result, except that a game that can't get back into the match in
/// time gets Void.
/// </summary>
public enum LiveEnd { Played, OpponentLeft, PlayerLeft, Void }

/// <param name="Score">
/// The player's points. If a player has left, the score in the other player's game counts for both. So this is null in that game, and until
/// the score arrives also in the game of the player who has left.
/// </param>
/// <param name="OpponentsScore">The opponent's points, or null like Score.</param>
public readonly record struct LiveResult(LiveEnd End, int? Score = null, int? OpponentsScore = null);

/// <summary>
/// The connection to another player's game, which runs the same match. Messages arrive exactly once and in order, even if the connection is
/// interrupted. They are queued until <see cref="TakeMessage"/> returns them. Only clock ticks and ball states may get lost.
/// </summary>
public abstract class MultiplayerMatch
{
    /// <summary>The cards that the opponent brings along.</summary>
    public List<MultiplayerCardData> enemyCards { get; set; } = [];

    /// <summary>The player whose connection is known to be lost, or whose game is in the background.</summary>
    public abstract Absence Absence { get; }

    /// <summary>
    /// Whether nothing arrives at the moment, not even from the server. Then it is the player's own connection that is interrupted.
    /// </summary>
    public abstract bool ReceivesNothing { get; }

    /// <summary>The final result, or null until it is decided.</summary>
    public abstract LiveResult? Result { get; }

    /// <summary>
    /// The result that the opponent's game claims, or null. This game must respond with <see cref="Finish"/> or <see cref="DisputeEnd"/>.
    /// </summary>
    public virtual LiveResult? Claim { get; set; }

    public abstract void SendMultiplayerMessage(MultiPlayerMessage message);

    public abstract MultiPlayerMessage? TakeMessage();

    public abstract void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state);

    public abstract (int Ball, RGNetworkedBall.BallFullSnapShot State)? TakeBallState();

    /// <summary>
    /// Reports the score with which the match ended in this game. Once the result is final, it is in <see cref="Result"/>. If the opponent
    /// has left, it is final already, and this tells their game the score.
    /// </summary>
    public abstract void Finish(int score, int opponentsScore);

    /// <summary>Rejects the opponent's claim that the match has ended.</summary>
    public abstract void DisputeEnd();
}
