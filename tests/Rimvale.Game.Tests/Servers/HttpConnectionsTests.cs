/*
 * Tests HttpConnections with real sockets on the loopback address. The first test plugs Open into
 * an HttpClient and uses CloseLost to drop connections whose own address is gone. The second calls
 * Connect directly with several addresses.
 */
using System.Net;
using System.Net.Sockets;

namespace Rimvale.Game.Tests;

public sealed class HttpConnectionsTests
{
    [Fact]
    public async Task After_a_change_of_networks_requests_fail_at_once_and_the_next_ones_use_a_new_connection()
    {
        var end = TestContext.Current.CancellationToken;
        var connections = new HttpConnections();
        using var client = new HttpClient(new SocketsHttpHandler { UseProxy = false, ConnectCallback = connections.Open });
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        var lost = client.PostAsync($"http://{server.LocalEndpoint}", new StringContent("change"), end);
        using var silent = await server.AcceptSocketAsync(end);
        // One received byte proves that the request is under way on this connection before
        // CloseLost is called.
        await silent.ReceiveAsync(new byte[1], end);

        // The callback tells whether an address still belongs to this machine. Here loopback does,
        // so the request must go on waiting. In the next call no address does, and it fails.
        connections.CloseLost(static own => own.Equals(IPAddress.Loopback));
        Assert.False(lost.IsCompleted);
        connections.CloseLost(static _ => false);
        await Assert.ThrowsAsync<HttpRequestException>(() => lost);

        var next = client.GetAsync($"http://{server.LocalEndpoint}", end);
        // Accepting a second socket proves that the client didn't reuse the first connection.
        using var answering = await server.AcceptSocketAsync(end);
        await answering.SendAsync("HTTP/1.1 204 No Content\r\n\r\n"u8.ToArray(), end);
        Assert.Equal(HttpStatusCode.NoContent, (await next).StatusCode);
    }

    [Fact]
    public async Task A_server_can_be_reached_if_some_of_its_addresses_refuse_connections_or_never_respond()
    {
        var end = TestContext.Current.CancellationToken;
        using var closed = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        // The socket is bound but doesn't listen, so its port is taken and connections to it are
        // refused.
        closed.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        // The system ignores further connections while one waits to be accepted.
        using var mute = new TcpListener(IPAddress.Loopback, 0);
        mute.Start(backlog: 0);
        using var waiting = new TcpClient();
        await waiting.ConnectAsync((IPEndPoint)mute.LocalEndpoint, end);
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();

        // The working server comes last, so Connect must get past a refusal and a silent address
        // to reach it.
        IPEndPoint[] addresses = [(IPEndPoint)closed.LocalEndPoint!, (IPEndPoint)mute.LocalEndpoint, (IPEndPoint)server.LocalEndpoint];
        using var connection = await HttpConnections.Connect(addresses, end);
        Assert.Equal(server.LocalEndpoint, connection.RemoteEndPoint);
        await Assert.ThrowsAsync<SocketException>(() => HttpConnections.Connect(addresses[..1], end));
    }
}
