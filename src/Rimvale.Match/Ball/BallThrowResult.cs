namespace Rimvale.Match;

/// <summary>One step of a score animation: points that are added, or a factor.</summary>
public readonly record struct ScoreStep(int amount, bool isMult);

/// <summary>The changes of both sides' scores.</summary>
public readonly record struct ScoreChange(int Local, int Enemy)
{
    /// <summary>How much the local player's lead over the opponent changes.</summary>
    public int Differential => Local - Enemy;

    public static ScoreChange Of(MatchSide side, int points) => side.IsOwn ? new(points, 0) : new(0, points);

    public int For(MatchSide side) => side.IsOwn ? Local : Enemy;

    public static ScoreChange operator +(ScoreChange one, ScoreChange other) => new(one.Local + other.Local, one.Enemy + other.Enemy);

    public static ScoreChange operator -(ScoreChange one, ScoreChange other) => new(one.Local - other.Local, one.Enemy - other.Enemy);
}

/// <summary>
/// The outcome of one ball. The thrower's game creates it. The opponent's game swaps both sides in it, and applies it without calculating
/// the points again.
/// </summary>
public sealed record BallThrowResult
{
    /// <summary>Whether this is an interim result: the ball has changed a score, but is still in play.</summary>
    public bool intermediaryResult { get; set; }

    public int ballId { get; set; }
    public bool didScore { get; set; }
    public int deltaLocalScore { get; set; }
    public int deltaEnemyScore { get; set; }

    // The ids of the cards that the ball uses up.
    public List<string> localPlayerDisposableCardsEvaluated { get; set; } = [];
    public List<string> enemyPlayerDisposableCardsEvaluated { get; set; } = [];

    // The ids of the active cards to notify of the ball. If a list is null, all of that side's cards are notified.
    public List<string>? localPlayerCardIdsToNotify { get; set; }
    public List<string>? enemyCardIdsToNotify { get; set; }

    // The cards that collect the side's points. Collected points don't count for the side's score yet.
    public List<TargetCard> localTargetCards { get; set; } = [];
    public List<TargetCard> enemyTargetCards { get; set; } = [];

    /// <summary>How the ball changes the scores, without points that cards collect.</summary>
    public ScoreChange Counted => new(localTargetCards.Count == 0 ? deltaLocalScore : 0, enemyTargetCards.Count == 0 ? deltaEnemyScore : 0);

    public int firstScoreAnimScore { get; set; }
    public List<ScoreStep> scoreAnimSteps { get; set; } = [];
    public int finalScoreAnimScore { get; set; }
    public int pointDrain { get; set; }
    public int pointSubtract { get; set; }
    public bool isCleanShot { get; set; }
    public int pointArea { get; set; }

    public int PointsOf(MatchSide side) => side.IsOwn ? deltaLocalScore : deltaEnemyScore;

    /// <summary>Returns the cards that collect a side's points.</summary>
    public List<TargetCard> TargetsOf(MatchSide side) => side.IsOwn ? localTargetCards : enemyTargetCards;

    /// <summary>Returns the ids of a side's cards that the ball uses up.</summary>
    public List<string> UsedUpBy(MatchSide side) => side.IsOwn ? localPlayerDisposableCardsEvaluated : enemyPlayerDisposableCardsEvaluated;

    /// <summary>Returns the same result as the opponent's game sees it.</summary>
    public BallThrowResult GetReversed() => this with
    {
        deltaLocalScore = deltaEnemyScore,
        deltaEnemyScore = deltaLocalScore,
        localPlayerDisposableCardsEvaluated = enemyPlayerDisposableCardsEvaluated,
        enemyPlayerDisposableCardsEvaluated = localPlayerDisposableCardsEvaluated,
        localTargetCards = enemyTargetCards,
        enemyTargetCards = localTargetCards,
        localPlayerCardIdsToNotify = null,
        enemyCardIdsToNotify = null,
        pointDrain = 0,
        pointSubtract = 0,
    };

    /// <summary>
    /// For the opponent's side, converts the result between the opponent's viewpoint and the player's, by swapping both sides. For the
    /// player's side, changes nothing.
    /// </summary>
    public BallThrowResult SeenFrom(MatchSide side) => side.IsOwn ? this : GetReversed();
}

/// <summary>The local player's shots in a match, by zone.</summary>
public sealed class ShotStatistics
{
    public int oneShots { get; private set; }
    public int oneShotsMade { get; private set; }
    public int oneCleanShots { get; private set; }
    public int twoShots { get; private set; }
    public int twoShotsMade { get; private set; }
    public int twoCleanShots { get; private set; }
    public int threeShots { get; private set; }
    public int threeShotsMade { get; private set; }
    public int threeCleanShots { get; private set; }
    public int numCleanShots { get; private set; }

    public int NumShots => oneShots + twoShots + threeShots;

    public int NumShotsMade => oneShotsMade + twoShotsMade + threeShotsMade;

    public void ShotResult(int zone, bool made, bool clean)
    {
        var (hit, swish) = (made ? 1 : 0, clean ? 1 : 0);
        numCleanShots += swish;
        switch (zone)
        {
            case 1: (oneShots, oneShotsMade, oneCleanShots) = (oneShots + 1, oneShotsMade + hit, oneCleanShots + swish); break;
            case 2: (twoShots, twoShotsMade, twoCleanShots) = (twoShots + 1, twoShotsMade + hit, twoCleanShots + swish); break;
            case 3: (threeShots, threeShotsMade, threeCleanShots) = (threeShots + 1, threeShotsMade + hit, threeCleanShots + swish); break;
        }
    }
}
