namespace Rimvale.Server;

/// <summary>
/// The claim of a separate server to its data. Only one process can use the data at a time. So while the claim lasts, a game with the same
/// data plays on the separate server, instead of running a server of its own. The claim also ends if the program crashes.
/// </summary>
public sealed class SeparateServer : IDisposable
{
    readonly string _data;
    readonly FileStream _lock;

    /// <summary>Makes the claim. An open game then releases the data within a second, so start the server next.</summary>
    /// <exception cref="DataInUseException">Another separate server has the data.</exception>
    public SeparateServer(string data)
    {
        _data = data;
        GameServer.CreateFolder(Path.GetDirectoryName(Path.GetFullPath(data))!);
        try
        {
            _lock = Database.Lock(GetLockPath(data));
        }
        catch (DataInUseException error)
        {
            throw new DataInUseException(
                $"These players already have a server, at {FindAddress(data) ?? "another address"}. Stop that one first.", error);
        }
        // After a crash, the file with the old address is still there.
        RetryingFile.Delete(GetAddressPath(data));
    }

    /// <summary>Whether a separate server uses the data, or is about to.</summary>
    public static bool HasClaimed(string data)
    {
        var path = GetLockPath(data);
        if (!File.Exists(path)) return false;
        try
        {
            new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete).Dispose();
            return false;
        }
        catch (IOException)
        {
            return true;
        }
        catch (UnauthorizedAccessException)
        {
            // The server of another user has left this file, for instance of root. If it still runs, the data themselves are locked.
            return false;
        }
    }

    /// <summary>Returns the address at which games on this machine reach the separate server. Null until it accepts requests.</summary>
    public static string? FindAddress(string data)
    {
        try
        {
            return File.ReadAllText(GetAddressPath(data));
        }
        catch (IOException)
        {
            return null;
        }
    }

    /// <summary>Tells the games on this machine where the server is. Call this when it accepts requests.</summary>
    public void Announce(string address)
    {
        var local = new UriBuilder(address);
        // These addresses stand for all networks of this machine. Nobody can connect to them.
        if (local.Host is "0.0.0.0" or "[::]") local.Host = "127.0.0.1";
        KeyFile.Write(GetAddressPath(_data), local.Uri.GetLeftPart(UriPartial.Authority));
    }

    public void Dispose()
    {
        RetryingFile.Delete(GetAddressPath(_data));
        _lock.Dispose();
    }

    static string GetLockPath(string data) => $"{data}.separate";

    static string GetAddressPath(string data) => $"{data}.address";
}
