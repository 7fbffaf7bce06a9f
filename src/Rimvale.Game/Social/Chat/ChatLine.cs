using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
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
    LiteNetPeer? _peer;
    RoomSeal? _seal;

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
        if (_peer is not null || !_host.IsCompleted) return;
        if (_host is { IsCompletedSuccessfully: true, Result: [var address, ..] }) _peer = _network.Connect(new IPEndPoint(address, _port), RoomLine.Version);
        else IsOver = true;
    }

    public void Send(RoomCall call, ReadOnlySpan<byte> content) => _peer?.Send(_seal!.Close(call, content), DeliveryMethod.ReliableOrdered);

    /// <summary>Ends the line, and lets the server know.</summary>
    public void End()
    {
        (IsOpen, IsOver) = (false, true);
        _network.Stop(sendDisconnectMessages: true);
    }

    void Hear(ReadOnlySpan<byte> packet)
    {
        if (IsOver) return;
        if (_seal is null)
        {
            var half = RandomNumberGenerator.GetBytes(RoomSeal.HalfSalt);
            _seal = _player.SealRooms([.. packet, .. half]);
            _peer!.Send((byte[])[.. half, .. Encoding.UTF8.GetBytes(_player.Account)], DeliveryMethod.ReliableOrdered);
            Send(RoomCall.EnterChat, []);
        }
        else if (_seal.Open(packet) is var (call, content))
        {
            IsOpen |= call == RoomCall.Welcome;
            _heard(call, content);
        }
    }
}
