using Rimvale.Server;

namespace Rimvale.Game.Tests;

/// <summary>A game on a real server that has newer pictures and texts than the game ships with.</summary>
public sealed class NewerServerTests : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("newer-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void Newer_pictures_and_texts_from_the_server_are_shown()
    {
        var downloads = Path.Combine(_folder.FullName, "downloads");
        Directory.CreateDirectory(downloads);
        ContentCopy.Make(HostOptions.Headless.ContentFolder, _folder.FullName);
        File.WriteAllBytes(Path.Combine(downloads, "lagoon.zip"), AssetBundleManagerTests.Lagoon);
        File.WriteAllText(Path.Combine(downloads, "en.json"), """{"Language": "en", "Texts": {"ok": "Fine!"}}""");

        using var server = GameServer.Start(new() { Data = Path.Combine(_folder.FullName, "players.db"), Content = _folder.FullName });
        using var game = new TestGame(new(server.Address, server.GameStateAddress, server.SigningKey),
            Path.Combine(_folder.FullName, "game"));
        game.Root.InitVDOperations();
        game.RunUntil(() => game.Root.GetText("ok") == "Fine!");
        Assert.True(game.Ask<bool>(answer => game.Root.assetBundleManager.LoadAssetBundlesOnHeap(["lagoon"], answer)));
        Assert.True(Scenery.Has(game.Host, "courts/lagoon"));
    }
}
