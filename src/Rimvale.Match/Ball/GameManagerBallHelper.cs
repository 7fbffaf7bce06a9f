namespace Rimvale.Match;

/// <summary>
/// The supply of balls for both sides. After a throw, it chooses when and where the side's next ball appears, and then makes that ball. All
/// throws that are decided in this game go through it, too.
/// </summary>
public sealed class GameManagerBallHelper : Component
{
    // Times until a ball appears, in match seconds.
    const float FirstOwnBall = 0.068f;
    const float FirstOpponentsBall = 0.325f;
    const float RapidRespawnTime = 0.1f;
    const float ShortestRespawnTime = 0.1f;

    const int MiddleZone = 2;

    GameManager _gameManager = null!;
    GameStateManager _gsm = null!;
    LightedBall? _light;
    bool _ballSpawnLocationMustChangeMode;

    /// <summary>
    /// Whether a tutorial script or the <see cref="SpecialEventGameDriver"/> decides when balls appear, and not this class.
    /// </summary>
    public bool overrideBallCycleFromOutside { get; set; }

    /// <summary>Whether to hide the ring that fills until the player's next ball appears.</summary>
    public bool disableBallLoadingAnim { get; set; }

    public void Init(GameManager gameManager)
    {
        (_gameManager, _gsm) = (gameManager, gameManager.gsm);
        var parameters = gameManager.gameStartParameters;
        gameManager.Own.Balls.Kind = parameters.GetLocalBallId();
        gameManager.Opponent.Balls.Kind = parameters.GetEnemyBallId();
        var light = gameManager.resourceManager.LoadLightedBall(gameManager.Own.Balls.Kind);
        light?.IsOn = false;
        _light = light?.Get<LightedBall>();
    }

    public void InitBallProperties()
    {
        var parameters = _gameManager.gameStartParameters;
        Fill(_gameManager.Own.Balls, parameters.localBallData);
        Fill(_gameManager.Opponent.Balls, parameters.enemyBallData);

        void Fill(BallSupply balls, MultiplayerBallData? ball)
        {
            balls.Data = ball?.bPD;
            balls.RespawnTime = parameters.isRapidShooting
                ? RapidRespawnTime
                : balls.Data?.respawnTime ?? new BallPropertyData().respawnTime;
        }
    }

    /// <summary>Returns the highlight of the player's balls, which has their colours.</summary>
    public LightedBall? GetLocalLightedBall() => _light;

    /// <summary>
    /// Schedules the first ball of each side. Later ones are scheduled when the side throws. Does nothing for remote and recorded players,
    /// whose balls appear when their messages arrive.
    /// </summary>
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

    /// <summary>Makes a ball at a given spot, at once or after a delay.</summary>
    public void ForceMakeBall(float matchSeconds, int zone, Vector2 spot, MatchSide side)
    {
        var ball = new ScheduledBall { Side = side, pointArea = zone, areaPos = spot, secondsToMake = matchSeconds };
        if (matchSeconds <= 0) MakeBall(ball);
        else Schedule(ball);
    }

    /// <summary>
    /// Schedules a side's next ball again, usually at another spot. A ball that hasn't appeared yet isn't delayed by this.
    /// </summary>
    public void RescheduleBall(MatchSide side, bool mustChangeSpot)
    {
        _ballSpawnLocationMustChangeMode = mustChangeSpot;
        PlanNext(side, side.Balls.Scheduled?.secondsToMake ?? -1);
        _ballSpawnLocationMustChangeMode = false;
    }

    /// <summary>Throws the ball of a side, if that side is allowed to throw now.</summary>
    public void ThrowBall(RGBall ball, Vector2 velocity)
    {
        var side = ball.Side;
        if (!_gsm.IsInputOn(side) || (side.IsOwn && _gsm.ballState != BallState.Ready)) return;
        var cards = _gameManager.CardBook.GetCurrentActiveCardDatas(side);
        side.State.numBallsInTheAir++;
        ball.ThrowBall(velocity);
        if (!ball.isNetworkControlled)
            side.Sender?.PlayerThrewBall(ball.ballId, ball.baseScore, ball.Object.WorldPosition, velocity,
                ball.initialAngularVelocity, ball.MustBounceOffFloor, cards);
        side.Court.SetMainBallToNull();
        if (side.IsOwn) _gsm.ballState = BallState.WaitingToAdd;
        if (!overrideBallCycleFromOutside) PlanNext(side);
    }

