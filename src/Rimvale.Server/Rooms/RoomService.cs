using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using LiteNetLib;

namespace Rimvale.Server;

/// <summary>
/// Lets games reach the <see cref="RoomKeeper"/> and the <see cref="ChatKeeper"/>, by UDP at the port at which the server answers by TCP. Whoever comes proves that they have
/// the player's secret: nothing else opens what they send.
/// </summary>
sealed class RoomService : ILiteNetEventListener, IDisposable
{
    const int MostVisitors = 4096;

    /// <summary>About 64 KB. No message comes near.</summary>
    const ushort LargestMessage = 48;

    /// <summary>Who hasn't proven by then who they are, has to go.</summary>
    static readonly TimeSpan TimeToProve = TimeSpan.FromSeconds(5);

    static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(250);

    readonly Secrets _secrets;
    readonly FaultLog _faults;
    readonly RoomKeeper _keeper;
    readonly ChatKeeper _chat;
    readonly LiteNetManager _network;
    readonly List<LiteNetPeer> _peers = [];
    readonly long _start = Stopwatch.GetTimestamp();
    readonly Thread _thread;
    readonly Lock _lock = new();
    volatile bool _isOver;

    public RoomService(Secrets secrets, PublicPlayers players, FaultLog faults, LiveOutcomes outcomes)
    {
        (_secrets, _faults, _keeper, _chat) = (secrets, faults, new(outcomes.Note), new(players));
        _network = new(this) { DisconnectTimeout = (int)RoomLine.Silence.TotalMilliseconds, MaxFragmentsCount = LargestMessage, AutoRecycle = true };
        _thread = new(Work) { IsBackground = true, Name = nameof(RoomService) };
        outcomes.GiveUp = account =>
        {
            lock (_lock) _keeper.GiveUp(account, Now);
        };
        players.Teams.Said = (team, line) => Tell(() => _chat.Tell(team, line));
        players.Teams.HasNews = account => Tell(() => _chat.TellNews(account));
        players.Push = (account, message) =>
        {
            lock (_lock) return _chat.Push(account, message);
        };
    }

    TimeSpan Now => Stopwatch.GetElapsedTime(_start);

    /// <summary>Opens the rooms beside the server's address. Where that can't be, players of this server meet nobody, and the log says so.</summary>
    public void Start(Uri address)
    {
        var host = IPAddress.TryParse(address.Host.Trim('[', ']'), out var ip) ? ip : address.IsLoopback ? IPAddress.Loopback : IPAddress.Any;
        NetworkWords.Said += Tell;
        var isOpen = host.AddressFamily == AddressFamily.InterNetwork
            ? _network.Start(host, IPAddress.IPv6Loopback, address.Port)
            : _network.Start(host.Equals(IPAddress.IPv6Any) ? IPAddress.Any : IPAddress.Loopback, host, address.Port);
        if (isOpen) _thread.Start();
        else _faults.Tell(nameof(RoomService), new IOException($"Players can't meet: port {address.Port} is taken for UDP."));
    }

    public void Dispose()
    {
        _isOver = true;
        if (_thread.IsAlive) _thread.Join();
        _network.Stop(sendDisconnectMessages: true);
        NetworkWords.Said -= Tell;
    }

    void ILiteNetEventListener.OnConnectionRequest(LiteConnectionRequest request)
    {
        if (_network.ConnectedPeersCount < MostVisitors) request.AcceptIfKey(RoomLine.Version);
        else request.Reject();
    }

    void ILiteNetEventListener.OnPeerConnected(LiteNetPeer peer)
    {
        var visitor = new Visitor(peer, Now);
        peer.Tag = visitor;
        peer.Send(visitor.Salt, DeliveryMethod.ReliableOrdered);
    }

    void ILiteNetEventListener.OnPeerDisconnected(LiteNetPeer peer, DisconnectInfo info)
    {
        if (peer.Tag is not Visitor visitor) return;
        _chat.Leave(visitor);
        // Who leaves for good says so with their last word.
        if (info.AdditionalData is { AvailableBytes: > 0 } last && visitor.Seal?.Open(last.GetRemainingBytesSpan()) is (RoomCall.Leave, _)) _keeper.Leave(visitor, Now);
        else _keeper.Lose(visitor, info.Reason == DisconnectReason.Timeout ? Now - RoomLine.Silence : Now);
        visitor.Seal = null;
    }

    void ILiteNetEventListener.OnNetworkReceive(LiteNetPeer peer, NetPacketReader reader, DeliveryMethod method)
    {
        if (peer.Tag is not Visitor visitor) return;
        var packet = reader.GetRemainingBytesSpan();
        if (visitor.Seal is null) Greet(visitor, packet);
        else if (visitor.Seal.Open(packet) is var (call, content)) Hear(visitor, call, content);
        // A stranger who guesses, or a line that somebody tampers with.
        else if (method == DeliveryMethod.ReliableOrdered) visitor.End();
    }

