namespace Rimvale.Game.Tests;

public sealed class MatchMemoryTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("rimvale-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void What_outlives_a_match_allocates_nothing_in_its_usual_frames()
    {
        using var game = new WholeGame(_folder);
        game.RunToMenu();
        new MatchPreparation(game.Root).PrepareDuel(game.Root.rgVDDataHolder.itemListInfo[0]);
        game.Root.LoadScene(RVConstants.SCENE.VERSES_SCENE);
        game.RunUntil(() => game.Host.Find<GameManager>() is { gsm.didBeginGame: true });
        game.Host.RunFor(3);
        var bytes = new long[300];
        for (var i = 0; i < bytes.Length; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            game.Host.Frame(1 / 60f);
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Array.Sort(bytes);
        Assert.Equal(0, bytes[bytes.Length / 2]);
    }
}