    /// <summary>Returns whether a side has a ball that its player can throw now.</summary>
    public bool CanThrow(MatchSide side) =>
        _gsm.Phase < MatchPhase.TieBreak && _gsm.IsInputOn(side) && side.Court.ball is { doesNotAllowUserThrow: false };

    /// <summary>Pushes a ball in the air, and reports the push to the opponent's game and the match log.</summary>
    public void SlamBall(RGBall ball, Vector2 impulse)
    {
        var (place, velocity, spin) = (ball.Object.WorldPosition, ball.rigidBody.Velocity, ball.rigidBody.Spin);
        if (!ball.SlamBall(impulse)) return;
        if (!ball.isNetworkControlled) ball.Side.Sender?.PlayerInAirBallPush(ball.ballId, place, velocity, spin, impulse);
        _gameManager.gameEventManager.NotifyBallSwiped(ball);
    }

    /// <summary>Makes a ball that waits on a spot. If the side already has a waiting ball, that one is removed.</summary>
    /// <param name="zone">The zone: 1, 2 or 3.</param>
    /// <param name="side">The side that gets the ball.</param>
    /// <param name="spot">The position in the world.</param>
    /// <param name="ballId">The ball's id in another game or in a recording, or -1 for a new one.</param>
    public RGBall ActualAddBall(int zone, MatchSide side, Vector2 spot, int ballId = -1)
    {
        side.Court.RemoveWaitingBall();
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

    /// <summary>
    /// Picks the zone of a side's next ball at random, among the zones that are available. The chances depend on the kind of ball and on
    /// cards.
    /// </summary>
    /// <param name="random">The random number generator.</param>
    /// <param name="ball">The properties of the side's kind of ball.</param>
    /// <param name="areas">The court's zones.</param>
    /// <param name="side">The side that gets the ball. Cards that act on it can change the chances, or set the zone.</param>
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
    /// Returns the zone that cards set for all balls of a side, or null. The opponent's card has priority over the side's own one. If the
    /// zone has no free spot because of other cards, returns the middle zone, or null if that has none either.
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
            Log.Error($"TimeToMakeNewBall called while a ball is already waiting ({ball.Side}).");
            return;
        }
        MakeBall(ball);
    }

    void MakeBall(ScheduledBall ball)
    {
        var side = ball.Side;
        // A card that sets the zone may have been played since the ball was scheduled.
        if (FindLock(Areas, side) is { } zone && zone != ball.pointArea) (ball.areaPos, ball.pointArea) = ChooseSpot(side);
        ball.isFulfilled = true;
        ActualAddBall(ball.pointArea, side, ball.areaPos);
        if (!side.IsOwn) return;
        _gsm.ballState = BallState.Ready;
        _gameManager.hudManager.DisplayPointArea(ball.pointArea);
    }

    /// <param name="side">The side that gets the ball.</param>
    /// <param name="forcedMatchSeconds">The time until the ball appears, or less than 0 for the usual one.</param>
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
        // If a card demands it, reuse the previous ball's spot. But if another card has set a different zone, choose a new spot in that
        // zone. Later balls then reuse the new spot.
        if (FindKeptSpot(side) is { } kept && (FindLock(Areas, side) ?? kept.pointArea) == kept.pointArea)
            return (kept.areaPos, kept.pointArea);
        return side.Court.GetRandomPointForArea(GetRandomArea(Host.Random, side.Balls.Data, Areas, side));
    }

    /// <summary>Returns the ball whose spot the side's next ball reuses, or null if a new spot should be chosen.</summary>
    ScheduledBall? FindKeptSpot(MatchSide side)
    {
        if (_ballSpawnLocationMustChangeMode || !side.Balls.KeepsSpot) return null;
        if (side.Balls.Latest is { } kept) return kept;
        Log.Error($"There is no ball yet whose spot could be kept ({side}).");
        return null;
    }
}
