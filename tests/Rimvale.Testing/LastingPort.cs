using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Rimvale.Testing;

/// <summary>
/// Ports that stay free while a test's server restarts. If the system chose the port, it could give it to another connection as soon as the
/// server stops.
/// </summary>
public static class LastingPort
{
    // No operating system assigns ports from this range by itself.
    const int First = 20_000;
    const int Last = 32_000;

    /// <summary>
    /// Mutexes that tell other test runs on this machine which ports are taken, even while a server is stopped. They are released when the
    /// process ends.
    /// </summary>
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
