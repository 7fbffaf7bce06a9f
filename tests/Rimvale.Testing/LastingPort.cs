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

    public static int Find()
    {
        while (true)
        {
            var port = Random.Shared.Next(First, Last);
            try
            {
                using var web = new TcpListener(IPAddress.Loopback, port);
                web.Start();
                using var rooms = new UdpClient(new IPEndPoint(IPAddress.Loopback, port));
                return port;
            }
            catch (SocketException)
            {
                // Somebody has it.
            }
        }
    }
}