    void ILiteNetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error)
    {
        // The line that it was about ends by its silence.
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

    void ILiteNetEventListener.OnMessageDelivered(LiteNetPeer peer, object data)
    {
    }

    /// <summary>Hears the game's half of the salt, and who plays.</summary>
    void Greet(Visitor visitor, ReadOnlySpan<byte> packet)
    {
        var account = packet.Length > RoomSeal.HalfSalt ? Encoding.UTF8.GetString(packet[RoomSeal.HalfSalt..]) : "";
        if (_secrets.Find(account) is not { } secret)
        {
            visitor.End();
            return;
        }
        visitor.Account = account;
        visitor.Seal = new(secret, [.. visitor.Salt, .. packet[..RoomSeal.HalfSalt]], isServer: true);
    }

    void Hear(Visitor visitor, RoomCall call, byte[] content)
    {
        visitor.IsProven = true;
        switch (call)
        {
            case RoomCall.Enter: visitor.Tell(RoomCall.Welcome); break;
            case RoomCall.Create when RoomSeat.Read(content) is { } seat: _keeper.Create(visitor, seat, Now); break;
            case RoomCall.Join when RoomSeat.Read(content) is { } seat: _keeper.Join(visitor, seat, Now); break;
            case RoomCall.Return when RoomSeat.Read(content) is { } seat: _keeper.Return(visitor, seat, Now); break;
            case RoomCall.Leave: _keeper.Leave(visitor, Now); break;
            case RoomCall.Away or RoomCall.Back: _keeper.TurnAway(visitor, call == RoomCall.Away, Now); break;
            case RoomCall.Finish when MatchScores.Read(content) is { } scores: _keeper.Finish(visitor, scores, Now); break;
            case RoomCall.Object: _keeper.Object(visitor, Now); break;
            case RoomCall.Message or RoomCall.BallState: _keeper.Pass(visitor, call, content); break;
            case RoomCall.EnterChat:
                _chat.Enter(visitor);
                if (_secrets.Find(visitor.Account) is { } secret) visitor.Tell(RoomCall.PushToken, Encoding.UTF8.GetBytes(Pushes.MakeToken(secret)));
                break;
            case RoomCall.Status when content is [var status] && Enum.IsDefined((PlayerStatus)status): _chat.SetStatus(visitor, (PlayerStatus)status); break;
            case RoomCall.Follow: _chat.Follow(visitor, Encoding.UTF8.GetString(content).Split(',')); break;
            case RoomCall.Say when ChatMessage.Read(content) is { } message: _chat.Pass(visitor, message); break;
            default: visitor.End(); break;
        }
    }

    void Work()
    {
        var next = Now;
        while (!_isOver)
        {
            try
            {
                lock (_lock)
                {
                    _network.PollEvents();
                    if (Now >= next)
                    {
                        next = Now + Pause;
                        _keeper.Turn(Now);
                        EndStrangers();
                    }
                }
            }
            catch (Exception error)
            {
                // One player's trouble isn't the others'.
                _faults.Tell(nameof(RoomService), error);
            }
            if (_network.ConnectedPeersCount > 0) _network.TriggerUpdate();
            // A game that has its server to itself shall not pay for the rooms, nor does the chat need to hurry.
            Thread.Sleep(_keeper.Count > 0 ? 1 : _network.ConnectedPeersCount > 0 ? 10 : 30);
        }
    }

    /// <summary>Tells players something for others, who have better things to do than to hear what became of it.</summary>
    void Tell(Action news)
    {
        try
        {
            lock (_lock) news();
        }
        catch (Exception error)
        {
            _faults.Tell(nameof(RoomService), error);
        }
    }

    /// <summary>Tells what the network library has to say.</summary>
    void Tell(string words)
    {
        // Who sends a bad packet chooses the numbers in it.
        var number = words.AsSpan().IndexOfAnyInRange('0', '9');
        _faults.Tell(number < 0 ? words : words[..number], words);
    }

    void EndStrangers()
    {
        _network.GetConnectedPeers(_peers);
        foreach (var peer in _peers)
            if (peer.Tag is Visitor { IsProven: false } stranger && Now - stranger.Since > TimeToProve)
                stranger.End();
    }

    sealed class Visitor(LiteNetPeer peer, TimeSpan since) : IVisitor
    {
        public string Account { get; set; } = "";

        public TimeSpan Since => since;

        /// <summary>The server's half.</summary>
        public byte[] Salt { get; } = RandomNumberGenerator.GetBytes(RoomSeal.HalfSalt);

        public RoomSeal? Seal { get; set; }

        public bool IsProven { get; set; }

        public void Tell(RoomCall call, params ReadOnlySpan<byte> content)
        {
            if (Seal is not null) peer.Send(Seal.Close(call, content), call == RoomCall.BallState ? DeliveryMethod.Sequenced : DeliveryMethod.ReliableOrdered);
        }

        public void End() => peer.NetManager.DisconnectPeer(peer);
    }
}
