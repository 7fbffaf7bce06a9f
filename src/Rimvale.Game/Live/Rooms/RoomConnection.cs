using System.Net;
using System.Net.Sockets;
using LiteNetLib;
using static Rimvale.Game.RoomConnectState;

namespace Rimvale.Game;

/// <summary>
/// A player's line to the rooms for two, and their seat there. When the line is lost it comes back by itself for as long as the seat may be
/// held. It speaks only within <see cref="Poll"/>, while the library keeps the line alive on threads of its own, however long a frame takes.
/// </summary>
/// <param name="account">Who plays.</param>
/// <param name="prove">Makes the seal of a line from its salt, with the player's secret.</param>
public sealed class RoomConnection(string account, Func<byte[], PacketCipher> prove) : ILiteNetEventListener
{
    /// <summary>From one attempt to come back to the next.</summary>
    static readonly TimeSpan Pause = TimeSpan.FromSeconds(0.5);

    /// <summary>So long nothing at all comes from a line that has a cut, though its end isn't sure yet. Usually something comes each second.</summary>
    const float Quiet = 1800;

    readonly Queue<Action<bool>?> _sent = [];
    LiteNetManager? _network;
    Task<IPAddress[]>? _host;
    int _port;
    EncryptedConnection? _connection;
    RoomSeat? _seat;
    bool _isWelcome;
    bool _isSeated;
    long _lostAt;
    long _triedAt;

    /// <summary>How the present match has ended, as long as the room hasn't confirmed it.</summary>
    MatchScores? _scores;

    /// <summary>How the last match has ended for both. A server that has begun anew learns it from them.</summary>
    MatchScores? _last;

    /// <summary>Told for each thing that happens to the line or in the room.</summary>
    public Signal<Action<RoomConnectState>> OnRoomStateChange { get; } = new();

    /// <summary>The other player's message, and the ball's path that came with it.</summary>
    public Signal<Action<string, RGBall.BallPath?>> OnRoomMessageReceived { get; } = new();

    /// <summary>How a ball of the other player moves, by the number that they gave it.</summary>
    public Signal<Action<int, RGNetworkedBall.BallFullSnapShot>> OnBallState { get; } = new();

    /// <summary>
    /// The room has ended, and both players hear alike who is gone. Nothing is told with it when the rooms couldn't be reached until it was too late.
    /// </summary>
    public Signal<Action<RoomVerdict?>> OnDecided { get; } = new();

    /// <summary>How a match was played to its end, which both players hear alike.</summary>
    public Signal<Action<MatchScores>> OnFinished { get; } = new();

    /// <summary>How a match has ended by what the other player's game says, which waits for an answer.</summary>
    public Signal<Action<MatchScores>> OnWinClaimed { get; } = new();

    /// <summary>How long the last words may take.</summary>
    public TimeSpan ShutdownTimeout { get; set; } = TimeSpan.FromSeconds(2);

    /// <summary>Whether the other player can be reached.</summary>
    public bool IsOtherThere { get; private set; }

    /// <summary>Whether the line is lost, or seems to be.</summary>
    public bool ReceivesNothing => _connection is not { } connection || !_isSeated || connection.Peer.TimeSinceLastPacket > Quiet;

    /// <summary>Begins to connect. It does so once: who wants another line makes another connection.</summary>
    public void Connect(string host, int port)
    {
        if (_network is not null) return;
        _network = new(this)
        {
            DisconnectTimeout = (int)RoomProtocol.ConnectionTimeout.TotalMilliseconds, AutoRecycle = true, UnsyncedDeliveryEvent = true
        };
        _port = port;
        _host = Dns.GetHostAddressesAsync(host, AddressFamily.InterNetwork);
        Tell(kConnecting);
        if (!_network.Start()) End(kNetworkError);
    }

    public void CreateRoom(string name) => Take(RoomMessageType.Create, name);

    public void JoinRoom(string name) => Take(RoomMessageType.Join, name);

    /// <summary>Sends a message to the other player.</summary>
    /// <param name="callback">Told once: whether the room could hand it on.</param>
    public void Send(string text, RGBall.BallPath? path, Action<bool>? callback)
    {
        if (_isSeated && text != "")
        {
            _sent.Enqueue(callback);
            Send(RoomMessageType.Message, RoomMessage.Write(text, path));
        }
        else callback?.Invoke(false);
    }

