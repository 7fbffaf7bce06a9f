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
        await silent.ReceiveAsync(new byte[1], end);

        connections.CloseLost(static own => own.Equals(IPAddress.Loopback));
        Assert.False(lost.IsCompleted);
        connections.CloseLost(static _ => false);
        await Assert.ThrowsAsync<HttpRequestException>(() => lost);

        var next = client.GetAsync($"http://{server.LocalEndpoint}", end);
        using var answering = await server.AcceptSocketAsync(end);
        await answering.SendAsync("HTTP/1.1 204 No Content\r\n\r\n"u8.ToArray(), end);
        Assert.Equal(HttpStatusCode.NoContent, (await next).StatusCode);
    }
}
