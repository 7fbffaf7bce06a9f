using System.Net;
using System.Net.Sockets;
using LiteNetLib;
using static Rimvale.Game.RoomConnectState;

namespace Rimvale.Game;

/// <summary>
/// A player's connection to the match rooms for two, and the seat that they have there. A lost connection is restored automatically for as
/// long as the server may keep the seat. Received messages are handled only within <see cref="Poll"/>, while the network library keeps the
/// connection alive on its own threads, however long a frame takes.
/// </summary>
/// <param name="account">The player's account id.</param>
/// <param name="prove">Creates a connection's cipher from its salt and the player's secret.</param>
public sealed class RoomConnection(string account, Func<byte[], PacketCipher> prove) : ILiteNetEventListener
{
    /// <summary>The minimum time between two attempts to connect.</summary>
    static readonly TimeSpan Pause = TimeSpan.FromSeconds(0.5);

    /// <summary>
    /// After this many milliseconds without a packet the connection seems to be lost, although it hasn't timed out yet. Usually a packet
    /// arrives every second.
    /// </summary>
    const float Quiet = 1800;

    readonly Queue<Action<bool>?> _sent = [];
    LiteNetManager? _network;
    Task<IPAddress[]>? _addresses;
    int _port;
    EncryptedConnection? _connection;
    RoomSeat? _seat;
    bool _isWelcome;
    bool _isSeated;
    long _lostAt;
    long _triedAt;

    /// <summary>The current match's result as this game has reported it. Null once the server has settled the result.</summary>
    MatchScores? _scores;

    /// <summary>The settled result of the last match. A restarted server doesn't know it, and learns it from the games.</summary>
    MatchScores? _last;

    /// <summary>Raised for events that concern the connection or the room.</summary>
    public Signal<Action<RoomConnectState>> OnRoomStateChange { get; } = new();

    /// <summary>Raised for each message of the other player, with the path of a ball if the message contains one.</summary>
    public Signal<Action<string, RGBall.BallPath?>> OnRoomMessageReceived { get; } = new();

    /// <summary>
    /// Raised when the position and movement of one of the other player's balls arrive. The number is the ball's id in their game, or 0 for
    /// a heartbeat, which has no ball.
    /// </summary>
    public Signal<Action<int, RGNetworkedBall.BallFullSnapShot>> OnBallState { get; } = new();

    /// <summary>
    /// Raised when the room has ended, with the server's verdict on who has left for good. The verdict is null if the player couldn't get
    /// back into the room.
    /// </summary>
    public Signal<Action<RoomVerdict?>> OnDecided { get; } = new();

    /// <summary>Raised when the final scores of a match are settled. Both players get the same result.</summary>
    public Signal<Action<MatchScores>> OnFinished { get; } = new();

    /// <summary>
    /// Raised when the other player's game claims to have won a match. Reply with <see cref="Finish"/>, or with <see cref="DisputeEnd"/> if
    /// the match isn't over in the player's game.
    /// </summary>
    public Signal<Action<MatchScores>> OnWinClaimed { get; } = new();

    /// <summary>The maximum time that <see cref="Disconnect"/> waits for the delivery of the last messages.</summary>
    public TimeSpan ShutdownTimeout { get; set; } = TimeSpan.FromSeconds(2);

    /// <summary>Looks up the addresses of a host. Tests replace it.</summary>
    public Func<string, Task<IPAddress[]>> FindAddresses { get; init; } = Dns.GetHostAddressesAsync;

    /// <summary>Whether the other player can be reached.</summary>
    public bool IsOtherThere { get; private set; }

    /// <summary>Whether the connection is lost, or seems to be because no packets arrive.</summary>
    public bool ReceivesNothing => _connection is not { } connection || !_isSeated || connection.Peer.TimeSinceLastPacket > Quiet;

    /// <summary>
    /// Starts to connect. Call this only once per object: for another connection, create another <see cref="RoomConnection"/>.
    /// </summary>
    public void Connect(string host, int port)
    {
        if (_network is not null) return;
        _network = new(this)
        {
            DisconnectTimeout = (int)RoomProtocol.ConnectionTimeout.TotalMilliseconds, AutoRecycle = true, UnsyncedDeliveryEvent = true
        };
        _port = port;
        _addresses = FindAddresses(host);
        Tell(kConnecting);
        if (!_network.Start()) End(kNetworkError);
    }

    public void CreateRoom(string name) => RequestSeat(RoomMessageType.Create, name);

    public void JoinRoom(string name) => RequestSeat(RoomMessageType.Join, name);

