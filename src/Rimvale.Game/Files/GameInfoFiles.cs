namespace Rimvale.Game;

/// <summary>The game's configuration on this machine: a refined copy of the last download, which spares the next start another.</summary>
public sealed class GameInfoFiles(LocalFiles files)
{
    const string RefinedCopy = "LocalDB/RefinedGameInfo.json";

    public bool HasRefinedCopy => files.Has(RefinedCopy);

    /// <summary>
    /// Reads the archive as it was downloaded, and keeps the copy. It takes a moment and may run beside the frame loop.
    /// </summary>
    /// <exception cref="ConfigurationException">The archive is damaged or breaks the format. It may be downloaded again.</exception>
    public RG_VDDataHolder RefineGameInfo(byte[] archive)
    {
        var holder = RG_VDDataRefiner.RefineArchive(archive);
        // No older copy may stand in for this one, should it be lost.
        Forget();
        files.Write(RefinedCopy, holder.ToJson());
        return holder;
    }

    /// <summary>Drops the copy. The next start downloads another.</summary>
    public void Forget() => files.Delete(RefinedCopy);

    /// <summary>The configuration of the last download; nothing when it can't be read, and must be downloaded anew.</summary>
    public RG_VDDataHolder? LoadSavedData()
    {
        try
        {
            return files.Read(RefinedCopy, RG_VDDataHolder.FromJson);
        }
        catch (IOException error)
        {
            Log.Warning($"The configuration is downloaded anew: {error.Message}");
            return null;
        }
    }
}
