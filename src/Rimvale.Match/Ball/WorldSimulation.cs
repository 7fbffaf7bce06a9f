namespace Rimvale.Match;

/// <summary>The court of one side: its hoop and its balls. The opponent's is the mirror image of the local one.</summary>
public sealed class WorldSimulation : Component
{
    GameManager _gameManager = null!;
    SpawnAreas _spawnAreas = null!;

    /// <summary>The side's balls: the one that waits to be thrown, and the thrown ones until they are removed.</summary>
    public List<RGBall> balls { get; } = new(2);

    /// <summary>
    /// The ball that waits to be thrown. For remote and recorded players, it stays here after the throw, until it is removed or the next
    /// one appears.
    /// </summary>
    public RGBall? ball { get; private set; }

    public required MatchSide Side { get; init; }

    public BasketPost basketPost => Side.Hoop;

    /// <summary>The ring that shows when the next ball will appear. Null on the opponent's side.</summary>
    public BallLoading? ballRingLoading { get; private set; }

    public void Init(GameManager gameManager)
    {
        (_gameManager, _spawnAreas) = (gameManager, gameManager.courtPack.spawnAreas);
        basketPost.SetNetClothColliders(balls);
        if (Side.IsOwn) ballRingLoading = BallLoading.Build(Object);
    }

    public void SetMainBallAndAddToSimulation(RGBall newBall)
    {
        ball = newBall;
        if (!balls.Contains(newBall)) balls.Add(newBall);
    }

    /// <summary>Called when the player or the bot has thrown the waiting ball.</summary>
    public void SetMainBallToNull() => ball = null;

    public void RemoveBallFromSimulation(RGBall gone)
    {
        balls.Remove(gone);
        if (ball == gone) ball = null;
    }

    /// <summary>Removes the ball that waits to be thrown, if there is one.</summary>
    public void RemoveWaitingBall()
    {
        if (ball is { isThrown: false } waiting) waiting.RemoveFromScene(isAnimated: false);
    }

    public RGBall? GetLastThrownBall() => balls.FindLast(static ball => ball.isThrown);

    public RGBall? GetBallWithId(int id) => balls.Find(ball => ball.ballId == id);

    /// <summary>Picks a random spot for a ball, and returns it with the zone in which it lies.</summary>
    /// <param name="zone">The wanted zone. If it is 0 or has no free spot, the spot is in any zone.</param>
    public (Vector2 Spot, int Zone) GetRandomPointForArea(int zone)
    {
        (var spot, zone) = _spawnAreas.GetRandomPoint(zone, Side);
        return (Side.Mirror(spot) with { Y = MathF.Min(spot.Y, Side.Balls.HighestSpot) }, zone);
    }

    /// <summary>
    /// Called when the areas that cards keep free of balls have changed. If the side's waiting or next ball is in such an area, a
    /// ball at another spot replaces it.
    /// </summary>
    public void ExclusionZonesUpdated()
    {
        var (zone, spot) = ball is { isThrown: false }
            ? (ball.baseScore, ball.Object.WorldPosition)
            : Side.Balls.Scheduled is { } scheduled && scheduled.IsStillScheduled() ? (scheduled.pointArea, scheduled.areaPos) : default;
        if (zone <= 0) return;
        // SpawnAreas uses the coordinates of the local side.
        spot = Side.Mirror(spot);
        if (_spawnAreas.GetIsPointAvailable(spot.X, spot.Y, zone, Side)) return;
        _gameManager.RescheduleBall(Side, mustChangeSpot: true);
        if (Side.Balls.Scheduled is { } next) _gameManager.gameEventManager.NotifyBallForceRescheduled(next);
    }
}
