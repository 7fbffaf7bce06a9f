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

    /// <summary>Reads the configuration from the content folder, and checks everything else there that the server gives out.</summary>
    /// <exception cref="CatalogueException">There are mistakes, which the message names.</exception>
    public static GameConfiguration Load(string content, DateTimeOffset now)
    {
        var (catalogue, faults) = GameCatalogue.Read(Path.Combine(content, "config"));
        var downloads = Download.Load(Path.Combine(content, "downloads"));
        faults = [.. faults, .. ContentCheck.FindFaults(content, catalogue, downloads)];
        return faults is [] ? Make(catalogue, downloads, content, now) : throw new CatalogueException(faults);
    }

    /// <summary>The same as it is later, with its events, challenges and sales when they come again.</summary>
    public GameConfiguration At(DateTimeOffset now) => now < End ? this : Make(Catalogue, Downloads, Content, now);

    static GameConfiguration Make(GameCatalogue catalogue, IReadOnlyList<Download> downloads, string content, DateTimeOffset now)
    {
        var archive = catalogue.At(now).ToArchive(downloads);
        return new(archive, RG_VDDataRefiner.RefineArchive(archive.Zip), downloads)
        {
            Content = content, Catalogue = catalogue, End = catalogue.GetNextChange(now)
        };
    }
}
