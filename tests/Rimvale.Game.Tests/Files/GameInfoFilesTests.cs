using System.IO.Compression;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

public sealed class GameInfoFilesTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);
    readonly GameInfoFiles _files;
    readonly byte[] _archive;

    public GameInfoFilesTests()
    {
        _files = new(new(_host.Files.Player));
        _archive = GameCatalogue.Load(_host.Files.Content.PathOf("config")).ToArchive().Zip;
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_downloaded_configuration_is_saved_for_the_next_start()
    {
        Assert.Null(_files.LoadSavedData());
        var refined = _files.RefineGameInfo(_archive);
        Assert.True(_files.HasRefinedCopy);
        Assert.Equal(refined.ToJson(), _files.LoadSavedData()!.ToJson());
    }

    [Fact]
    public void A_damaged_configuration_download_is_reported_and_does_not_replace_the_saved_copy()
    {
        _files.RefineGameInfo(_archive);
        Assert.Throws<ConfigurationException>(() => _files.RefineGameInfo(_archive[..^100]));
        Assert.NotNull(_files.LoadSavedData());
    }

    /// <summary>An archive states the size of its content, but the size can be false. The game mustn't rely on it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_zip_bomb_does_not_fill_the_memory(bool isLying)
    {
        using var archive = new MemoryStream();
        using (var zip = new ZipArchive(archive, ZipArchiveMode.Create, leaveOpen: true))
        using (var text = zip.CreateEntry("GameInfo.json", CompressionLevel.Fastest).Open())
            for (var i = 0; i < 100; i++) text.Write(new byte[1 << 20]);
        var bytes = archive.ToArray();
        // Change the size from 100 MB to 64 KB in both places that state it.
        for (int at; isLying && (at = bytes.AsSpan().IndexOf("\0\0\x40\x06"u8)) >= 0;) (bytes[at + 2], bytes[at + 3]) = (1, 0);
        _files.RefineGameInfo(_archive);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<ConfigurationException>(() => _files.RefineGameInfo(bytes));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 10 << 20);
        Assert.NotNull(_files.LoadSavedData());
    }

    [Fact]
    public void If_the_saved_configuration_is_damaged_no_older_copy_is_used_instead()
    {
        _files.RefineGameInfo(_archive);
        _files.RefineGameInfo(_archive);
        File.WriteAllText(_host.Files.Player.PathOf("GameDoc/LocalDB/RefinedGameInfo.json"), "{\"cardModelInfo\":[");
        Assert.Null(_files.LoadSavedData());
        Assert.False(_files.HasRefinedCopy);
    }
}
