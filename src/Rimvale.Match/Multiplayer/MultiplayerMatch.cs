namespace Rimvale.Match;

/// <summary>Who of two players is missing.</summary>
public enum Absence { None, Opponent, Player }

/// <summary>How a match between two players has ended. Both games hear the same.</summary>
public enum LiveEnd { Played, OpponentLeft, PlayerLeft, Void }

/// <param name="Score">The player's points, if the match was played to its end.</param>
/// <param name="OpponentsScore">Those of the opponent.</param>
public readonly record struct LiveResult(LiveEnd End, int Score = 0, int OpponentsScore = 0);

/// <summary>
/// A match with another player: the way to their game, which does the same at the same time. Messages arrive there exactly once and in order,
/// whatever happens to the line, and wait until somebody takes them. Ball states may get lost.
/// </summary>
public abstract class MultiplayerMatch
{
    /// <summary>The cards that the opponent brings along.</summary>
    public List<MultiplayerCardData> enemyCards { get; set; } = [];

    /// <summary>Whose line is known to be lost, or who has turned away.</summary>
    public abstract Absence Absence { get; }

    /// <summary>Whether nothing comes from anywhere at the moment, so that it is the own line that has a cut.</summary>
    public abstract bool ReceivesNothing { get; }

    /// <summary>How the match has ended, once that is decided.</summary>
    public abstract LiveResult? Result { get; }

    /// <summary>How the match has ended by what the opponent's game says, which waits for <see cref="Finish"/> or <see cref="DisputeEnd"/>.</summary>
    public virtual LiveResult? Claim { get; set; }

    public abstract void SendMultiplayerMessage(MultiPlayerMessage message);

    public abstract MultiPlayerMessage? TakeMessage();

    public abstract void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state);

    public abstract (int Ball, RGNetworkedBall.BallFullSnapShot State)? TakeBallState();

    /// <summary>Says how the match ended here. <see cref="Result"/> tells when that is settled.</summary>
    public abstract void Finish(int score, int opponentsScore);

    /// <summary>Says that the match isn't over.</summary>
    public abstract void DisputeEnd();
}
