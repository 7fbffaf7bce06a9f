namespace Rimvale.Match;

/// <summary>
/// Supplies both sides with balls: after a throw it chooses where and when the side's next ball comes, and then makes it. All throws
/// that are decided here go through it.
/// </summary>
public sealed class GameManagerBallHelper : Component
{
    // Match seconds.
    const float FirstOwnBall = 0.068f;
    const float FirstOpponentsBall = 0.325f;
    const float RapidRespawnTime = 0.1f;
    const float ShortestRespawnTime = 0.1f;

    const int MiddleZone = 2;

    GameManager _gameManager = null!;
    GameStateManager _gsm = null!;
    LightedBall? _light;
    bool _ballSpawnLocationMustChangeMode;

    /// <summary>Whether somebody else decides when a ball comes.</summary>
    public bool overrideBallCycleFromOutside { get; set; }

    /// <summary>Whether no ring shows when the player's next ball comes.</summary>
    public bool disableBallLoadingAnim { get; set; }

    public void Init(GameManager gameManager)
    {
        (_gameManager, _gsm) = (gameManager, gameManager.gsm);
        var order = gameManager.gameStartParameters;
        gameManager.Own.Balls.Kind = order.GetLocalBallId();
        gameManager.Opponent.Balls.Kind = order.GetEnemyBallId();
        var light = gameManager.resourceManager.LoadLightedBall(gameManager.Own.Balls.Kind);
        light?.IsOn = false;
        _light = light?.Get<LightedBall>();
    }

    public void InitBallProperties()
    {
        var order = _gameManager.gameStartParameters;
        Fill(_gameManager.Own.Balls, order.localBallData);
        Fill(_gameManager.Opponent.Balls, order.enemyBallData);

        void Fill(BallSupply balls, MultiplayerBallData? ball)
        {
            balls.Data = ball?.bPD;
            balls.RespawnTime = order.isRapidShooting ? RapidRespawnTime : balls.Data?.respawnTime ?? new BallPropertyData().respawnTime;
        }
    }

    /// <summary>The light and the colours of the player's balls.</summary>
    public LightedBall? GetLocalLightedBall() => _light;

    /// <summary>Lets the first balls come. The others follow the throws.</summary>
    public void StartBallGeneration()
    {
        if (overrideBallCycleFromOutside) return;
        Start(_gameManager.Own);
        Start(_gameManager.Opponent);
    }

    public void StopBallGeneration()
    {
        _gameManager.Own.Balls.Stop();
        _gameManager.Opponent.Balls.Stop();
    }

    public void Schedule(ScheduledBall ball)
    {
        ball.Side.Balls.Schedule(ball);
        if (!ball.Side.IsOwn) return;
        _gameManager.hudManager.DisplayPointArea(ball.pointArea);
        _gsm.ballState = BallState.WaitingToAdd;
        if (ball.secondsToMake > 0 && !disableBallLoadingAnim)
            ball.Side.Court.ballRingLoading?.StartLoading(ball.secondsToMake, ball.requiresLoadingAnimation, ball.areaPos);
    }

    /// <summary>Makes a ball where a script wants it.</summary>
    public void ForceMakeBall(float matchSeconds, int zone, Vector2 spot, MatchSide side)
    {
        var ball = new ScheduledBall { Side = side, pointArea = zone, areaPos = spot, secondsToMake = matchSeconds };
        if (matchSeconds <= 0) MakeBall(ball);
        else Schedule(ball);
    }

    /// <summary>Lets a side's next ball come elsewhere. Nobody waits longer for it than before.</summary>
    public void RescheduleBall(MatchSide side, bool mustChangeSpot)
    {
        _ballSpawnLocationMustChangeMode = mustChangeSpot;
        PlanNext(side, side.Balls.Scheduled?.secondsToMake ?? -1);
        _ballSpawnLocationMustChangeMode = false;
    }

