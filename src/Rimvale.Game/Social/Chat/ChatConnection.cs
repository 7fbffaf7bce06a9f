using System.Diagnostics;
using System.Net;
using LiteNetLib;

namespace Rimvale.Game;

/// <summary>
/// A connection to the chat. It can't be reopened: to reconnect, create a new object. The chat is on the server of the match rooms, and the
/// connection is encrypted like those to the rooms. The callback is only called within <see cref="Poll"/>.
/// </summary>
sealed class ChatConnection
{
    /// <summary>The maximum time for sending the last messages when the game closes the connection.</summary>
    static readonly TimeSpan Farewell = TimeSpan.FromSeconds(0.2);

    readonly Action<RoomMessageType, byte[]> _heard;
    readonly PlayerIdentity _player;
    readonly LiteNetManager _network;
    readonly Task<IPAddress[]> _addresses;
    readonly int _port;
    EncryptedConnection? _connection;

    /// <param name="heard">Called with each message from the server.</param>
    public ChatConnection(Uri server, PlayerIdentity player, Action<RoomMessageType, byte[]> heard)
    {
        (_player, _heard, _port) = (player, heard, server.Port);
        var listener = new EventBasedLiteNetListener();
        listener.ConnectionRequestEvent += static request => request.Reject();
        listener.PeerDisconnectedEvent += (peer, info) => IsOver |= _connection!.IsEndedBy(peer, info);
        listener.NetworkReceiveEvent += (_, reader, _) => Hear(reader.GetRemainingBytesSpan());
        _network = new(listener) { DisconnectTimeout = (int)RoomProtocol.ConnectionTimeout.TotalMilliseconds, AutoRecycle = true };
        _addresses = Dns.GetHostAddressesAsync(server.DnsSafeHost);
        IsOver = !_network.Start();
    }

    /// <summary>Whether the server has accepted the connection.</summary>
    public bool IsOpen { get; private set; }

    /// <summary>Whether the connection has ended or failed.</summary>
    public bool IsOver { get; private set; }

    public void Poll()
    {
        _network.PollEvents();
        if (_connection is not null || !_addresses.IsCompleted) return;
        if (_addresses is { IsCompletedSuccessfully: true, Result: [_, ..] addresses })
            _connection = new(_network, addresses, _port, _player.Account, _player.CreateRoomCipher, RoomMessageType.EnterChat);
        else IsOver = true;
    }

    public void Send(RoomMessageType call, ReadOnlySpan<byte> content) => _connection?.Send(call, content);

    /// <summary>Closes the connection, and notifies the server.</summary>
    public void End()
    {
        if (IsOpen && !IsOver) Flush();
        (IsOpen, IsOver) = (false, true);
        _network.Stop(sendDisconnectMessages: true);
    }

    /// <summary>Waits until the player's last messages have been sent, such as the one that cancels a challenge.</summary>
    void Flush()
    {
        var start = Stopwatch.GetTimestamp();
        while (_connection!.Peer.GetPacketsCountInReliableQueue(ordered: true) > 0 && Stopwatch.GetElapsedTime(start) < Farewell)
        {
            _network.TriggerUpdate();
            Thread.Sleep(1);
        }
    }

    void Hear(ReadOnlySpan<byte> packet)
    {
        if (IsOver || _connection!.Read(packet) is not var (call, content)) return;
        IsOpen |= call == RoomMessageType.Welcome;
        _heard(call, content);
    }
}
