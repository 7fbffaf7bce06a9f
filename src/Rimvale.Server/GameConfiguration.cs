using Rimvale.Rules.Catalogue;

namespace Rimvale.Server;

/// <summary>The game's configuration: the archive that the games download, and what this server reads in it itself.</summary>
sealed record GameConfiguration(ConfigurationArchive Archive, RG_VDDataHolder Game)
{
    /// <summary>Reads the files that designers write.</summary>
    /// <exception cref="CatalogueException">They have faults.</exception>
    public static GameConfiguration Load(string folder)
    {
        var archive = GameCatalogue.Load(folder).ToArchive();
        return new(archive, RG_VDDataRefiner.RefineArchive(archive.Zip));
    }
}
