using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Rimvale.Testing;

/// <summary>
/// A port for a server that has to find it free again later. One that the system chooses may be given to any other connection as soon as the server is away.
/// </summary>
public static class LastingPort
{
    // No system gives these away by itself.
    const int First = 20_000;
    const int Last = 32_000;

    /// <summary>What tells other test runs on this machine that a port is taken, also while its server is away. It ends with the process.</summary>
    static readonly ConcurrentBag<Mutex> Marks = [];

    public static int Find()
    {
        while (true)
        {
            var port = Random.Shared.Next(First, Last);
            var mark = new Mutex(initiallyOwned: false, $@"Global\rimvale-port-{port}", out var isNew);
            if (isNew && IsFree(port))
            {
                Marks.Add(mark);
                return port;
            }
            mark.Dispose();
        }
    }

    static bool IsFree(int port)
    {
        try
        {
            using var web = new TcpListener(IPAddress.Loopback, port);
            web.Start();
            using var rooms = new UdpClient(new IPEndPoint(IPAddress.Loopback, port));
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }
}
