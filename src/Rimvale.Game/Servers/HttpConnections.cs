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
    /// <summary>The time that an address has to respond before the next one is tried as well.</summary>
    static readonly TimeSpan HeadStart = TimeSpan.FromSeconds(0.25);

    readonly List<(Socket Socket, IPAddress Own)> _open = [];
    bool _isWatching;

    /// <summary>Opens a connection, for <see cref="SocketsHttpHandler.ConnectCallback"/>.</summary>
    public async ValueTask<Stream> Open(SocketsHttpConnectionContext context, CancellationToken end)
    {
        var server = context.DnsEndPoint;
        var addresses = await Dns.GetHostAddressesAsync(server.Host, end);
        var socket = await Connect(addresses.Select(address => new IPEndPoint(address, server.Port)), end);
        var own = ((IPEndPoint)socket.LocalEndPoint!).Address;
        lock (_open)
        {
            _open.RemoveAll(static connection => !connection.Socket.Connected);
            _open.Add((socket, own));
        }
        // Connections to the game's own server never leave the machine. Without others, there is nothing to watch.
        if (!IPAddress.IsLoopback(own) && !Interlocked.Exchange(ref _isWatching, true)) WatchAddresses();
        return new NetworkStream(socket, ownsSocket: true);
    }

    /// <summary>
    /// Connects to the address of a server that responds first. Some never respond: if a router forwards only IPv4, for example, packets to
    /// the server's IPv6 address get lost. So the next address is tried after a moment, but the earlier ones can still respond.
    /// </summary>
    internal static async Task<Socket> Connect(IEnumerable<IPEndPoint> addresses, CancellationToken end)
    {
        using var others = CancellationTokenSource.CreateLinkedTokenSource(end);
        var (untried, attempts) = (new Queue<IPEndPoint>(addresses), new List<Task<Socket>>());
        while (true)
        {
            if (untried.TryDequeue(out var address)) attempts.Add(ConnectTo(address, others.Token));
            Task[] awaited = untried.Count > 0 ? [.. attempts, Task.Delay(HeadStart, CancellationToken.None)] : [.. attempts];
            if (await Task.WhenAny(awaited) is not Task<Socket> attempt) continue;
            attempts.Remove(attempt);
            if (!attempt.IsCompletedSuccessfully && attempts.Count + untried.Count > 0) continue;

            await others.CancelAsync();
            // Another address may have responded at the same moment.
            foreach (var late in attempts)
                _ = late.ContinueWith(static late => late.Result.Dispose(), CancellationToken.None,
                    TaskContinuationOptions.OnlyOnRanToCompletion, TaskScheduler.Default);
            return await attempt;
        }
    }

    static async Task<Socket> ConnectTo(IPEndPoint address, CancellationToken end)
    {
        var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await socket.ConnectAsync(address, end);
            return socket;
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