    /// <summary>Throws a ball for whoever plays its side, if that may throw now.</summary>
    public void ThrowBall(RGBall ball, Vector2 velocity)
    {
        var side = ball.Side;
        if (!_gsm.IsInputOn(side) || (side.IsOwn && _gsm.ballState != BallState.Ready)) return;
        var cards = _gameManager.CardBook.GetCurrentActiveCardDatas(side);
        side.State.numBallsInTheAir++;
        ball.ThrowBall(velocity);
        if (!ball.isNetworkControlled)
            side.Sender?.PlayerThrewBall(ball.ballId, ball.baseScore, ball.Object.WorldPosition, velocity,
                ball.initialAngularVelocity, cards);
        side.Court.SetMainBallToNull();
        if (side.IsOwn) _gsm.ballState = BallState.WaitingToAdd;
        if (!overrideBallCycleFromOutside) PlanNext(side);
    }

    /// <summary>Whether a side has a ball that it may throw now.</summary>
    public bool CanThrow(MatchSide side) =>
        _gsm.Phase < MatchPhase.TieBreak && _gsm.IsInputOn(side) && side.Court.ball is { doesNotAllowUserThrow: false };

    /// <summary>Pushes a ball in the air, here and elsewhere.</summary>
    public void SlamBall(RGBall ball, Vector2 impulse)
    {
        var (place, velocity, spin) = (ball.Object.WorldPosition, ball.rigidBody.Velocity, ball.rigidBody.Spin);
        if (!ball.SlamBall(impulse)) return;
        if (!ball.isNetworkControlled) ball.Side.Sender?.PlayerInAirBallPush(ball.ballId, place, velocity, spin, impulse);
        _gameManager.gameEventManager.NotifyBallSwiped(ball);
    }

    /// <summary>Makes a ball that waits on a spot. One that waits already leaves.</summary>
    /// <param name="zone">The zone: 1, 2 or 3.</param>
    /// <param name="side">Whose ball it is.</param>
    /// <param name="spot">The place in the world.</param>
    /// <param name="ballId">The ball's id where another side gave it one.</param>
    public RGBall ActualAddBall(int zone, MatchSide side, Vector2 spot, int ballId = -1)
    {
        if (side.Court.ball is { isThrown: false } waiting) waiting.RemoveFromScene(isAnimated: false);
        var ball = RGBall.Build(side, _gameManager, spot);
        ball.baseScore = zone;
        if (ballId >= 0) ball.ballId = ballId;
        side.Court.SetMainBallAndAddToSimulation(ball);
        ball.Init(networkControlled: !side.Player.DecidesHere, this);
        if (!ball.isNetworkControlled) side.Sender?.PlayerBallAppeared(zone, spot, ball.ballId);
        if (side.IsOwn) ball.Appear();
        _gameManager.BallGenerated(ball);
        return ball;
    }

    /// <summary>Draws the zone of a side's next ball by the chances of its kind, among those that are open.</summary>
    /// <param name="random">The dice.</param>
    /// <param name="ball">The side's kind of ball.</param>
    /// <param name="areas">The court's zones.</param>
    /// <param name="side">The side, with what the cards in play change for it.</param>
    public static int GetRandomArea(Random random, BallPropertyData? ball, SpawnAreas areas, MatchSide side)
    {
        if (ball is null)
        {
            Log.Error("GetRandomArea - ballPropertyData is null!");
            return random.Next(1, 4);
        }
        var (one, two) = (ball.onePointerChance, ball.twoPointerChance);
        if (side.Balls.Changes is { Count: > 0 } changes) (one, two, _) = changes.Chances;
        var zone = FindLock(areas, side) ?? Draw(one, two, 1 - one - two);
        return zone > 0 && areas.GetIsZoneAvailable(zone, side) ? zone : MiddleZone;

        int Draw(float one, float two, float three)
        {
            ReadOnlySpan<float> chances = [one, two, three];
            var total = 0f;
            for (var i = 0; i < chances.Length; i++)
                if (areas.GetIsZoneAvailable(i + 1, side))
                    total += chances[i];
            var (drawn, sum) = (random.NextSingle() * total, 0f);
            for (var i = 0; i < chances.Length; i++)
            {
                if (!areas.GetIsZoneAvailable(i + 1, side)) continue;
                sum += chances[i];
                if (drawn <= sum) return i + 1;
            }
            return -1;
        }
    }

