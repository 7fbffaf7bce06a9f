using LiteNetLib;

namespace Rimvale.Server;

/// <summary>
/// The logger for messages of the network library, for example about packets that it can't read. There is one logger for the whole process,
/// which may contain several servers. The library's threads wait while a message is logged.
/// </summary>
sealed class NetworkLogger : INetLogger
{
    /// <summary>
    /// Sets the logger, even if nothing subscribes to <see cref="Said"/>. Without one, the library would write to the console. Replaces the
    /// logger of a game in the same process, which discards all messages.
    /// </summary>
    public static void Install()
    {
        if (NetDebug.Logger is not NetworkLogger) NetDebug.Logger = new NetworkLogger();
    }

    public static event Action<string>? Said;

    void INetLogger.WriteNet(NetLogLevel level, string str, params object[] args)
    {
        // Start returns whether the port was free, so don't log a failed bind here: every server in the process would.
        if (!str.Contains("Bind exception", StringComparison.Ordinal)) Said?.Invoke(str);
    }
}
