using System.Net;
using System.Net.Sockets;
using System.Text;
using Rimvale.Server;
using Rimvale.Server.Tests;
using static Rimvale.Game.RoomConnectState;

namespace Rimvale.Game.Tests;

/// <summary>Two players on a real server. A relay in between can make their connections bad.</summary>
public sealed class RoomConnectionTests : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-rooms-");
    readonly TestClient _client;
    readonly Relay _relay;
    GameServer _server;

    public RoomConnectionTests()
    {
        _server = Start($"http://127.0.0.1:{LastingPort.Find()}");
        _client = new(_server.Address, _server.SigningKey);
        _relay = new(new Uri(_server.Address).Port);
    }

    public void Dispose()
    {
        _relay.Dispose();
        _client.Dispose();
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(80, 30, 0.05)]
    [InlineData(250, 50, 0.05)]
    public async Task Messages_arrive_once_and_in_order(int delay, int jitter, double loss)
    {
        (_relay.Delay, _relay.Jitter, _relay.Loss) = (delay, jitter, loss);
        var (ann, bob) = await RoomPlayer.Meet(_client, _relay.Port);
        var answers = new List<bool>();
        string[] texts = [.. Enumerable.Range(0, 40).Select(static it => $"{it}")];
        foreach (var text in texts)
        {
            ann.Connection.Send(text, null, answers.Add);
            bob.Connection.Send(text, null, answers.Add);
        }
        RoomPlayer.Run(() => answers.Count >= 80 && ann.Messages.Count >= 40 && bob.Messages.Count >= 40, ann, bob);
        Assert.Equal(texts, ann.Messages);
        Assert.Equal(texts, bob.Messages);
        Assert.DoesNotContain(false, answers);
        Assert.Equal([kConnecting, kNetworkInitialized, kRoomCreated, kConnectedAsServer, kConnectionEstablished], ann.States);
        Assert.Equal([kConnecting, kNetworkInitialized, kConnectionEstablished], bob.States);
        Leave(ann, bob);
    }

    [Fact]
    public async Task Ball_paths_and_ball_states_arrive_and_messages_are_encrypted()
    {
        var isRead = false;
        _relay.Spy = packet => isRead |= packet.AsSpan().IndexOf("a secret throw"u8) >= 0;
        var (ann, bob) = await RoomPlayer.Meet(_client, _relay.Port);
        var path = new RGBall.BallPath { finalVelocity = new(1, 2), finalAngularVelocity = 3 };
        for (var i = 0; i < 300; i++) path.snapShots.Add(new(new(i, -i), i * 10, i / 10f));
        RGBall.BallPath? arrived = null;
        (int, RGNetworkedBall.BallFullSnapShot)? ball = null;
        bob.Connection.OnRoomMessageReceived.Add((_, it) => arrived = it);
        bob.Connection.OnBallState.Add((id, state) => ball = (id, state));
        var sent = new RGNetworkedBall.BallFullSnapShot(new(2, 3), new(4, 5), 90, 30, 0.5f);
        ann.Connection.Send("a secret throw", path, null);
        ann.Connection.SendBallState(7, sent);
        RoomPlayer.Run(() => arrived is not null && ball is not null, ann, bob);
        Assert.Equal(path.snapShots, arrived!.snapShots);
        Assert.Equal((path.finalVelocity, path.finalAngularVelocity), (arrived.finalVelocity, arrived.finalAngularVelocity));
        Assert.Equal((7, sent), ball);
        Assert.False(isRead);
        Leave(ann, bob);
    }

    [Fact]
    public async Task The_rooms_can_be_reached_at_an_IPv6_address()
    {
        _server.Dispose();
        _server = Start($"http://[::1]:{LastingPort.Find()}");
        using var client = new TestClient(_server.Address, _server.SigningKey);
        var account = await client.AddPlayer();
        var ann = new RoomPlayer(account, client.Secrets[account], new Uri(_server.Address).Port, IPAddress.IPv6Loopback);
        RoomPlayer.Run(() => ann.Has(kNetworkInitialized), ann);
        Leave(ann);
    }

    [Fact]
    public async Task The_rooms_can_be_reached_if_one_of_the_servers_addresses_never_responds()
    {
        using var mute = new Socket(AddressFamily.InterNetworkV6, SocketType.Dgram, ProtocolType.Udp);
        mute.Bind(new IPEndPoint(IPAddress.IPv6Loopback, _relay.Port));
        var account = await _client.AddPlayer();
        var ann = new RoomPlayer(account, _client.Secrets[account], _relay.Port, IPAddress.IPv6Loopback, IPAddress.Loopback);
        RoomPlayer.Run(() => ann.Has(kNetworkInitialized), ann);
        Leave(ann);
    }

    [Fact]
    public async Task Both_players_get_back_into_their_room_after_a_server_restart()
    {
        var (ann, bob) = await RoomPlayer.Meet(_client, _relay.Port);
        var address = _server.Address;
        _server.Dispose();
        var answers = new List<bool>();
        RoomPlayer.Run(() => ann.Has(kDisconnect) && bob.Has(kDisconnect), ann, bob);
        ann.Connection.Send("to nobody", null, answers.Add);
        Assert.Equal([false], answers);
        _server = Start(address);
        RoomPlayer.Run(() => ann.Connection.IsOtherThere && bob.Connection.IsOtherThere, ann, bob);
        ann.Connection.Send("again", null, answers.Add);
        RoomPlayer.Run(() => bob.Messages.Count > 0 && answers.Count == 2, ann, bob);
        Assert.Equal(["again"], bob.Messages);
        Assert.Equal([false, true], answers);
        Leave(ann, bob);
    }

    [Fact]
    public async Task Players_are_notified_at_once_when_their_opponent_leaves()
    {
        var (ann, bob) = await RoomPlayer.Meet(_client, _relay.Port);
        var heard = ann.States.Count;
        await ann.Connection.Disconnect();
        var next = await RoomPlayer.Add(_client, _relay.Port);
        RoomPlayer.Run(() => bob.Verdicts.Count > 0 && next.Has(kNetworkInitialized), ann, bob, next);
        Assert.Equal([RoomVerdict.OtherIsGone], bob.Verdicts);
        Assert.Equal(heard, ann.States.Count);
        Assert.Equal([kConnecting, kNetworkInitialized], next.States);
        Leave(bob, next);
    }

    [Fact]
    public async Task A_room_is_closed_when_its_creator_leaves_before_the_server_has_responded()
    {
        var (ann, bob) = (await RoomPlayer.Add(_client, _relay.Port), await RoomPlayer.Add(_client, _relay.Port));
        RoomPlayer.Run(() => ann.Has(kNetworkInitialized) && bob.Has(kNetworkInitialized), ann, bob);
        ann.Connection.CreateRoom("room");
        await ann.Connection.Disconnect();
        bob.Connection.CreateRoom("room");
        RoomPlayer.Run(() => bob.Has(kConnectedAsServer) || bob.Has(kRoomCreateFailed), bob);
        Assert.True(bob.Has(kConnectedAsServer));
        Leave(bob);
    }

    [Fact]
    public async Task Lost_messages_still_arrive_when_the_winner_leaves_at_once()
    {
        var (ann, bob) = await RoomPlayer.Meet(_client, _relay.Port);
        var claims = new List<MatchScores>();
        bob.Connection.OnWinClaimed.Add(claims.Add);
        // The message about the basket gets lost at first, so the following packets arrive before it.
        var (basket, isLost) = (new string('o', 700), false);
        _relay.Spy = packet => isLost |= _relay.IsCut = !isLost && packet.Length is > 700 and < 800;
        ann.Connection.Send(basket, null, null);
        RoomPlayer.Run(() => isLost, ann, bob);
        ann.Connection.Finish(new(0, 3, 1));
        await ann.Connection.Disconnect();
        RoomPlayer.Run(() => claims.Count > 0, ann, bob);
        Assert.Equal([basket], bob.Messages);
        Assert.Equal([new(0, 1, 3)], claims);
        Assert.Empty(bob.Verdicts);
        Leave(bob);
    }

    [Fact]
    public async Task A_player_with_a_wrong_secret_is_rejected()
    {
        var account = await _client.AddPlayer();
        var thief = new RoomPlayer(account, "a guess", _relay.Port);
        RoomPlayer.Run(() => thief.Has(kDisconnect), thief);
        Assert.Equal([kConnecting, kDisconnecMaxCCUReached, kDisconnect], thief.States);
    }

    [Fact]
    public async Task Only_the_player_who_floods_the_server_is_disconnected()
    {
        var (ann, bob) = await RoomPlayer.Meet(_client, _relay.Port);
        var (eve, friend) = await RoomPlayer.Meet(_client, new Uri(_server.Address).Port);
        var answers = new List<bool>();
        for (var i = 0; i < 4000; i++) eve.Connection.Send("and", null, answers.Add);
        for (var i = 0; i < 40; i++) ann.Connection.Send($"{i}", null, null);
        RoomPlayer.Run(() => bob.Messages.Count == 40 && answers.Contains(false), ann, bob, eve, friend);
        Assert.DoesNotContain(kDisconnect, ann.States.Concat(bob.States).Concat(friend.States));
        Leave(ann, bob, eve, friend);
    }

    [Fact]
    public async Task A_player_stays_connected_when_the_opponent_sends_a_lot_of_data()
    {
        _relay.Delay = 30;
        var (friend, eve) = await RoomPlayer.Meet(_client, _relay.Port, new Uri(_server.Address).Port);
        var answers = new List<bool>();
        for (var i = 0; i < 1000; i++) eve.Connection.Send(new('x', 900), null, answers.Add);
        RoomPlayer.Run(() => answers.Count == 1000, friend, eve);
        Assert.DoesNotContain(false, answers);
        Assert.DoesNotContain(kOpponentDisconnected, eve.States);
        Leave(friend, eve);
    }

    [Fact]
    public async Task A_player_with_many_old_connections_can_still_connect()
    {
        var account = await _client.AddPlayer();
        var lines = new List<RoomPlayer>();
        for (var i = 0; i < 20; i++)
        {
            var line = new RoomPlayer(account, _client.Secrets[account], _relay.Port);
            lines.Add(line);
            RoomPlayer.Run(() => line.Has(kNetworkInitialized), line);
        }
        Leave([.. lines]);
    }

    [Fact]
    public void Malformed_packets_are_rejected()
    {
        foreach (var bad in new byte[][] { [], [1, 0, 0], [9, 0, 0, 0, 65], [255, 255, 255, 255, 65],
            [1, 0, 0, 0, 65, 0, 0, 128, 127], [1, 0, 0, 0, 65, 1] })
            Assert.Null(RoomMessage.Read(bad));
        Assert.Equal(("ä", null), RoomMessage.Read(RoomMessage.Write("ä", null)));
        Assert.Null(RGNetworkedBall.BallFullSnapShot.Read(Encoding.ASCII.GetBytes("too short")));
    }

    [Fact]
    public void Outdated_ball_states_are_ignored()
    {
        var time = -1f;
        var ball = new RGNetworkedBall(() => time);
        ball.Receive(new(new(2, 3), new(4, 5), 90, 30, 0.5f));
        time = 1;
        ball.Receive(new(default, default, 0, 0, 0.98f));
        ball.Receive(new(default, default, 0, 0, 0.995f));
        Assert.Equal([0.5f, 0.995f], ball.receivedSnapShots.Select(static it => it.ts));
        Assert.Equal(new(new(-2, 3), new(-4, 5), -90, -30, 0.5f), ball.receivedSnapShots[0]);
        Assert.Equal(new(-0.1f, -0.125f), RGNetworkedBall.TimeAppliedPosition(default, new(1, 2), new(0, -15), -0.1f, out var velocity));
        Assert.Equal(new(1, 3.5f), velocity);
    }

    static void Leave(params RoomPlayer[] players)
    {
        foreach (var player in players) player.Connection.Disconnect();
    }

    GameServer Start(string address) =>
        GameServer.Start(new()
        {
            Address = address, Data = Path.Combine(_folder.FullName, "players.db"), Content = HostOptions.Headless.ContentFolder
        });
}
