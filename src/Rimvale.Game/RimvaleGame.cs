namespace Rimvale.Game;

/// <summary>The game: makes its scenes and templates known to a host, and opens the first one.</summary>
public static class RimvaleGame
{
    public static void Open(Host host)
    {
        GameScene.Register(host, () => new DummyMetaGameAdapter(
            configuration: new GameInfoFiles(new(host.Files.Player)).LoadSavedData,
            scores: new RecentScores(host.Settings),
            analytics: new MatchAnalytics(RVAnalytics.Of(host))));
        host.Scenes.Load(GameScene.Name);
    }
}
