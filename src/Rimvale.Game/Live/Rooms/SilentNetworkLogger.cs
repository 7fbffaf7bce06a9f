using LiteNetLib;

namespace Rimvale.Game;

/// <summary>
/// Discards the messages of the network library. Without a logger, the library would write to the console, for example whenever it can't
/// send a packet to one of the server's addresses. The end of a connection is reported in another way.
/// </summary>
sealed class SilentNetworkLogger : INetLogger
{
    void INetLogger.WriteNet(NetLogLevel level, string str, params object[] args)
    {
    }
}
