using Rimvale.Rules.Catalogue;

namespace Rimvale.Server;

/// <summary>
/// The game's configuration: the archive that the games download, what this server reads in it itself, and the files that the archive names.
/// </summary>
sealed record GameConfiguration(ConfigurationArchive Archive, RG_VDDataHolder Game, IReadOnlyList<Download> Downloads)
{
    /// <summary>The content folder.</summary>
    public string Content { get; private init; } = "";


    /// <summary>Reads the files that designers write, from the content folder.</summary>
    /// <exception cref="CatalogueException">They have faults.</exception>
    public static GameConfiguration Load(string content)
    {
        var downloads = Download.Load(Path.Combine(content, "downloads"));
        var archive = GameCatalogue.Load(Path.Combine(content, "config")).ToArchive(downloads);
        return new(archive, RG_VDDataRefiner.RefineArchive(archive.Zip), downloads) { Content = content };
    }
}
