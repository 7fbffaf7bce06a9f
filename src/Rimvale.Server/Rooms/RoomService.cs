using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using LiteNetLib;

namespace Rimvale.Server;

/// <summary>
/// Lets games reach the <see cref="RoomKeeper"/> and the <see cref="ChatKeeper"/>, by UDP at the port at which the server answers by
/// TCP. Only who has passed the <see cref="Door"/> has a line.
/// </summary>
sealed class RoomService : ILiteNetEventListener, IDisposable
{
    const int MostVisitors = 4096;

    /// <summary>A player has two for each open game, and for a moment those that were lost.</summary>
    const int MostLines = 8;

    /// <summary>So many bytes may wait for somebody who doesn't say that they have heard them. It is more than the news of a thousand friends.</summary>
    const int MostUnheard = 1 << 18;

    /// <summary>What other players say may be half of that. More is lost, or they could end anybody's line by talking.</summary>
    const int MostTalk = MostUnheard / 2;

    /// <summary>What somebody hears who can't come in.</summary>
    static readonly byte[] Refusal = [0];

    static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(250);

    readonly Secrets _secrets;
    readonly Door _door;
    readonly Limits _limits;
    readonly FaultLog _faults;
    readonly WaitingPlayers _waiting;
    readonly RoomKeeper _keeper;
    readonly ChatKeeper _chat;
    readonly LiteNetManager _network;
    readonly Dictionary<string, List<Visitor>> _lines = [];
    readonly long _start = Stopwatch.GetTimestamp();
    readonly Thread _thread;
    readonly Lock _lock = new();
    volatile bool _isOver;

