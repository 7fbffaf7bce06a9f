using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;

namespace Rimvale.Testing;

/// <summary>A simulated bad connection. It forwards UDP packets to a server and back, but delays, reorders or drops them.</summary>
public sealed class Relay : IDisposable
{
    readonly Socket _front = Open();
    readonly ConcurrentDictionary<EndPoint, Socket> _backs = [];
    readonly PriorityQueue<(Socket From, byte[] Packet, EndPoint To), long> _onTheWay = new();
    readonly Random _random = new(1);
    readonly EndPoint _server;
    readonly Thread _thread;
    volatile bool _isOver;

    public Relay(int serverPort)
    {
        _server = new IPEndPoint(IPAddress.Loopback, serverPort);
        _thread = new(Work) { IsBackground = true, Name = nameof(Relay) };
        _thread.Start();
    }

    public int Port => ((IPEndPoint)_front.LocalEndPoint!).Port;

    /// <summary>The delay in each direction, in milliseconds.</summary>
    public int Delay { get; set; }

    /// <summary>The maximum random time that is added to the delay, in milliseconds.</summary>
    public int Jitter { get; set; }

    /// <summary>The share of packets that get lost, from 0 to 1.</summary>
    public double Loss { get; set; }

    public bool IsCut { get; set; }

    /// <summary>Called with every packet, including those that get lost.</summary>
    public Action<byte[]>? Spy { get; set; }

    public void Dispose()
    {
        _isOver = true;
        _thread.Join();
        _front.Dispose();
        foreach (var back in _backs.Values) back.Dispose();
    }

    static Socket Open()
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp)
        {
            Blocking = false, ReceiveBufferSize = 1 << 20
        };
        socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return socket;
    }

    void Work()
    {
        var buffer = new byte[1 << 16];
        while (!_isOver)
        {
            while (Receive(_front, buffer) is var (packet, client)) Take(_backs.GetOrAdd(client, static _ => Open()), packet, _server);
            foreach (var (client, back) in _backs)
                while (Receive(back, buffer) is var (packet, _))
                    Take(_front, packet, client);
            while (_onTheWay.TryPeek(out var next, out var due) && Stopwatch.GetTimestamp() >= due)
            {
                _onTheWay.Dequeue();
                next.From.SendTo(next.Packet, next.To);
            }
            Thread.Sleep(1);
        }
    }

    void Take(Socket from, byte[] packet, EndPoint to)
    {
        Spy?.Invoke(packet);
        if (IsCut || _random.NextDouble() < Loss) return;
        var delay = Delay + _random.Next(Jitter + 1);
        _onTheWay.Enqueue((from, packet, to), Stopwatch.GetTimestamp() + delay * Stopwatch.Frequency / 1000);
    }

    static (byte[] Packet, EndPoint From)? Receive(Socket socket, byte[] buffer)
    {
        EndPoint from = new IPEndPoint(IPAddress.Any, 0);
        try
        {
            return socket.Available > 0 && socket.ReceiveFrom(buffer, ref from) is var length ? (buffer[..length], from) : null;
        }
        catch (SocketException)
        {
            // Nothing listens at the other end at the moment.
            return null;
        }
    }
}
