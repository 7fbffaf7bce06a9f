using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Server;

/// <summary>
/// The file with the key that games on this machine use to sign requests. On Linux and macOS, only its owner can read it.
/// </summary>
static class KeyFile
{
    /// <summary>
    /// Returns the saved key. If it is missing, or was damaged by a crash, creates a new one: no player's account depends on it.
    /// </summary>
    public static string ReadOrMake(string path, Action<string> log)
    {
        if (File.Exists(path) && !IsWhole(File.ReadAllText(path)))
        {
            log(
                $"The signing key in {path} was damaged, so the server creates a new one. Games that were given the old key need the new one.");
            RetryingFile.Delete(path);
        }
        if (!File.Exists(path)) Write(path, RandomNumberGenerator.GetHexString(64, lowercase: true));
        return File.ReadAllText(path);
    }

    /// <summary>Saves the server's key in the file where games on this machine look for it, if they only know the address.</summary>
    public static void SaveForLocalGames(GameServer server)
    {
        var path = ServerOptions.KeyFileAt(new Uri(server.Address).Port);
        if (File.Exists(path)) RetryingFile.Delete(path);
        GameServer.CreateFolder(Path.GetDirectoryName(path)!);
        Write(path, server.SigningKey);
    }

    static bool IsWhole(string key) => !string.IsNullOrWhiteSpace(key) && !key.Any(static sign => sign is '\0' or '\uFFFD');

    /// <summary>Writes a new file in one step, so that nobody can read an incomplete one, even if two servers start at once.</summary>
    public static void Write(string path, string text)
    {
        var unfinished = $"{path}.{Guid.NewGuid():N}";
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(unfinished, options))
        {
            file.Write(Encoding.ASCII.GetBytes(text));
            file.Flush(flushToDisk: true);
        }
        try
        {
            RetryingFile.Move(unfinished, path);
        }
        catch (IOException) when (File.Exists(path))
        {
            // The other server was faster. Keep its file.
            RetryingFile.Delete(unfinished);
        }
    }
}