    protected override void OnFrame()
    {
        Advance(_gameManager.Own);
        Advance(_gameManager.Opponent);

        void Advance(MatchSide side)
        {
            if (side.Balls.Scheduled is not { } ball) return;
            ball.UpdateWithDelta(Clock.Delta);
            if (ball.ShouldFulfilSchedule()) TimeToMakeNewBall(ball);
        }
    }

    /// <summary>
    /// Returns the zone in which cards want all balls of a side, or null. The opponent's card comes before the side's own. If other cards
    /// block the zone, the middle one takes its place.
    /// </summary>
    static int? FindLock(SpawnAreas areas, MatchSide side)
    {
        int? zone = null;
        var isAttacked = false;
        foreach (var effect in side.State.effects)
        {
            if (effect.BallZone is not { } wanted || isAttacked && !effect.IsAttack) continue;
            (zone, isAttacked) = (wanted, effect.IsAttack);
        }
        if (zone is not { } locked || areas.GetIsZoneAvailable(locked, side)) return zone;
        return areas.GetIsZoneAvailable(MiddleZone, side) ? MiddleZone : null;
    }

    void Start(MatchSide side)
    {
        if (side.Player.DecidesHere) Plan(side, side.IsOwn ? FirstOwnBall : FirstOpponentsBall);
    }

    void TimeToMakeNewBall(ScheduledBall ball)
    {
        if (ball.Side.Court.ball is not null || (ball.Side.IsOwn && _gsm.ballState == BallState.Ready))
        {
            Log.Error($"TimeToMakeNewBall called while a ball waits ({ball.Side}).");
            return;
        }
        MakeBall(ball);
    }

    void MakeBall(ScheduledBall ball)
    {
        var side = ball.Side;
        // A card may have come since the ball was planned.
        if (FindLock(Areas, side) is { } zone && zone != ball.pointArea) (ball.areaPos, ball.pointArea) = ChooseSpot(side);
        ball.isFulfilled = true;
        ActualAddBall(ball.pointArea, side, ball.areaPos);
        if (!side.IsOwn) return;
        _gsm.ballState = BallState.Ready;
        _gameManager.hudManager.DisplayPointArea(ball.pointArea);
    }

    /// <param name="side">The side that has thrown.</param>
    /// <param name="forcedMatchSeconds">The wait, or less than 0 for the usual one.</param>
    void PlanNext(MatchSide side, float forcedMatchSeconds = -1)
    {
        var usual = side.Balls.RespawnTime * side.Balls.Changes.Respawn;
        var wait = usual;
        foreach (var effect in side.State.effects) wait = effect.BallWait(wait);
        wait = MathF.Max(Math.Min(usual, ShortestRespawnTime), wait);
        Plan(side, forcedMatchSeconds >= 0 ? forcedMatchSeconds : wait, isSlow: wait > usual);
    }

    void Plan(MatchSide side, float matchSeconds, bool isSlow = false)
    {
        var (spot, zone) = ChooseSpot(side);
        Schedule(new()
        {
            Side = side,
            pointArea = zone,
            areaPos = spot,
            secondsToMake = matchSeconds,
            requiresLoadingAnimation = isSlow,
        });
    }

    SpawnAreas Areas => _gameManager.courtPack.spawnAreas;

    /// <summary>Chooses where a side's next ball waits, and returns the spot with the zone in which it lies.</summary>
    (Vector2 Spot, int Zone) ChooseSpot(MatchSide side)
    {
        // A card that sets the zone comes before one that keeps the spot. The new spot is kept from then on.
        if (FindKeptSpot(side) is { } kept && (FindLock(Areas, side) ?? kept.pointArea) == kept.pointArea)
            return (kept.areaPos, kept.pointArea);
        return side.Court.GetRandomPointForArea(GetRandomArea(Host.Random, side.Balls.Data, Areas, side));
    }

    /// <summary>The ball whose place the side's next one takes, where a card wants that.</summary>
    ScheduledBall? FindKeptSpot(MatchSide side)
    {
        if (_ballSpawnLocationMustChangeMode || !side.Balls.KeepsSpot) return null;
        if (side.Balls.Latest is { } kept) return kept;
        Log.Error($"There is no ball yet whose spot could be kept ({side}).");
        return null;
    }
}
