namespace Rimvale.Game;

/// <summary>
/// A short match that nobody sees, played beside the menu. Much of the code gets ready only when it is first used, and the first real match
/// would stand still for that when it opens and when it is decided.
/// </summary>
static class UnseenMatch
{
    static int _isBegun;

    /// <summary>Plays it on a thread of its own, once in a run of the program.</summary>
    public static void Begin(string contentFolder)
    {
        if (Interlocked.Exchange(ref _isBegun, 1) == 1) return;
        // The game goes first, and doesn't wait for this when it ends.
        new Thread(Try) { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = nameof(UnseenMatch) }.Start();

        void Try()
        {
            try
            {
                Play(contentFolder);
            }
            catch (Exception error)
            {
                Log.Warning($"The first match may begin slowly: {error.Message}");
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
