using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Rimvale.Game.Tests;

/// <summary>A proxy in front of a real server. It relays everything until it closes.</summary>
sealed class Gate : IDisposable
{
    readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    readonly List<string> _requests = [];
    readonly Uri _server;
    volatile bool _isClosed;

    public Gate(string server)
    {
        _server = new(server);
        _listener.Start();
        Address = $"http://{_listener.LocalEndpoint}";
        _ = Serve();
    }

    public string Address { get; }

    /// <summary>The first lines of all requests that were relayed.</summary>
    public IReadOnlyList<string> Requests
    {
        get
        {
            lock (_requests) return [.. _requests];
        }
    }

    /// <summary>The gate closes when a request contains this text, and doesn't relay that request any more.</summary>
    public string? ClosesBefore { get; set; }

    /// <summary>The gate closes after it has relayed a request that contains this text. The response is lost.</summary>
    public string? ClosesAfter { get; set; }

    public bool IsClosed => _isClosed;

    public void Open() => (ClosesBefore, ClosesAfter, _isClosed) = (null, null, false);

    public void Dispose() => _listener.Dispose();

    async Task Serve()
    {
        try
        {
            while (true) _ = Relay(await _listener.AcceptTcpClientAsync());
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException or InvalidOperationException)
        {
        }
    }

    async Task Relay(TcpClient game)
    {
        using var server = new TcpClient();
        using (game)
        {
            try
            {
                if (_isClosed) return;
                await server.ConnectAsync(_server.Host, _server.Port);
                var answers = server.GetStream().CopyToAsync(game.GetStream());
                var buffer = new byte[1 << 16];
                while (await game.GetStream().ReadAsync(buffer) is > 0 and var length)
                {
                    var text = Encoding.Latin1.GetString(buffer, 0, length);
                    if (ClosesBefore is { } word && text.Contains(word, StringComparison.Ordinal)) _isClosed = true;
                    if (_isClosed) return;
                    if (text.Contains(" HTTP/1.1", StringComparison.Ordinal)) lock (_requests) _requests.Add(text[..text.IndexOf('\r')]);
                    if (ClosesAfter is { } last && text.Contains(last, StringComparison.Ordinal))
                        (_isClosed, game.Client.LingerState) = (true, new(true, 0));
                    if (_isClosed) game.Close();
                    await server.GetStream().WriteAsync(buffer.AsMemory(0, length));
                    // Give the server time to handle the request.
                    if (_isClosed) await Task.Delay(200);
                    if (_isClosed) return;
                }
                await answers;
            }
            catch (Exception error) when (error is IOException or SocketException or ObjectDisposedException)
            {
            }
        }
    }
}
