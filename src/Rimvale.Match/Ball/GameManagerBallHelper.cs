namespace Rimvale.Match;

/// <summary>
/// Supplies both sides with balls: after a throw it chooses where and when the side's next ball comes, and then makes it. All throws
/// that are decided here go through it.
/// </summary>
public sealed class GameManagerBallHelper : Component
{
    // Match seconds.
    const float FirstLocalBall = 0.068f;
    const float FirstEnemyBall = 0.325f;
    const float RapidRespawnTime = 0.1f;
    const float ShortestRespawnTime = 0.1f;

    GameManager _gameManager = null!;
    GameStateManager _gsm = null!;
    Side _local = null!;
    Side _enemy = null!;
    bool _ballSpawnLocationMustChangeMode;

    /// <summary>Whether somebody else decides when a ball comes.</summary>
    public bool overrideBallCycleFromOutside { get; set; }

    /// <summary>Whether no ring shows when the local side's next ball comes.</summary>
    public bool disableBallLoadingAnim { get; set; }

    // Whether a side's balls stay in the zone and on the spot of the last one.
    public bool useSameBallSpot { get; set; }
    public bool enemyBotUseSameBallSpot { get; set; }

    public ScheduledBall? localScheduledBall => _local.Scheduled;

    public ScheduledBall? botEnemyScheduledBall => _enemy.Scheduled;

    public RGBall? lastCreatedEnemyBall { get; private set; }

    public void Init(GameManager gameManager)
    {
        (_gameManager, _gsm) = (gameManager, gameManager.gsm);
        var order = gameManager.gameStartParameters;
        _local = new() { Court = gameManager.worldSimulation, BallId = order.GetLocalBallId() };
        _enemy = new() { Court = gameManager.enemyWorldSimulation, BallId = order.GetEnemyBallId() };
        var light = gameManager.resourceManager.LoadLightedBall(_local.BallId);
        light?.IsOn = false;
        _local.Light = light?.Get<LightedBall>();
    }

    public void InitBallProperties()
    {
        var order = _gameManager.gameStartParameters;
        Fill(_local, order.localBallData);
        Fill(_enemy, order.enemyBallData);

        void Fill(Side side, MultiplayerBallData? ball)
        {
            side.Data = ball?.bPD;
            side.RespawnTime = order.isRapidShooting ? RapidRespawnTime : side.Data?.respawnTime ?? new BallPropertyData().respawnTime;
        }
    }

    /// <summary>The light and the colours of the local side's balls.</summary>
    public LightedBall? GetLocalLightedBall() => _local.Light;

    /// <param name="zone">1, 2 or 3, or -1 to leave it to the supply.</param>
    public void StartLocalBallGeneration(int zone)
    {
        if (zone <= 0) zone = CalculateNextPointArea(isEnemy: false);
        ScheduleLocalBall(new() { pointArea = zone, areaPos = GetRandomPointForArea(zone, isEnemy: false), secondsToMake = FirstLocalBall });
    }

    public void StartEnemyBotBallGeneration() => ScheduleEnemyBall(FirstEnemyBall);

    public void StopBallGeneration() => _local.Scheduled = _enemy.Scheduled = null;

    public void ScheduleLocalBall(ScheduledBall ball)
    {
        ball.enemyBall = false;
        _local.Schedule(ball);
        _gameManager.hudManager.DisplayPointArea(ball.pointArea);
        _gsm.ballState = BallState.WaitingToAdd;
        if (ball.secondsToMake > 0 && !disableBallLoadingAnim)
            _local.Court.ballRingLoading?.StartLoading(ball.secondsToMake, ball.requiresLoadingAnimation, ball.areaPos);
    }

    /// <summary>Makes a ball where a script wants it.</summary>
    public void ForceMakeBall(float matchSeconds, int zone, Vector2 spot, bool isEnemy)
    {
        var ball = new ScheduledBall { enemyBall = isEnemy, pointArea = zone, areaPos = spot, secondsToMake = matchSeconds };
        if (matchSeconds <= 0) MakeBall(ball);
        else if (isEnemy) _enemy.Schedule(ball);
        else ScheduleLocalBall(ball);
    }

