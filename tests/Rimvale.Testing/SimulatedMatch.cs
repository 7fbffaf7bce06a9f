namespace Rimvale.Testing;

/// <summary>A whole match against the bot without a window, with somebody who throws for the player.</summary>
public sealed class SimulatedMatch : IDisposable
{
    readonly Random _random;

    /// <param name="seed">The dice of the game and of the player.</param>
    /// <param name="duration">Match seconds.</param>
    /// <param name="frameRate">Frames a second.</param>
    /// <param name="connect">Makes the match's door to the rest of the game, if it is more than the usual one.</param>
    public SimulatedMatch(int seed = 1, float duration = 60, int frameRate = 60,
        Func<Host, GameStartParameters, MetaGameAdapter>? connect = null)
    {
        _random = new(seed);
        Host = new(GameHost.Adapt(HostOptions.Headless with { Seed = seed }));
        var order = new GameStartParameters { cardsDisabled = true }.InitForTesting();
        order.gameDuration = duration;
        GameScene.Register(Host, () => connect?.Invoke(Host, order) ?? new DummyMetaGameAdapter(order));
        Host.RunUntil(Host.Scenes.Load(GameScene.Name));
        Driver = Host.Find<GameManager>()!;
        Host.FrameRate = frameRate;
    }

    public Host Host { get; }

    public GameManager Driver { get; }

    public GameStateManager State => Driver.gsm;

    /// <summary>How well the player throws: 0 hits every time, 0.1 about every second time. Without a value nobody throws.</summary>
    public float? Clumsiness { get; set; }

    /// <summary>The match seconds that the player takes before each throw.</summary>
    public float Hesitation { get; set; } = 0.6f;

    /// <summary>Plays in the player's place, if somebody shall.</summary>
    public SimulatedPlayer? SimulatedPlayer { get; set; }

    public void Dispose() => Host.Dispose();

    public void Begin() => RunUntil(() => State.didBeginGame);

    public void RunUntilDecided() => RunUntil(State.DidGameEnd, atMost: 600);

    public void RunFor(float seconds)
    {
        var end = Host.Clock.RealNow + seconds - 1e-4;
        RunUntil(() => Host.Clock.RealNow >= end, seconds + 1);
    }

    public void RunUntil(Func<bool> condition, float atMost = 20) => Host.RunUntil(
        () =>
        {
            ConsiderThrowing();
            return condition();
        },
        atMost);

    /// <summary>Runs frames in which nobody throws, and counts those that leave something to the collector.</summary>
    public int CountAllocatingFrames(int frames)
    {
        var count = 0;
        for (var i = 0; i < frames; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            Host.Frame(1 / 60f);
            if (GC.GetAllocatedBytesForCurrentThread() > before) count++;
        }
        return count;
    }

    /// <summary>Throws the player's waiting ball, if there is one.</summary>
    public RGBall? Throw(float clumsiness = 0)
    {
        if (Driver.worldSimulation.ball is not { } ball || State.ballState != BallState.Ready) return null;
        var hoop = Driver.worldSimulation.basketPost.GetHoopMiddlePosition() + new Vector2(0, 0.1f);
        var velocity = GameManager.CalculateIdealVelocity(2, hoop - ball.Object.WorldPosition);
        Driver.BallThrowGestureCompleted(velocity * (1 + clumsiness * (2 * _random.NextSingle() - 1)));
        return ball.isThrown ? ball : null;
    }

    float _waitingSince = -1;

    /// <summary>Throws when it is time to. Frames that are run here do it by themselves.</summary>
    public void ConsiderThrowing()
    {
        SimulatedPlayer?.Play();
        if (Clumsiness is not { } clumsiness || State.ballState != BallState.Ready || !State.playerInputEnabled)
        {
            _waitingSince = -1;
            return;
        }
        var now = State.GetTieAdjustedPlayTime();
        if (_waitingSince < 0) _waitingSince = now;
        if (now - _waitingSince < Hesitation) return;
        Throw(clumsiness);
        _waitingSince = -1;
    }
}
