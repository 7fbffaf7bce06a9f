using System.IO.Compression;
using System.Text;

namespace Rimvale.Game.Tests;

public sealed class AssetBundleManagerTests : IDisposable
{
    const string Sky = """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 7 7"><rect width="7" height="7"/></svg>""";
    const string Scene = """{"above": "#102030", "below": "#405060", "layers": [{"picture": "courts/lagoon/sky"}]}""";

    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("packs-");

    /// <summary>An art pack with a scenery that doesn't ship with the game.</summary>
    internal static byte[] Lagoon =>
        Pack(("courts/lagoon/sky.svg", $"""<?xml version="1.0" encoding="UTF-8"?>{Sky}"""), ("courts/lagoon/scene.json", Scene));

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void An_art_pack_is_downloaded_once_and_saved()
    {
        using (var game = Start(("lagoon", 3), ("harbour", 1)))
        {
            game.Server.Files["/lagoon"] = Lagoon;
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

    [Fact]
    public void Art_packs_stay_loaded_until_a_newer_version_replaces_them()
    {
        using var game = Start(("lagoon", 1), ("harbour", 1));
        var shipped = game.Host.Art["courts/harbour/sky"].Size;
        game.Server.Files["/lagoon"] = Lagoon;
        game.Server.Files["/harbour"] = Pack(("courts/harbour/sky.svg", Sky));
        Assert.True(Load(game, "lagoon"));
        Assert.True(Load(game, "harbour"));
        Assert.Equal((7, true), (game.Host.Art["courts/harbour/sky"].Size.X, Scenery.Has(game.Host, "courts/lagoon")));

        Install(game, ("lagoon", 1), ("harbour", 2));
        game.Server.Files["/harbour"] = Pack(("courts/harbour/sky.svg", Sky.Replace("0 0 7 7", "0 0 9 9")));
        Assert.True(Load(game, "harbour"));
        Assert.Equal(9, game.Host.Art["courts/harbour/sky"].Size.X);
        game.Root.assetBundleManager.UnloadAllBundles();
        Assert.Equal(shipped, game.Host.Art["courts/harbour/sky"].Size);
    }

    /// <summary>
    /// Newer versions of a court's scenery that can't be used: a part of the error that is logged, and what the server sends, or null if it
    /// has no such file.
    /// </summary>
    public static TheoryData<string, byte[]?> Broken => new()
    {
        { "Not Found", null },
        { "End of Central Directory", Pack(("courts/harbour/sky.svg", Sky))[..^40] },
        { "isn't a valid file name", Pack(("../../UserInfo.json", "{}")) },
        { "is damaged", Damage(Lagoon) },
        { "is damaged", Pack(("courts/harbour/sky.svg", Sky[..50])) },
        { "is damaged", Pack(("courts/harbour/sky.svg", $"<!DOCTYPE svg [<!ENTITY me SYSTEM 'file:///etc/passwd'>]>{Sky}")) },
        { "is outside", Pack(("courts/harbour/sky.svg", Sky.Replace("<rect", "<image href='https://example.org/spy.png'/><rect"))) },
        { "is outside", Pack(("courts/harbour/sky.svg", Sky.Replace("<rect", "<rect fill='url(https://example.org/spy.svg#a)'"))) },
        { "takes too long", Pack(("courts/harbour/sky.svg", Nested(levels: 12))) },
        { "nested too deeply", Pack(("courts/harbour/sky.svg", Sky.Replace("<rect", "<g id='a'><use href='#a'/></g><rect"))) },
        { "no picture \"courts/lagoon/sky\"", Pack(("courts/harbour/scene.json", Scene)) },
        { "is too large", Pack(("courts/harbour/sky.svg", Sky), ("courts/harbour/scene.json", new string(' ', 40_000_000))) },
    };

    [Theory]
    [MemberData(nameof(Broken))]
    public void The_previous_art_stays_in_use_if_a_new_pack_is_missing_or_broken(string reason, byte[]? pack)
    {
        using (var game = Start(("harbour", 1)))
        {
            game.Server.Files["/harbour"] = Pack(("courts/harbour/sky.svg", Sky));
            Assert.True(Load(game, "harbour"));
        }

        using var next = Start(("harbour", 2), ("lagoon", 2));
        next.Server.Answer = static _ => (404, "");
        if (pack is not null) next.Server.Files["/harbour"] = next.Server.Files["/lagoon"] = pack;
        var heard = new List<(string, bool)>();
        next.Root.Listen(next.Root.assetBundleManager.OnStageAssetsLoadCompletion, (name, isThere) => heard.Add((name, isThere)));
        using var log = new HeardLog();
        Assert.False(Load(next, "harbour", "lagoon"));

        Assert.Equal([("harbour", true), ("lagoon", false)], heard);
        Assert.Equal(7, next.Host.Art["courts/harbour/sky"].Size.X);
        Assert.True(log.Has(reason));
        // This court still has its previous art, so the game doesn't try to download the new pack again in this run.
        var asked = next.Server.Questions.Count;
        next.Root.assetBundleManager.UnloadAllBundles();
        Assert.True(Load(next, "harbour"));
        Assert.Equal(asked, next.Server.Questions.Count);
        next.Server.Files["/lagoon"] = Lagoon;
        Assert.True(Load(next, "lagoon"));
    }

    [Fact]
    public void A_court_with_older_art_does_not_wait_long_for_its_new_art()
    {
        using var game = Start(("harbour", 1));
        using var stalls = new ManualResetEventSlim();
        game.Server.Answer = _ =>
        {
            stalls.Wait();
            return null;
        };
        var isOver = false;
        game.Root.assetBundleManager.LoadAssetBundlesOnHeap(["harbour"], isThere => isOver = isThere);
        game.Host.RunFor(6);
        stalls.Set();
        Assert.True(isOver);
    }

    [Fact]
    public void Art_packs_with_pictures_of_courts_are_recognised_by_their_names()
    {
        using var game = Start(("o22", 1), ("observatory", 1), ("oCS", 1), ("storeresources", 1), ("storeo7", 1), ("o23", 4));
        Assert.Equal(["o22", "oCS", "o23"], game.Root.assetBundleManager.CourtPictures);
    }

    static bool Load(TestGame game, params string[] names) =>
        game.Ask<bool>(answer => game.Root.assetBundleManager.LoadAssetBundlesOnHeap(names, answer));

    /// <summary>Changes one character, which only the archive's checksum reveals.</summary>
    static byte[] Damage(byte[] pack)
    {
        pack[pack.AsSpan().IndexOf("rect"u8)]++;
        return pack;
    }

    /// <summary>
    /// Returns an image with nested groups. Each group contains the previous one ten times, so drawing it takes very long.
    /// </summary>
    static string Nested(int levels) =>
        Sky.Replace("<rect", "<g id='g0'><path d='M0 0h1'/></g>" + string.Concat(Enumerable.Range(1, levels).Select(
            static level => $"<g id='g{level}'>{string.Concat(Enumerable.Repeat($"<use href='#g{level - 1}'/>", 10))}</g>")) + "<rect");

    static byte[] Pack(params (string Name, string Text)[] files)
    {
        using var archive = new MemoryStream();
        using (var zip = new ZipArchive(archive, ZipArchiveMode.Create, leaveOpen: true))
        {
            zip.CreateEntry("courts/");
            foreach (var (name, text) in files)
            {
                using var file = zip.CreateEntry(name, text.Length > 1000 ? CompressionLevel.Fastest : CompressionLevel.NoCompression)
                    .Open();
                file.Write(Encoding.UTF8.GetBytes(text));
            }
        }
        return archive.ToArray();
    }

    /// <summary>Starts a game whose configuration lists these packs, with their versions.</summary>
    TestGame Start(params (string Name, uint Version)[] packs)
    {
        var game = new TestGame(folder: _folder.FullName);
        Install(game, packs);
        return game;
    }

    static void Install(TestGame game, params (string Name, uint Version)[] packs) => game.Root.InstallConfiguration(new()
    {
        bundleAssetsList =
            [.. packs.Select(static pack => new BundleAssetsInfo { type = pack.Name, lastReset = pack.Version, hdUrl = $"/{pack.Name}" })],
    });
}