    /// <summary>Lets a side's next ball come elsewhere. The local side waits no longer for it than it would have.</summary>
    public void RescheduleBall(bool isEnemy, bool mustChangeSpot)
    {
        _ballSpawnLocationMustChangeMode = mustChangeSpot;
        if (isEnemy) ScheduleNextBotBallAfterThrow();
        else ScheduleNextLocalBallAfterBallThrown(localScheduledBall?.secondsToMake ?? -1);
        _ballSpawnLocationMustChangeMode = false;
    }

    public Vector2 GetCurrentBallSpot() => (_local.Scheduled ?? _local.Previous)?.areaPos ?? default;

    public Vector2 GetCurrentBotBallSpot() => (_enemy.Scheduled ?? _enemy.Previous)?.areaPos ?? default;

    /// <summary>The local player's throw.</summary>
    public void ThrowBall(RGBall ball, Vector2 velocity)
    {
        if (_gsm.ballState != BallState.Ready || !_gsm.playerInputEnabled) return;
        Throw(_local, ball, velocity);
        _gsm.ballState = BallState.WaitingToAdd;
        if (!overrideBallCycleFromOutside) ScheduleNextLocalBallAfterBallThrown();
    }

    public void ThrowBotBall(RGBall ball, Vector2 velocity)
    {
        if (!_gsm.enemyInputEnabled) return;
        Throw(_enemy, ball, velocity);
        if (!overrideBallCycleFromOutside) ScheduleNextBotBallAfterThrow();
    }

    public void AutoThrowBotOrLocalPlayerBall(RGBall ball, Vector2 velocity)
    {
        if (ball.enemyBall) ThrowBotBall(ball, velocity);
        else ThrowBall(ball, velocity);
    }

    public bool CanThrowEnemyBotBall() =>
        !_gsm.TmpTimeUpOrGameOver() && _gsm.upcomingTieRound <= _gsm.currentTieRound && _gsm.enemyInputEnabled
        && _enemy.Court.ball is { doesNotAllowUserThrow: false };

    /// <summary>Pushes a ball in the air, here and elsewhere.</summary>
    public void SlamBall(RGBall ball, Vector2 impulse)
    {
        var (place, body) = (ball.Object.WorldPosition, ball.rigidBody);
        if (!ball.isNetworkControlled)
            _gameManager.SenderOf(ball.enemyBall)?.PlayerInAirBallPush(ball.ballId, place, body.Velocity, body.Spin, impulse);
        ball.SlamBall(impulse);
        _gameManager.gameEventManager.NotifyBallSwiped(ball);
    }

    public void RemoveLocalPlayerBall() => _local.Court.ball?.RemoveFromScene(isAnimated: false);

    /// <summary>Makes a ball that waits on a spot. One that waits already leaves.</summary>
    /// <param name="zone">The zone: 1, 2 or 3.</param>
    /// <param name="isEnemy">Whose ball it is.</param>
    /// <param name="spot">The place in the world.</param>
    /// <param name="ballId">The ball's id where another side gave it one.</param>
    public RGBall ActualAddBall(int zone, bool isEnemy, Vector2 spot, int ballId = -1)
    {
        var side = isEnemy ? _enemy : _local;
        if (side.Court.ball is { isThrown: false } waiting) waiting.RemoveFromScene(isAnimated: false);
        var ball = RGBall.Build(side.Court, _gameManager, side.BallId, spot);
        ball.baseScore = zone;
        if (ballId >= 0) ball.ballId = ballId;
        side.Court.SetMainBallAndAddToSimulation(ball);
        ball.Init(side.Court.basketPost, _gameManager.IsReplay() || (isEnemy && _gameManager.IsMultiplayerGame()), this);
        if (!ball.isNetworkControlled) _gameManager.SenderOf(isEnemy)?.PlayerBallAppeared(zone, spot, ball.ballId, viewId: 0);
        if (isEnemy) lastCreatedEnemyBall = ball;
        else ball.Appear();
        _gameManager.BallGenerated(ball);
        return ball;
    }

