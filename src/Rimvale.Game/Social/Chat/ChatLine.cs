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
        listener.PeerDisconnectedEvent += (_, _) => IsOver = true;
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
        if (_host is { IsCompletedSuccessfully: true, Result: [var address, ..] }) _line = new(_network.Connect(new IPEndPoint(address, _port), RoomLine.Version), _player.Account, _player.SealRooms, RoomCall.EnterChat);
        else IsOver = true;
    }

    public void Send(RoomCall call, ReadOnlySpan<byte> content) => _line?.Send(call, content);

    /// <summary>Ends the line, and lets the server know.</summary>
    public void End()
    {
        (IsOpen, IsOver) = (false, true);
        _network.Stop(sendDisconnectMessages: true);
    }

    void Hear(ReadOnlySpan<byte> packet)
    {
        if (IsOver || _line!.Read(packet) is not var (call, content)) return;
        IsOpen |= call == RoomCall.Welcome;
        _heard(call, content);
    }
}
