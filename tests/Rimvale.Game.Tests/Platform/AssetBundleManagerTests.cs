using System.IO.Compression;
using System.Text;

namespace Rimvale.Game.Tests;

public sealed class AssetBundleManagerTests : IDisposable
{
    const string Sky = """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 7 7"><rect width="7" height="7"/></svg>""";
    const string Scene = """{"above": "#102030", "below": "#405060", "layers": [{"picture": "courts/lagoon/sky"}]}""";

    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("packs-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void A_pack_is_fetched_once_and_kept()
    {
        using (var game = Start(("lagoon", 3), ("harbour", 1)))
        {
            game.Server.Files["/lagoon"] = Pack(("courts/lagoon/sky.svg", Sky), ("courts/lagoon/scene.json", Scene));
            game.Server.Files["/harbour"] = Pack(("courts/harbour/sky.svg", Sky));
            Assert.False(Scenery.Has(game.Host, "courts/lagoon"));
            var shipped = game.Host.Art["courts/harbour/sky"];
            game.Ask<bool>(answer => game.Root.assetBundleManager.StartAssetBundleDownloading(() => answer(true)));
            Assert.Same(shipped, game.Host.Art["courts/harbour/sky"]);
            Assert.True(Load(game, "lagoon", "harbour", "genericcourt"));

            Assert.Equal(["/lagoon", "/harbour"], game.Server.Questions.Select(static question => question.Path));
            Assert.All(Scenery.PicturesOf(game.Host, "courts/lagoon"), static picture => Assert.Equal(7, picture.Size.X));
            Assert.Equal(7, game.Host.Art["courts/harbour/sky"].Size.X);
            game.Root.assetBundleManager.UnloadAllBundles();
            Assert.Equal(shipped.Size, game.Host.Art["courts/harbour/sky"].Size);
        }

        using var next = Start(("lagoon", 3));
        Assert.True(Load(next, "lagoon"));
        Assert.True(Scenery.Has(next.Host, "courts/lagoon"));
        Assert.Empty(next.Server.Questions);
    }

    static bool Load(TestGame game, params string[] names) =>
        game.Ask<bool>(answer => game.Root.assetBundleManager.LoadAssetBundlesOnHeap(names, answer));

    static byte[] Pack(params (string Name, string Text)[] files)
    {
        using var archive = new MemoryStream();
        using (var zip = new ZipArchive(archive, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var (name, text) in files)
            {
                using var file = zip.CreateEntry(name).Open();
                file.Write(Encoding.UTF8.GetBytes(text));
            }
        return archive.ToArray();
    }

    /// <summary>Starts a game whose configuration lists these packs, with their versions.</summary>
    TestGame Start(params (string Name, uint Version)[] packs)
    {
        var game = new TestGame(folder: _folder.FullName);
        game.Root.InstallConfiguration(new()
        {
            bundleAssetsList = [.. packs.Select(static pack => new BundleAssetsInfo { type = pack.Name, lastReset = pack.Version, hdUrl = $"/{pack.Name}" })],
        });
        return game;
    }
}