    /// <summary>Draws the zone of a side's next ball by the chances of its kind, among those that are open.</summary>
    /// <param name="random">The dice.</param>
    /// <param name="ball">The side's kind of ball.</param>
    /// <param name="areas">The court's zones.</param>
    /// <param name="gsm">What the cards in play change.</param>
    /// <param name="isEnemy">The side.</param>
    public static int GetRandomArea(Random random, BallPropertyData? ball, SpawnAreas areas, GameStateManager gsm, bool isEnemy)
    {
        if (ball is null)
        {
            Log.Error("GetRandomArea - ballPropertyData is null!");
            return random.Next(1, 4);
        }
        var (one, two) = (ball.onePointerChance, ball.twoPointerChance);
        if (!isEnemy && gsm.numLocalLocMods > 0) (one, two) = (gsm.overrideLocalLocOne, gsm.overrideLocalLocTwo);
        if (isEnemy && gsm.numEnemyLocMods > 0) (one, two) = (gsm.overrideEnemyLocOne, gsm.overrideEnemyLocTwo);
        var zone = Draw(one, two, 1 - one - two);

        zone = FindLock(gsm.StateOf(isEnemy)) ?? zone;
        return zone > 0 && areas.GetIsZoneAvailable(zone, isEnemy) ? zone : 2;

        int Draw(float one, float two, float three)
        {
            ReadOnlySpan<float> chances = [one, two, three];
            var total = 0f;
            for (var i = 0; i < chances.Length; i++)
                if (areas.GetIsZoneAvailable(i + 1, isEnemy))
                    total += chances[i];
            var (drawn, sum) = (random.NextSingle() * total, 0f);
            for (var i = 0; i < chances.Length; i++)
            {
                if (!areas.GetIsZoneAvailable(i + 1, isEnemy)) continue;
                sum += chances[i];
                if (drawn <= sum) return i + 1;
            }
            return -1;
        }
    }

    protected override void OnFrame()
    {
        Advance(_local);
        Advance(_enemy);

        void Advance(Side side)
        {
            if (side.Scheduled is not { } ball) return;
            ball.UpdateWithDelta(Clock.Delta);
            if (ball.ShouldFulfilSchedule()) TimeToMakeNewBall(side, ball);
        }
    }

    /// <summary>The zone that cards force on a side. What the other side wants comes before the own wish.</summary>
    static int? FindLock(PlayerState player)
    {
        int? zone = null;
        var isAttacked = false;
        foreach (var effect in player.effects)
        {
            if (effect.BallZone is not { } wanted || isAttacked && !effect.IsAttack) continue;
            (zone, isAttacked) = (wanted, effect.IsAttack);
        }
        return zone;
    }

    void TimeToMakeNewBall(Side side, ScheduledBall ball)
    {
        if (side.Court.ball is not null)
        {
            Log.Error($"TimeToMakeNewBall called with non-null {(ball.enemyBall ? "enemy " : "")}world simulation ball");
            return;
        }
        if (!ball.enemyBall && _gsm.ballState == BallState.Ready)
        {
            Log.Error("TimeToMakeNewBall called with ballState = BallState.Ready");
            return;
        }
        MakeBall(ball);
    }

    void MakeBall(ScheduledBall ball)
    {
        var isEnemy = ball.enemyBall;
        // A card may have come since the ball was planned.
        if (FindLock(_gsm.StateOf(isEnemy)) is { } zone && zone != ball.pointArea && _gameManager.courtPack.spawnAreas.GetIsZoneAvailable(zone, isEnemy))
            (ball.pointArea, ball.areaPos) = (zone, GetRandomPointForArea(zone, isEnemy));
        ball.isFulfilled = true;
        ActualAddBall(ball.pointArea, isEnemy, ball.areaPos);
        if (isEnemy) return;
        _gsm.ballState = BallState.Ready;
        _gameManager.hudManager.DisplayPointArea(ball.pointArea);
    }

    void Throw(Side side, RGBall ball, Vector2 velocity)
    {
        var isEnemy = ball.enemyBall;
        var cards = _gsm.GetCurrentActiveCardDatas(isEnemy);
        _gsm.DidThrowBall(isEnemy);
        ball.ThrowBall(velocity);
        if (!ball.isNetworkControlled)
            _gameManager.SenderOf(isEnemy)?.PlayerThrewBall(
                ball.ballId, ball.baseScore, ball.Object.WorldPosition, velocity, ball.initialAngularVelocity, cards);
        side.Court.SetMainBallToNull();
    }

