using System.Net;
using System.Text;

namespace Rimvale.Testing;

/// <summary>
/// A proxy between a game and a real server that spoils responses: it replaces them by an error or a login page, delays them, or never
/// sends them.
/// </summary>
public sealed class SpoilingProxy : IDisposable
{
    /// <summary>The headers that belong to one connection, not to the request.</summary>
    static readonly string[] OfConnection = ["Host", "Connection", "Content-Length", "Transfer-Encoding", "Keep-Alive"];

    readonly HttpClient _client = new(new SocketsHttpHandler { UseProxy = false, AllowAutoRedirect = false });
    readonly HttpListener _listener = new();
    readonly List<string> _requests = [];

    public SpoilingProxy(string server)
    {
        Server = server;
        Address = $"http://127.0.0.1:{LastingPort.Find()}";
        _listener.Prefixes.Add($"{Address}/");
        _listener.Start();
        _ = Serve();
    }

    public string Address { get; }

    /// <summary>The server's address, which may change when it restarts.</summary>
    public string Server { get; set; }

    /// <summary>Gets the address and body of each request, and returns how to spoil the response, or null to let it through.</summary>
    public Func<string, Spoiling?> Spoil { get; set; } = static _ => null;

    /// <summary>The addresses and bodies of all requests until now.</summary>
    public IReadOnlyList<string> Requests
    {
        get
        {
            lock (_requests) return [.. _requests];
        }
    }

    public void Dispose()
    {
        _listener.Close();
        _client.Dispose();
    }

    async Task Serve()
    {
        try
        {
            while (true) _ = Serve(await _listener.GetContextAsync());
        }
        catch (Exception error) when (error is HttpListenerException or ObjectDisposedException)
        {
        }
    }

    async Task Serve(HttpListenerContext context)
    {
        try
        {
            using var body = new MemoryStream();
            await context.Request.InputStream.CopyToAsync(body);
            var request = $"{context.Request.RawUrl} {Encoding.UTF8.GetString(body.ToArray())}";
            lock (_requests) _requests.Add(request);
            var spoiling = Spoil(request);
            if (spoiling is { ReachesServer: false })
            {
                Respond(context, spoiling.Status, spoiling.Body);
                return;
            }

            using var message = new HttpRequestMessage(new(context.Request.HttpMethod), Server + context.Request.RawUrl);
            if (body.Length > 0) message.Content = new ByteArrayContent(body.ToArray());
            foreach (var name in context.Request.Headers.AllKeys.OfType<string>().Except(OfConnection, StringComparer.OrdinalIgnoreCase))
                if (!message.Headers.TryAddWithoutValidation(name, context.Request.Headers[name]))
                    message.Content?.Headers.TryAddWithoutValidation(name, context.Request.Headers[name]);
            using var response = await _client.SendAsync(message);
            var answer = await response.Content.ReadAsByteArrayAsync();
            if (spoiling is { Until: { } end }) await end;
            else if (spoiling is not null)
            {
                Respond(context, spoiling.Status, spoiling.Body);
                return;
            }
            foreach (var (name, values) in response.Headers.Concat(response.Content.Headers))
                if (!OfConnection.Contains(name, StringComparer.OrdinalIgnoreCase))
                    context.Response.Headers[name] = string.Join(',', values);
            context.Response.StatusCode = (int)response.StatusCode;
            context.Response.Close(answer, willBlock: false);
        }
        catch (Exception error)
            when (error is HttpRequestException or HttpListenerException or ObjectDisposedException or IOException
                or OperationCanceledException)
        {
            // The game or the server has ended.
            context.Response.Abort();
        }
    }

    static void Respond(HttpListenerContext context, int status, string body)
    {
        context.Response.StatusCode = status;
        context.Response.ContentType = "text/html";
        context.Response.Close(Encoding.UTF8.GetBytes(body), willBlock: false);
    }
}

/// <summary>A response that a <see cref="SpoilingProxy"/> sends in place of the server's.</summary>
/// <param name="ReachesServer">Whether the server gets the request, and does what it asks.</param>
public sealed record Spoiling(int Status, string Body = "", bool ReachesServer = true)
{
    /// <summary>
    /// If set, the game gets the server's own response, but only after this task has ended. If null, it gets the status and the body.
    /// </summary>
    public Task? Until { get; init; }
}
