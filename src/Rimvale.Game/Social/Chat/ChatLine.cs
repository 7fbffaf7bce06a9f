using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using LiteNetLib;

namespace Rimvale.Game;

/// <summary>
/// One line to the chat, from its beginning to its end. It reaches the server where the rooms are, and is sealed as a line to them. It speaks only within
/// <see cref="Poll"/>.
/// </summary>
sealed class ChatLine
{
    /// <summary>A game that ends waits no longer for its last words to leave.</summary>
    static readonly TimeSpan Farewell = TimeSpan.FromSeconds(0.2);

    readonly Action<RoomCall, byte[]> _heard;
    readonly PlayerIdentity _player;
    readonly LiteNetManager _network;
    readonly Task<IPAddress[]> _host;
    readonly int _port;
    SealedLine? _line;

    /// <param name="heard">Hears all that the server tells.</param>
    public ChatLine(Uri server, PlayerIdentity player, Action<RoomCall, byte[]> heard)
    {
        (_player, _heard, _port) = (player, heard, server.Port);
        var listener = new EventBasedLiteNetListener();
        listener.ConnectionRequestEvent += static request => request.Reject();
        listener.PeerDisconnectedEvent += (_, info) => IsOver |= !_line!.Prove(info);
        listener.NetworkReceiveEvent += (_, reader, _) => Hear(reader.GetRemainingBytesSpan());
        _network = new(listener) { DisconnectTimeout = (int)RoomLine.Silence.TotalMilliseconds, AutoRecycle = true };
        _host = Dns.GetHostAddressesAsync(server.Host, AddressFamily.InterNetwork);
        IsOver = !_network.Start();
    }

    /// <summary>Whether the server knows who is there.</summary>
    public bool IsOpen { get; private set; }

    /// <summary>Whether nothing more will come.</summary>
    public bool IsOver { get; private set; }

    public void Poll()
    {
        _network.PollEvents();
        if (_line is not null || !_host.IsCompleted) return;
        if (_host is { IsCompletedSuccessfully: true, Result: [var address, ..] }) _line = new(_network, new(address, _port), _player.Account, _player.SealRooms, RoomCall.EnterChat);
        else IsOver = true;
    }

    public void Send(RoomCall call, ReadOnlySpan<byte> content) => _line?.Send(call, content);

    /// <summary>Ends the line, and lets the server know.</summary>
    public void End()
    {
        if (IsOpen && !IsOver) Flush();
        (IsOpen, IsOver) = (false, true);
        _network.Stop(sendDisconnectMessages: true);
    }

    /// <summary>Lets the player's last words leave, such as that nobody need wait for them.</summary>
    void Flush()
    {
        var start = Stopwatch.GetTimestamp();
        while (_line!.Peer.GetPacketsCountInReliableQueue(ordered: true) > 0 && Stopwatch.GetElapsedTime(start) < Farewell)
        {
            _network.TriggerUpdate();
            Thread.Sleep(1);
        }
    }

    void Hear(ReadOnlySpan<byte> packet)
    {
        if (IsOver || _line!.Read(packet) is not var (call, content)) return;
        IsOpen |= call == RoomCall.Welcome;
        _heard(call, content);
    }
}