    /// <param name="forcedMatchSeconds">The wait, or less than 0 for the usual one.</param>
    void ScheduleNextLocalBallAfterBallThrown(float forcedMatchSeconds = -1)
    {
        var wait = _local.RespawnTime * _gsm.localRespawnSpeedCardMult;
        var isSlow = ShapeWait(ref wait, _gsm.LocalPlayerState);
        var zone = CalculateNextPointArea(isEnemy: false);
        ScheduleLocalBall(new()
        {
            pointArea = zone,
            areaPos = GetRandomPointForArea(zone, isEnemy: false),
            secondsToMake = forcedMatchSeconds >= 0 ? forcedMatchSeconds : wait,
            requiresLoadingAnimation = isSlow,
        });
    }

    void ScheduleNextBotBallAfterThrow()
    {
        var wait = _enemy.RespawnTime * _gsm.enemyRespawnSpeedCardMult;
        ShapeWait(ref wait, _gsm.EnemyPlayerState);
        ScheduleEnemyBall(wait);
    }

    void ScheduleEnemyBall(float matchSeconds)
    {
        var zone = CalculateNextPointArea(isEnemy: true);
        _enemy.Schedule(new()
        {
            enemyBall = true,
            pointArea = zone,
            areaPos = GetRandomPointForArea(zone, isEnemy: true),
            secondsToMake = matchSeconds,
        });
    }

    /// <summary>Lets cards change a side's wait. Answers whether it has become longer.</summary>
    static bool ShapeWait(ref float wait, PlayerState player)
    {
        var usual = wait;
        foreach (var effect in player.effects) wait = effect.BallWait(wait);
        wait = MathF.Max(Math.Min(usual, ShortestRespawnTime), wait);
        return wait > usual;
    }

    int CalculateNextPointArea(bool isEnemy)
    {
        var error = isEnemy
            ? "CalculateNextPointArea-useSameBallSpot called with enemyBot and previousEnemyBot scheduled ball null"
            : "CalculateNextPointArea-useSameBallSpot with local and previous scheduled ball null";
        if (FindKeptSpot(isEnemy, error) is { } kept) return kept.pointArea;
        var side = isEnemy ? _enemy : _local;
        return GetRandomArea(Host.Random, side.Data, _gameManager.courtPack.spawnAreas, _gsm, isEnemy);
    }

    Vector2 GetRandomPointForArea(int zone, bool isEnemy)
    {
        var error = isEnemy
            ? "GetRandomPointForArea-useSameBallSpot with botEnemyScheduledBall and botEnemyPreviousScheduledBall both null"
            : "GetRandomPointForArea-useSameBallSpot with localScheduledBall and previousScheduledBall both null";
        if (FindKeptSpot(isEnemy, error) is { } kept) return kept.areaPos;
        var spot = (isEnemy ? _enemy : _local).Court.GetRandomPointForArea(zone);
        return spot with { Y = MathF.Min(spot.Y, isEnemy ? _gsm.maxEnemySpawnY : _gsm.maxLocalSpawnY) };
    }

    /// <summary>The ball whose place the side's next one takes, where a card wants that.</summary>
    ScheduledBall? FindKeptSpot(bool isEnemy, string error)
    {
        if (_ballSpawnLocationMustChangeMode || !(isEnemy ? enemyBotUseSameBallSpot : useSameBallSpot)) return null;
        var side = isEnemy ? _enemy : _local;
        var kept = side.Scheduled ?? side.Previous;
        if (kept is null) Log.Error(error);
        return kept;
    }

    /// <summary>What is known of one side's balls.</summary>
    sealed class Side
    {
        public required WorldSimulation Court { get; init; }
        public required string BallId { get; init; }
        public LightedBall? Light { get; set; }
        public BallPropertyData? Data { get; set; }
        public float RespawnTime { get; set; }
        public ScheduledBall? Scheduled { get; set; }
        public ScheduledBall? Previous { get; private set; }

        public void Schedule(ScheduledBall ball) => (Previous, Scheduled) = (Scheduled, ball);
    }
}
