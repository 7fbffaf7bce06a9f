namespace Rimvale.Testing;

/// <summary>A whole match in a host without a window, by default against the bot. The player's balls can be thrown automatically.</summary>
public sealed class SimulatedMatch : IDisposable
{
    readonly Random _random;

    /// <param name="seed">The seed of all random numbers, in the game and in the player's throws.</param>
    /// <param name="duration">The match's duration, in match seconds.</param>
    /// <param name="frameRate">Frames per second.</param>
    /// <param name="connect">
    /// Creates the adapter that connects the match to the rest of the game. Null creates a DummyMetaGameAdapter.
    /// </param>
    public SimulatedMatch(int seed = 1, float duration = 60, int frameRate = 60,
        Func<Host, GameStartParameters, MetaGameAdapter>? connect = null)
    {
        _random = new(seed);
        Host = new(GameHost.Adapt(HostOptions.Headless with { Seed = seed }));
        var parameters = new GameStartParameters { cardsDisabled = true }.InitForTesting();
        parameters.gameDuration = duration;
        GameScene.Register(Host, () => connect?.Invoke(Host, parameters) ?? new DummyMetaGameAdapter(parameters));
        Host.RunUntil(Host.Scenes.Load(GameScene.Name));
        Driver = Host.Find<GameManager>()!;
        Host.FrameRate = frameRate;
    }

    public Host Host { get; }

    public GameManager Driver { get; }

    public GameStateManager State => Driver.gsm;

    /// <summary>
    /// The maximum error of automatic throws, as a share of their speed: with 0 every throw hits, with 0.1 about every second one. Null
    /// turns these throws off.
    /// </summary>
    public float? Clumsiness { get; set; }

    /// <summary>The match seconds that the player takes before each throw.</summary>
    public float Hesitation { get; set; } = 0.6f;

    /// <summary>Plays the match for the player, if set.</summary>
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

    /// <summary>Runs frames in which the player doesn't throw, and returns how many of them allocated memory.</summary>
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

    /// <summary>Throws the player's waiting ball and returns it, or returns null if no ball can be thrown.</summary>
    public RGBall? Throw(float clumsiness = 0)
    {
        if (Driver.worldSimulation.ball is not { } ball || State.ballState != BallState.Ready) return null;
        var hoop = Driver.worldSimulation.basketPost.GetHoopMiddlePosition() + new Vector2(0, 0.1f);
        var velocity = GameManager.CalculateIdealVelocity(2, hoop - ball.Object.WorldPosition);
        Driver.BallThrowGestureCompleted(velocity * (1 + clumsiness * (2 * _random.NextSingle() - 1)));
        return ball.isThrown ? ball : null;
    }

    float _waitingSince = -1;

    /// <summary>
    /// Lets the player throw if a throw is due. RunUntil calls this in each frame. Call it yourself if you run frames in another way.
    /// </summary>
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