    /// <summary>Sends a message to the other player.</summary>
    /// <param name="callback">Called once, with whether the server has passed the message on to the other player.</param>
    public void Send(string text, RGBall.BallPath? path, Action<bool>? callback)
    {
        if (_isSeated && text != "")
        {
            _sent.Enqueue(callback);
            Send(RoomMessageType.Message, RoomMessage.Write(text, path));
        }
        else callback?.Invoke(false);
    }

    /// <summary>Sends a ball's position and movement to the other player. A lost state isn't sent again.</summary>
    public void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state)
    {
        if (IsOtherThere) Send(RoomMessageType.BallState, state.Write(ball));
    }

    /// <summary>
    /// Reports how a match ended in the player's game. The report is repeated, for instance after a reconnect, until the result is settled.
    /// </summary>
    public void Finish(MatchScores scores)
    {
        _scores = scores;
        TellScores();
    }

    /// <summary>Reports that the match isn't over, although the other player claims to have won.</summary>
    public void DisputeEnd()
    {
        if (_isSeated) Send(RoomMessageType.DisputeEnd, []);
    }

    /// <summary>Reports that the game was paused or resumed. It is sent at once, because a paused game may not run another frame.</summary>
    public void SetAway(bool isAway)
    {
        if (!_isSeated) return;
        Send(isAway ? RoomMessageType.Away : RoomMessageType.Back, []);
        _network!.TriggerUpdate();
    }

    /// <summary>Handles the messages that have arrived, and reconnects if necessary. Call this in every frame.</summary>
    public void Poll()
    {
        if (_network is not { } network) return;
        network.PollEvents();
        if (_network is null) return;
        if (_connection is null && _addresses is { IsCompleted: true } && Environment.TickCount64 - _triedAt >= Pause.TotalMilliseconds)
            TryToConnect();
        if (_lostAt != 0 && Environment.TickCount64 - _lostAt >= RoomProtocol.SeatTimeout.TotalMilliseconds)
        {
            OnDecided.Listeners?.Invoke(null);
            End(kNone);
        }
        else if (_connection is not null) network.TriggerUpdate();
    }

    /// <summary>Gives up the seat and closes the connection. No more messages are handled from then on.</summary>
    /// <returns>A task that completes when the last messages are delivered, or after <see cref="ShutdownTimeout"/>.</returns>
    public Task Disconnect()
    {
        if (_network is not { } network) return Task.CompletedTask;
        // The server may have ignored the match's result when it was sent first.
        TellScores();
        if (_isWelcome) Send(RoomMessageType.Leave, []);
        network.TriggerUpdate();
        var connection = _connection;
        Forget();
        _network = null;
        return Task.Run(async () =>
        {
            // Wait until the message about the last basket is delivered. Without it, the other player's game would dispute the win of a
            // player who leaves at once.
            for (var end = Environment.TickCount64 + ShutdownTimeout.TotalMilliseconds; connection is { HasUndeliveredPackets: true }
                && Environment.TickCount64 < end;)
                await Task.Delay(20);
            network.Stop();
        });
    }

    void ILiteNetEventListener.OnConnectionRequest(LiteConnectionRequest request) => request.Reject();

    void ILiteNetEventListener.OnPeerConnected(LiteNetPeer peer)
    {
    }

    void ILiteNetEventListener.OnPeerDisconnected(LiteNetPeer peer, DisconnectInfo info)
    {
        if (_connection?.IsEndedBy(peer, info) != true) return;
        var isNew = _lostAt == 0;
        var isHeld = _isSeated || !isNew;
        Forget();
        if (isHeld)
        {
            if (!isNew) return;
            _lostAt = Environment.TickCount64;
            Tell(kDisconnect);
        }
        else End(info.Reason switch
        {
            DisconnectReason.Timeout => kDisconnectByServerTimeout,
            DisconnectReason.ConnectionFailed => kDisconnectByClientTimeout,
            DisconnectReason.ConnectionRejected => kDisconnecMaxCCUReached,
            _ => kNone,
        });
    }

    void ILiteNetEventListener.OnNetworkReceive(LiteNetPeer peer, NetPacketReader reader, DeliveryMethod method)
    {
        if (peer == _connection?.Peer && _connection.Read(reader.GetRemainingBytesSpan()) is var (call, content)) Hear(call, content);
    }

    void ILiteNetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error)
    {
        // If the error ends the connection, OnPeerDisconnected is called as well.
    }

    void ILiteNetEventListener.OnNetworkReceiveUnconnected(IPEndPoint remote, NetPacketReader reader, UnconnectedMessageType type)
    {
    }

    void ILiteNetEventListener.OnNetworkLatencyUpdate(LiteNetPeer peer, int latency)
    {
    }

    void ILiteNetEventListener.OnPeerAddressChanged(LiteNetPeer peer, IPEndPoint previous)
    {
    }

    void ILiteNetEventListener.OnMessageDelivered(LiteNetPeer peer, object data) => ((EncryptedConnection)data).OnDelivered();

    void Hear(RoomMessageType call, byte[] content)
    {
        switch (call)
        {
            case RoomMessageType.Welcome:
                _isWelcome = true;
                if (_lostAt == 0) Tell(kNetworkInitialized);
                else Send(RoomMessageType.Return, _seat!.Value.Write());
                break;
            case RoomMessageType.Created:
                Tell(kRoomCreated);
                break;
            case RoomMessageType.Joined when content is [var other]:
                (_isSeated, _lostAt, IsOtherThere) = (true, 0, other != 0);
                TellScores();
                Tell(IsOtherThere ? kConnectionEstablished : kConnectedAsServer);
                break;
            case RoomMessageType.CreateFailed:
                _seat = null;
                Tell(kRoomCreateFailed);
                break;
            case RoomMessageType.JoinFailed when _lostAt != 0:
                // The player tried to return, but no longer has a seat in the room.
                OnDecided.Listeners?.Invoke(null);
                End(kNone);
                break;
            case RoomMessageType.JoinFailed:
                _seat = null;
                Tell(kRoomJoinFailed);
                break;
            case RoomMessageType.OtherCame:
                IsOtherThere = true;
                // After a server restart, the room may have ignored the result because the other player wasn't back yet.
                TellScores();
                Tell(kConnectionEstablished);
                break;
            case RoomMessageType.OtherLost:
                IsOtherThere = false;
                Tell(kOpponentDisconnected);
                break;
            case RoomMessageType.Message when RoomMessage.Read(content) is var (text, path):
                OnRoomMessageReceived.Listeners?.Invoke(text, path);
                break;
            case RoomMessageType.BallState when RGNetworkedBall.BallFullSnapShot.Read(content) is var (ball, state):
                OnBallState.Listeners?.Invoke(ball, state);
                break;
            case RoomMessageType.Relayed when content is [var isPassed] && _sent.TryDequeue(out var callback):
                callback?.Invoke(isPassed != 0);
                break;
            case RoomMessageType.Claimed when MatchScores.Read(content) is { } claimed:
                if (claimed.Match == _last?.Match) TellScores();
                else OnWinClaimed.Listeners?.Invoke(claimed);
                break;
            case RoomMessageType.Finished when MatchScores.Read(content) is { } scores:
                _last = scores;
                if (_scores?.Match == scores.Match) _scores = null;
                // The server may have ignored the current match's result because it didn't know the previous one yet.
                else if (_scores is { } present) Send(RoomMessageType.Finish, present.Write());
                OnFinished.Listeners?.Invoke(scores);
                break;
            case RoomMessageType.Decided when content is [var verdict]:
                (_seat, _isSeated, _lostAt, IsOtherThere) = (null, false, 0, false);
                OnDecided.Listeners?.Invoke((RoomVerdict)verdict);
                break;
            default:
                Log.Error($"The server sent an invalid room message: {call}, {content.Length} bytes.");
                break;
        }
    }

    void RequestSeat(RoomMessageType call, string name)
    {
        if (!_isWelcome) return;
        _seat = new(name, Guid.NewGuid());
        Send(call, _seat.Value.Write());
    }

    void TellScores()
    {
        if (!_isWelcome) return;
        if (_last is { } last) Send(RoomMessageType.Finish, last.Write());
        if (_scores is { } scores) Send(RoomMessageType.Finish, scores.Write());
    }

    void Send(RoomMessageType call, ReadOnlySpan<byte> content) => _connection?.Send(call, content);

    void TryToConnect()
    {
        _triedAt = Environment.TickCount64;
        if (_addresses is { IsCompletedSuccessfully: true, Result: [_, ..] addresses })
            _connection = new(_network!, addresses, _port, account, prove, RoomMessageType.Enter);
        else End(kNetworkError);
    }

    /// <summary>Resets the state of a connection that has ended. All messages that are still unconfirmed count as failed.</summary>
    void Forget()
    {
        _connection = null;
        (_isWelcome, _isSeated, IsOtherThere) = (false, false, false);
        while (_sent.TryDequeue(out var callback)) callback?.Invoke(false);
    }

    /// <summary>Closes the connection for good. Reports the reason first, then <see cref="kDisconnect"/>.</summary>
    void End(RoomConnectState reason)
    {
        Disconnect();
        if (reason != kNone) Tell(reason);
        Tell(kDisconnect);
    }

    void Tell(RoomConnectState state) => OnRoomStateChange.Listeners?.Invoke(state);
}
