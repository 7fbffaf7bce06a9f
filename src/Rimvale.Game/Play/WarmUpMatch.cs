namespace Rimvale.Game;

/// <summary>
/// A short, invisible match that is played while the player is in the menu. Much of the code is loaded or compiled only at its first use.
/// Without this warm-up, the first real match would freeze for a moment when it opens and when it is decided.
/// </summary>
static class WarmUpMatch
{
    static int _isBegun;

    /// <summary>Plays the match on a thread of its own. Only the first call in a run of the program has an effect.</summary>
    public static void Begin(string contentFolder)
    {
        if (Interlocked.Exchange(ref _isBegun, 1) == 1) return;
        // The game has priority over this thread, and doesn't wait for it when it quits.
        new Thread(Try) { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = nameof(WarmUpMatch) }.Start();

        void Try()
        {
            try
            {
                Play(contentFolder);
            }
            catch (Exception error)
            {
                Log.Warning($"The warm-up match failed, so the first match may start slowly: {error.Message}");
            }
        }
    }

    internal static void Play(string contentFolder)
    {
        using var host = new Host(GameHost.Adapt(HostOptions.Headless) with { ContentFolder = contentFolder });
        GameScene.Register(host, static () => new DummyMetaGameAdapter());
        host.RunUntil(host.Scenes.Load(GameScene.Name));
        var match = host.Find<GameManager>()!;
        host.RunUntil(() => match.gsm.ballState == BallState.Ready);
        match.BallThrowGestureCompleted(new(-4, 9));
        host.RunFor(3);
        match.gsm.HandleGameOverWithWinAfterTutorial();
        host.RunFor(1);
    }
}
