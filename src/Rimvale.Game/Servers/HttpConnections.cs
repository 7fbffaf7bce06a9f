using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Rimvale.Game;

/// <summary>
/// The network connections of an HTTP client. When the machine changes from cable to Wi-Fi, or wakes up in another network, connections
/// from its old address stay open, but nothing arrives any more. They are closed then. Otherwise, requests would hang until they time out.
/// </summary>
sealed class HttpConnections
{
    readonly List<(Socket Socket, IPAddress Own)> _open = [];
    bool _isWatching;

    /// <summary>Opens a connection, for <see cref="SocketsHttpHandler.ConnectCallback"/>.</summary>
    public async ValueTask<Stream> Open(SocketsHttpConnectionContext context, CancellationToken end)
    {
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await socket.ConnectAsync(context.DnsEndPoint, end);
            var own = ((IPEndPoint)socket.LocalEndPoint!).Address;
            lock (_open)
            {
                _open.RemoveAll(static connection => !connection.Socket.Connected);
                _open.Add((socket, own.IsIPv4MappedToIPv6 ? own.MapToIPv4() : own));
            }
            // Connections to the game's own server never leave the machine. Without others, there is nothing to watch.
            if (!IPAddress.IsLoopback(own) && !Interlocked.Exchange(ref _isWatching, true)) WatchAddresses();
            return new NetworkStream(socket, ownsSocket: true);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    /// <summary>Closes the connections from addresses that the machine no longer has. Their requests fail at once.</summary>
    internal void CloseLost(Predicate<IPAddress> hasAddress)
    {
        lock (_open)
            foreach (var (socket, own) in _open)
                if (!hasAddress(own))
                    socket.Dispose();
    }

    void WatchAddresses()
    {
        try
        {
            NetworkChange.NetworkAddressChanged += (_, _) => CloseLost(HasAddress);
        }
        catch (NetworkInformationException error)
        {
            Log.Warning($"Changes of the network can't be detected: {error.Message}");
        }
    }

    static bool HasAddress(IPAddress address)
    {
        try
        {
            using var socket = new Socket(address.AddressFamily, SocketType.Dgram, ProtocolType.Udp);
            socket.Bind(new IPEndPoint(address, 0));
            return true;
        }
        catch (SocketException error)
        {
            return error.SocketErrorCode != SocketError.AddressNotAvailable;
        }
    }
}
