using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Server;

/// <summary>Keeps the key that games sign with where nobody else can read it. Each server makes its own.</summary>
static class KeyFile
{
    /// <summary>Reads the key. When there is none, or only what a crash has left of it, there is a new one: it is no secret of any player's.</summary>
    public static string ReadOrMake(string path, Action<string> log)
    {
        if (File.Exists(path) && !IsWhole(File.ReadAllText(path)))
        {
            log($"The signing key in {path} was damaged, so there is a new one. Games that were given the old one need it.");
            RetryingFile.Delete(path);
        }
        if (!File.Exists(path)) Write(path, RandomNumberGenerator.GetHexString(64, lowercase: true));
        return File.ReadAllText(path);
    }

    /// <summary>Leaves a server's key where the games on this machine look for it.</summary>
    public static void Leave(GameServer server, ServerOptions options)
    {
        var path = ServerOptions.KeyFileAt(new Uri(server.Address).Port);
        if (File.Exists(path)) RetryingFile.Delete(path);
        // One that was set by hand stays off the disk.
        if (options.SigningKey is { Length: > 0 }) return;
        GameServer.CreateFolder(Path.GetDirectoryName(path)!);
        Write(path, server.SigningKey);
    }

    static bool IsWhole(string key) => !string.IsNullOrWhiteSpace(key) && !key.Any(static sign => sign is '\0' or '\uFFFD');

    /// <summary>Whoever finds the file finds it whole, even if two servers start at once.</summary>
    static void Write(string path, string key)
    {
        var unfinished = $"{path}.{Guid.NewGuid():N}";
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(unfinished, options))
        {
            file.Write(Encoding.ASCII.GetBytes(key));
            file.Flush(flushToDisk: true);
        }
        try
        {
            RetryingFile.Move(unfinished, path);
        }
        catch (IOException) when (File.Exists(path))
        {
            // The other server was faster. Its key counts.
            RetryingFile.Delete(unfinished);
        }
    }
}
