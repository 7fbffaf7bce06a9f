namespace Rimvale.Game;

/// <summary>The files of a <see cref="KeyRing"/>.</summary>
public interface IKeyStore
{
    /// <summary>The names of all files that may hold a key.</summary>
    IEnumerable<string> List();

    /// <summary>Returns null if the file doesn't exist or can't be read.</summary>
    GameKey? Read(string name);

    /// <summary>Replaces a file completely or not at all, and keeps no copy of the previous key.</summary>
    /// <returns>Whether the file is saved.</returns>
    bool Write(string name, GameKey key);

    /// <summary>Deletes a file, unless another program has it open. In that case, the next start tries again.</summary>
    void Delete(string name);
}

/// <summary>The key files in the game's folder on this machine.</summary>
sealed class KeyStore(LocalFiles files) : IKeyStore
{
    public IEnumerable<string> List() => files.List("").Where(static name => !name.Contains('/'));

    public GameKey? Read(string name)
    {
        try
        {
            return files.Read(name, GameKeyFormat.Default.GameKey);
        }
        catch (IOException error)
        {
            Log.Error($"The key to a saved game can't be read: {error.Message}");
            return null;
        }
    }

    public bool Write(string name, GameKey key) => files.Write(name, key, GameKeyFormat.Default.GameKey, replacesBackup: true);

    public void Delete(string name)
    {
        try
        {
            files.Delete(name);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The key to a saved game can't be deleted: {error.Message}");
        }
    }
}
