namespace Rimvale.Game;

/// <summary>
/// The copy of the game's configuration on this machine. It has the last download in converted form, so that the next start needn't
/// download it again.
/// </summary>
public sealed class GameInfoFiles(LocalFiles files)
{
    const string RefinedCopy = "LocalDB/RefinedGameInfo.json";

    public bool HasRefinedCopy => files.Has(RefinedCopy);

    /// <summary>Converts a downloaded archive and saves the result. This takes a moment, and can be done on a worker thread.</summary>
    /// <exception cref="ConfigurationException">The archive is damaged or has the wrong format. It can be downloaded again.</exception>
    public RG_VDDataHolder RefineGameInfo(byte[] archive)
    {
        var holder = RG_VDDataRefiner.RefineArchive(archive);
        // Delete the old copy with its backup first. Otherwise, the backup would be read if the new copy got lost.
        Forget();
        files.Write(RefinedCopy, holder.ToJson());
        return holder;
    }

    /// <summary>Deletes the copy, so that the next start downloads the configuration again.</summary>
    public void Forget() => files.Delete(RefinedCopy);

    /// <summary>
    /// Returns the configuration of the last download, or null if there is none that can be read. It must then be downloaded again.
    /// </summary>
    public RG_VDDataHolder? LoadSavedData()
    {
        try
        {
            return files.Read(RefinedCopy, RG_VDDataHolder.FromJson);
        }
        catch (IOException error)
        {
            Log.Warning($"The saved configuration can't be read, and is downloaded again: {error.Message}");
            return null;
        }
    }
}