    public RoomService(
        Secrets secrets, PublicPlayers players, Limits limits, FaultLog faults, WaitingPlayers waiting, LiveOutcomes outcomes)
    {
        (_secrets, _door, _limits, _faults, _waiting) = (secrets, new(secrets, limits), limits, faults, waiting);
        (_keeper, _chat) = (new(outcomes.Note), new(players));
        NetworkWords.Catch();
        // The library would keep the pieces of many messages for each line. A seal has those of one.
        _network = new(this) { DisconnectTimeout = (int)RoomLine.Silence.TotalMilliseconds, MaxFragmentsCount = 1, AutoRecycle = true };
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

    /// <summary>Opens the rooms beside the server's address.</summary>
    /// <returns>Whether the port was free.</returns>
    /// <exception cref="SocketException">None can be had here.</exception>
    public bool Start(Uri address)
    {
        var host = IPAddress.TryParse(address.Host.Trim('[', ']'), out var ip) ? ip : address.IsLoopback ? IPAddress.Loopback : IPAddress.Any;
        var isOpen = host.AddressFamily == AddressFamily.InterNetwork
            ? _network.Start(host, IPAddress.IPv6Loopback, address.Port)
            : _network.Start(host.Equals(IPAddress.IPv6Any) ? IPAddress.Any : IPAddress.Loopback, host, address.Port);
        if (!isOpen)
        {
            using var any = new Socket(host.AddressFamily, SocketType.Dgram, ProtocolType.Udp);
            any.Bind(new IPEndPoint(host, 0));
            return false;
        }
        NetworkWords.Said += Tell;
        _thread.Start();
        return true;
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
        var (from, now) = (request.RemoteEndPoint, Now);
        var said = request.Data.GetRemainingBytesSpan();
        var proof = RoomProof.Read(said);
        if (!said.StartsWith(RoomProof.Hello)) request.RejectForce(Refusal);
        // The game asks again while its welcome is on the way.
        else if (proof is not null && _lines.TryGetValue(proof.Account, out var lines) && lines.Exists(line => line.IsOpenedBy(proof))) request.RejectForce();
        else if (proof is null || !_door.Knows(from, proof.Salt, now)) request.RejectForce(_door.Greet(from, now));
        else if (_network.ConnectedPeersCount < MostVisitors && _door.Open(proof, now) is var (seal, call) && _limits.FindPlace(from.Address) is { } place)
            Welcome(new(request.Accept(), proof, seal, place), call);
        else request.RejectForce(Refusal);
    }

    void ILiteNetEventListener.OnPeerConnected(LiteNetPeer peer)
    {
    }

    void ILiteNetEventListener.OnPeerDisconnected(LiteNetPeer peer, DisconnectInfo info)
    {
        if (peer.Tag is not Visitor visitor) return;
        if (_lines.TryGetValue(visitor.Account, out var lines) && lines.Remove(visitor) && lines.Count == 0) _lines.Remove(visitor.Account);
        visitor.Place.Dispose();
        _chat.Leave(visitor);
        _keeper.Lose(visitor, info.Reason == DisconnectReason.Timeout ? Now - RoomLine.Silence : Now);
        visitor.Seal = null;
    }

    void ILiteNetEventListener.OnNetworkReceive(LiteNetPeer peer, NetPacketReader reader, DeliveryMethod method)
    {
        if (peer.Tag is not Visitor { Seal: { } seal } visitor) return;
        try
        {
            if (seal.Open(reader.GetRemainingBytesSpan()) is var (call, content))
            {
                if (_limits.MayCall(visitor.Account, call, content.Length)) Hear(visitor, call, content);
                else visitor.End();
            }
            // A line that somebody tampers with.
            else if (method == DeliveryMethod.ReliableOrdered) visitor.End();
        }
        catch (Exception error)
        {
            // One player's trouble isn't the others', who may have said something in the same moment.
            visitor.End();
            _faults.Tell(nameof(RoomService), error);
        }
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

    /// <summary>Opens a line. Where a player has too many, the one that was silent for longest has been lost.</summary>
    void Welcome(Visitor visitor, RoomCall call)
    {
        if (!_lines.TryGetValue(visitor.Account, out var lines)) _lines.Add(visitor.Account, lines = []);
        if (lines.Count == MostLines)
        {
            var lost = lines.MaxBy(static line => line.Silence)!;
            lines.Remove(lost);
            lost.End();
        }
        lines.Add(visitor);
        Hear(visitor, call, []);
    }

    void Hear(Visitor visitor, RoomCall call, byte[] content)
    {
        switch (call)
        {
            case RoomCall.Part: break;
            case RoomCall.Enter: visitor.Tell(RoomCall.Welcome); break;
            case RoomCall.Create when RoomSeat.Read(content) is { } seat:
                if (_keeper.Create(visitor, seat, Now)) _waiting.Come(visitor.Account, seat.Room);
                break;
            case RoomCall.Join when RoomSeat.Read(content) is { } seat:
                if (_keeper.Join(visitor, seat, Now)) _waiting.Come(visitor.Account, seat.Room);
                else _waiting.Close(seat.Room);
                break;
            case RoomCall.Return when RoomSeat.Read(content) is { } seat: _keeper.Return(visitor, seat, Now); break;
            case RoomCall.Leave: _keeper.Leave(visitor, Now); break;
            case RoomCall.Away or RoomCall.Back: _keeper.TurnAway(visitor, call == RoomCall.Away, Now); break;
            case RoomCall.Finish when MatchScores.Read(content) is { } scores: _keeper.Finish(visitor, scores, Now); break;
            case RoomCall.Object: _keeper.Object(visitor, Now); break;
            case RoomCall.Message or RoomCall.BallState: _keeper.Pass(visitor, call, content, Now); break;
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
                    }
                }
            }
            catch (Exception error)
            {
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

    sealed class Visitor : IVisitor
    {
        readonly LiteNetPeer _peer;
        readonly RoomProof _proof;
        int _unheard;

        public Visitor(LiteNetPeer peer, RoomProof proof, RoomSeal seal, IDisposable place)
        {
            (_peer, _proof, Seal, Place) = (peer, proof, seal, place);
            peer.Tag = this;
        }

        public string Account => _proof.Account;

        /// <summary>What the line takes of its network's share.</summary>
        public IDisposable Place { get; }

        /// <summary>There is none once the line has ended.</summary>
        public RoomSeal? Seal { get; set; }

        public float Silence => _peer.TimeSinceLastPacket;

        int Unheard => _peer.GetPacketsCountInReliableQueue(ordered: true) == 0 ? 0 : _unheard;

        public bool IsOpenedBy(RoomProof proof) => proof.Salt.AsSpan().SequenceEqual(_proof.Salt);

        public void Tell(RoomCall call, params ReadOnlySpan<byte> content)
        {
            if (call == RoomCall.BallState)
            {
                if (Seal is not null) _peer.Send(Seal.Close(call, content), DeliveryMethod.Sequenced);
                return;
            }
            if (call is RoomCall.Message or RoomCall.Say && Unheard > MostTalk) return;
            for (; content.Length > RoomSeal.MostContent; content = content[RoomSeal.MostContent..]) Send(RoomCall.Part, content[..RoomSeal.MostContent]);
            Send(call, content);
        }

        /// <summary>Ends the line at once. Nothing is kept for who doesn't answer, not even that it has ended.</summary>
        public void End()
        {
            Seal = null;
            _peer.NetManager.DisconnectPeerForce(_peer);
        }

        void Send(RoomCall call, ReadOnlySpan<byte> content)
        {
            if (Seal is null) return;
            var packet = Seal.Close(call, content);
            _unheard = packet.Length + Unheard;
            if (_unheard <= MostUnheard) _peer.Send(packet, DeliveryMethod.ReliableOrdered);
            else End();
        }
    }
}
