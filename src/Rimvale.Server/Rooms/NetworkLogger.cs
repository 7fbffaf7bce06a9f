using LiteNetLib;

namespace Rimvale.Server;

/// <summary>
/// What the network library has to say, such as of each packet that it can't read. It says so to one listener in the whole program, which may hold several
/// servers, and its threads wait until that has heard.
/// </summary>
sealed class NetworkLogger : INetLogger
{
    /// <summary>Keeps the library from writing to the console, whether somebody listens or not.</summary>
    public static void Install() => NetDebug.Logger ??= new NetworkLogger();

    public static event Action<string>? Said;

    void INetLogger.WriteNet(NetLogLevel level, string str, params object[] args)
    {
        // Who opens a port hears from the call whether it was free, and another server has nothing to do with it.
        if (!str.Contains("Bind exception", StringComparison.Ordinal)) Said?.Invoke(str);
    }
}
