using Rimvale.Rules.Catalogue;

namespace Rimvale.Server;

/// <summary>
/// The game's configuration: the archive that the games download, what this server reads in it itself, and the files that the archive names.
/// </summary>
sealed record GameConfiguration(ConfigurationArchive Archive, RG_VDDataHolder Game, IReadOnlyList<Download> Downloads)
{
    /// <summary>The content folder.</summary>
    public string Content { get; private init; } = "";

    GameCatalogue Catalogue { get; init; } = null!;

    /// <summary>When something comes again that is over, or news come, and the games need another archive.</summary>
    DateTimeOffset End { get; init; }

    /// <summary>Reads the files that designers write, from the content folder.</summary>
    /// <exception cref="CatalogueException">They have faults.</exception>
    public static GameConfiguration Load(string content, DateTimeOffset now) =>
        Make(GameCatalogue.Load(Path.Combine(content, "config")), Download.Load(Path.Combine(content, "downloads")), content, now);

    /// <summary>The same as it is later, with its events, challenges and sales when they come again.</summary>
    public GameConfiguration At(DateTimeOffset now) => now < End ? this : Make(Catalogue, Downloads, Content, now);

    static GameConfiguration Make(GameCatalogue catalogue, IReadOnlyList<Download> downloads, string content, DateTimeOffset now)
    {
        var archive = catalogue.At(now).ToArchive(downloads);
        return new(archive, RG_VDDataRefiner.RefineArchive(archive.Zip), downloads) { Content = content, Catalogue = catalogue, End = catalogue.GetNextChange(now) };
    }
}