    /// <summary>Shows the other player how a ball moves. A state that is lost isn't sent again.</summary>
    public void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state)
    {
        if (IsOtherThere) Send(RoomMessageType.BallState, state.Write(ball));
    }

    /// <summary>Tells the room how a match ended, until it has heard.</summary>
    public void Finish(MatchScores scores)
    {
        _scores = scores;
        TellScores();
    }

    /// <summary>Tells the room that the match isn't over, though the other player claims it.</summary>
    public void DisputeEnd()
    {
        if (_isSeated) Send(RoomMessageType.DisputeEnd, []);
    }

    /// <summary>Tells the room that the player turns away, or is back. It goes out at once, for no frames may follow.</summary>
    public void SetAway(bool isAway)
    {
        if (!_isSeated) return;
        Send(isAway ? RoomMessageType.Away : RoomMessageType.Back, []);
        _network!.TriggerUpdate();
    }

    /// <summary>Hears what has come since the last time. To be called each frame.</summary>
    public void Poll()
    {
        if (_network is not { } network) return;
        network.PollEvents();
        if (_network is null) return;
        if (_connection is null && _host is { IsCompleted: true } && Environment.TickCount64 - _triedAt >= Pause.TotalMilliseconds)
            TryToConnect();
        if (_lostAt != 0 && Environment.TickCount64 - _lostAt >= RoomProtocol.SeatTimeout.TotalMilliseconds)
        {
            OnDecided.Tell?.Invoke(null);
            End(kNone);
        }
        else if (_connection is not null) network.TriggerUpdate();
    }

    /// <summary>Gives the seat up and ends the line. Nothing is told from then on.</summary>
    /// <returns>Done when the rooms have got all that was said, or can't be reached.</returns>
    public Task Disconnect()
    {
        if (_network is not { } network) return Task.CompletedTask;
        // The room may not have listened yet when it was told how the match ended.
        TellScores();
        if (_isWelcome) Send(RoomMessageType.Leave, []);
        network.TriggerUpdate();
        var connection = _connection;
        Forget();
        _network = null;
        return Task.Run(async () =>
        {
            // The other player must hear of the last basket too, or they contradict who has won and left.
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
        // What an earlier line has to say doesn't concern this one.
        if (peer != _connection?.Peer || _connection.Prove(info)) return;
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
        // A line that it ends says so itself.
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
                // The room has long forgotten who was there.
                OnDecided.Tell?.Invoke(null);
                End(kNone);
                break;
            case RoomMessageType.JoinFailed:
                _seat = null;
                Tell(kRoomJoinFailed);
                break;
            case RoomMessageType.OtherCame:
                IsOtherThere = true;
                // A room that was opened anew takes nothing down before both are back.
                TellScores();
                Tell(kConnectionEstablished);
                break;
            case RoomMessageType.OtherLost:
                IsOtherThere = false;
                Tell(kOpponentDisconnected);
                break;
            case RoomMessageType.Message when RoomMessage.Read(content) is var (text, path):
                OnRoomMessageReceived.Tell?.Invoke(text, path);
                break;
            case RoomMessageType.BallState when RGNetworkedBall.BallFullSnapShot.Read(content) is var (ball, state):
                OnBallState.Tell?.Invoke(ball, state);
                break;
            case RoomMessageType.Relayed when content is [var isPassed] && _sent.TryDequeue(out var callback):
                callback?.Invoke(isPassed != 0);
                break;
            case RoomMessageType.Claimed when MatchScores.Read(content) is { } claimed:
                if (claimed.Match == _last?.Match) TellScores();
                else OnWinClaimed.Tell?.Invoke(claimed);
                break;
            case RoomMessageType.Finished when MatchScores.Read(content) is { } scores:
                _last = scores;
                if (_scores?.Match == scores.Match) _scores = null;
                // A server that was only now told of the match before didn't hear of this one.
                else if (_scores is { } present) Send(RoomMessageType.Finish, present.Write());
                OnFinished.Tell?.Invoke(scores);
                break;
            case RoomMessageType.Decided when content is [var verdict]:
                (_seat, _isSeated, _lostAt, IsOtherThere) = (null, false, 0, false);
                OnDecided.Tell?.Invoke((RoomVerdict)verdict);
                break;
            default:
                Log.Error($"The room sent something that can't be read: {call}, {content.Length} bytes.");
                break;
        }
    }

    void Take(RoomMessageType call, string name)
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
        if (_host is { IsCompletedSuccessfully: true, Result: [var address, ..] })
            _connection = new(_network!, new(address, _port), account, prove, RoomMessageType.Enter);
        else End(kNetworkError);
    }

    /// <summary>Forgets a line that is gone. Whoever waits to hear of a message hears that it failed.</summary>
    void Forget()
    {
        _connection = null;
        (_isWelcome, _isSeated, IsOtherThere) = (false, false, false);
        while (_sent.TryDequeue(out var callback)) callback?.Invoke(false);
    }

    /// <summary>Ends for good, and says why first.</summary>
    void End(RoomConnectState reason)
    {
        Disconnect();
        if (reason != kNone) Tell(reason);
        Tell(kDisconnect);
    }

    void Tell(RoomConnectState state) => OnRoomStateChange.Tell?.Invoke(state);
}
