using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using static Rimvale.Game.WebRequestInfo;

namespace Rimvale.Game;

/// <summary>
/// The game's HTTP client. Each request calls back once, on the frame loop, whether it succeeds or fails. Requests don't wait for one
/// another. Updates that must arrive, and in order, go through the <see cref="Outbox"/>.
/// </summary>
public sealed partial class RVWebRequestHandler(MainGameHandler game)
{
    /// <summary>The maximum time that one attempt waits for a response, in seconds.</summary>
    public const float REQUEST_TIMEOUT = 40;

    const int MaxAttempts = 3;

    /// <summary>
    /// The maximum size of a response, in bytes. The game's servers stay far below it, but downloads may come from any server.
    /// </summary>
    const int LargestReply = 16 << 20;

    internal static readonly HttpClient Client = new(new SocketsHttpHandler
    {
        Proxy = new RemoteProxy(), ConnectCallback = new HttpConnections().Open
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
        MaxResponseContentBufferSize = LargestReply,
    };

    /// <summary>Whether the server returns nonces. Older servers don't, so their responses look like those of a proxy.</summary>
    volatile bool _returnsNonces;

    /// <summary>Adds a query to an address, and escapes the values.</summary>
    public static string AddQuery(string url, params IEnumerable<(string Key, string Value)> values) =>
        string.Join('&', values.Select(static pair => $"{pair.Key}={Uri.EscapeDataString(pair.Value)}")) is { Length: > 0 } query
            ? $"{url}?{query}"
            : url;

    /// <summary>
    /// Returns the steps of a request. Run them on the object that needs the response: if it is destroyed, the server still does what was
    /// asked, but the callback isn't called.
    /// </summary>
    /// <param name="url">
    /// The address, or only its path for the server of users and configuration. Null for the server that keeps the players' state. The
    /// addresses of these servers can change between two attempts.
    /// </param>
    /// <param name="form">The fields of a <see cref="WEB_REQUEST_TYPE.POST"/>.</param>
    /// <param name="query">The text of a <see cref="WEB_REQUEST_TYPE.GRAPH_QUERY"/>.</param>
    /// <param name="userName">The player whose state the query is about. By default, this game's player.</param>
    /// <param name="requestApiType">The request's name in reports of its failure.</param>
    /// <param name="nonce">
    /// The request's nonce, from <see cref="GetNonce"/>. If a server gets the same nonce and content again, it doesn't repeat the action,
    /// but returns the first response.
    /// </param>
    public IEnumerator<Wait> Request(
        WEB_REQUEST_TYPE type,
        string? url,
        string requestApiType,
        Action<WebRequestInfo> callBackWithData,
        IEnumerable<KeyValuePair<string, string>>? form = null,
        string query = "",
        string? userName = null,
        string? nonce = null)
    {
        var online = game.InternetValidator.FindConnection();
        if (!online.IsCompleted) yield return Wait.For(online);
        if (!online.Result)
        {
            var refusal = Report(requestApiType, ERROR_TYPE.NoInternet, "Internet connection not available.");
            callBackWithData(refusal with { isInterNetConnectionAvailable = false });
            yield break;
        }

        nonce ??= GetNonce();
        // The response to a form is short. If it takes long, it was probably lost, so retry soon. Downloads need more time.
        var timeout = type == WEB_REQUEST_TYPE.POST ? REQUEST_TIMEOUT / MaxAttempts : REQUEST_TIMEOUT;
        var end = game.Host.Clock.RealNow + REQUEST_TIMEOUT;
        var exchange = Exchange(CreateMessage, timeout);
        yield return Wait.For(exchange);
        for (var attempt = 1; attempt < MaxAttempts && exchange.Result.IsLost && game.Host.Clock.RealNow < end; attempt++)
        {
            yield return Wait.RealSeconds(1);
            exchange = Exchange(CreateMessage, timeout);
            yield return Wait.For(exchange);
        }

        var info = CreateResult(type, requestApiType, exchange.Result);
        if (!info.isServerDown) yield return Wait.FrameEnd;
        callBackWithData(info);

        HttpRequestMessage CreateMessage()
        {
            var address = url is null ? game.Servers.GameStateUrl : game.Servers.Locate(url);
            return type switch
            {
                WEB_REQUEST_TYPE.GET => Sign(new(HttpMethod.Get, address), nonce, null, []),
                WEB_REQUEST_TYPE.POST =>
                    Sign(new(HttpMethod.Post, address), nonce, "application/x-www-form-urlencoded", Encode(form ?? [])),
                _ => CreateQuery(address, nonce, query, userName ?? game.gameSessionManager.UserID),
            };
        }
    }

    /// <summary>Returns a nonce for a new request.</summary>
    public string GetNonce() => string.Create(CultureInfo.InvariantCulture, $"{Guid.NewGuid()}{game.serverTimer.ServerTimeStamp}");

    /// <summary>
    /// Sends an update of the player's state. If it is sent again, the server doesn't repeat the change, but returns the same response.
    /// </summary>
    internal Task<ServerReply> Send(OutgoingUpdate update) => Exchange(
        () => CreateQuery(game.Servers.GameStateUrl, update.nonce, update.query, update.userName), REQUEST_TIMEOUT);

    /// <summary>Converts a server's reply into the result that callers get. A failure is reported under the request's name.</summary>
    internal WebRequestInfo CreateResult(WEB_REQUEST_TYPE type, string requestApiType, ServerReply reply)
    {
        game.InternetValidator.IsInternetAvailable = reply.Status is not null;
        game.ServerCompatibility.Learn(type, reply);
        return reply switch
        {
            { Status: HttpStatusCode.GatewayTimeout } when type == WEB_REQUEST_TYPE.GRAPH_QUERY =>
                Fail(ERROR_TYPE.ServerDown, "504 Gateway Timeout error, Unable to reach server."),
            { Status: null } => Fail(ERROR_TYPE.NoInternet, reply.Error),
            { Status: >= HttpStatusCode.BadRequest } =>
                Fail(ERROR_TYPE.HttpError, reply.Error) with
                {
                    IsForbidden = reply is { Status: HttpStatusCode.Forbidden, IsRejection: true },
                    IsUnsaved = reply.Status == HttpStatusCode.InsufficientStorage && new Uri(game.Servers.GameStateUrl).IsLoopback,
                },
            { Body: [] } when type == WEB_REQUEST_TYPE.GET => Fail(ERROR_TYPE.NoInternet, "Content not available"),
            _ when type != WEB_REQUEST_TYPE.GRAPH_QUERY => new() { callBackData = reply.Body },
            _ when TryGetData(reply.Body, out var data) => new() { callBackData = reply.Body, responseObj = data },
            _ => Fail(ERROR_TYPE.NoData, "Data Not Available"),
        };

        WebRequestInfo Fail(ERROR_TYPE kind, string description) => Report(requestApiType, kind, description);
    }

    WebRequestInfo Report(string requestApiType, ERROR_TYPE kind, string description)
    {
        Log.Warning($"The request \"{requestApiType}\" failed ({kind}): {description}");
        game.RVAnalytics.LogEvent(
            RVAnalytics.Event.ApiFailure, ("api", requestApiType), ("errorMessage", description), ("errorType", kind));
        (game.runTimeInfoHandler.connectionALertType, game.runTimeInfoHandler.EventdebugResponseStr) = ($"{kind}", description);
        return new() { errorType = kind, errorDescription = description };
    }

    Task<ServerReply> Exchange(Func<HttpRequestMessage> createMessage, float timeout)
    {
        try
        {
            var (servers, message) = (game.Servers, createMessage());
            return Task.Run(async () =>
            {
                var reply = await Exchange(message, timeout);
                if (reply.IsLost) await servers.WaitForNext();
                return reply;
            });
        }
        catch (FormatException error)
        {
            // Addresses and names from outside the game may be malformed.
            return Task.FromResult(new ServerReply(null, [], error.Message));
        }
    }

    async Task<ServerReply> Exchange(HttpRequestMessage message, float timeout)
    {
        using (message)
        using (var end = new CancellationTokenSource(TimeSpan.FromSeconds(timeout)))
        {
            try
            {
                using var response = await Client.SendAsync(message, end.Token);
                if (!IsFromServer(message, response))
                    return new(null, [], $"A proxy or another server responded instead of the game's server: {response.ReasonPhrase}")
                    {
                        ForeignStatus = response.StatusCode,
                    };
                var body = await response.Content.ReadAsByteArrayAsync(end.Token);
                var error = response.IsSuccessStatusCode ? "" : $"{response.ReasonPhrase} {Encoding.UTF8.GetString(body)}";
                return new(response.StatusCode, body, error);
            }
            catch (OperationCanceledException)
            {
                return new(null, [], "Request timeout");
            }
            catch (Exception error)
            {
                return new(null, [], error.Message);
            }
        }
    }

    /// <summary>
    /// Returns whether the response comes from the server that was asked. The game's own server returns the request's nonce. A proxy, a
    /// gateway or a hotel's login page doesn't. The status of their response doesn't tell whether the server has handled the request.
    /// </summary>
    bool IsFromServer(HttpRequestMessage request, HttpResponseMessage response)
    {
        // Requests to other servers have no nonce.
        if (!request.Headers.TryGetValues(RequestProof.NonceHeader, out var nonce)) return true;
        var isReturned = response.Headers.TryGetValues(RequestProof.NonceHeader, out var returned) && returned.SequenceEqual(nonce);
        _returnsNonces |= isReturned;
        return isReturned || !_returnsNonces;
    }

    static byte[] Encode(IEnumerable<KeyValuePair<string, string>> form)
    {
        using var content = new FormUrlEncodedContent(form);
        using var text = new MemoryStream();
        content.CopyTo(text, null, default);
        return text.ToArray();
    }

    /// <summary>Creates a query for the server that keeps the players' state. It only trusts games that have its signing key.</summary>
    [SuppressMessage("Security", "CA5351", Justification = "The server checks signatures of this kind.")]
    HttpRequestMessage CreateQuery(string url, string nonce, string query, string userName)
    {
        var body = Encoding.UTF8.GetBytes(new JsonObject { ["query"] = query }.ToJsonString());
        var message = Sign(new(HttpMethod.Post, url), nonce, "application/json", body);
        message.Headers.Add("username", userName);
        message.Headers.Add("gamecode", game.runTimeInfoHandler.gameCode);
        message.Headers.Add("buildtype", "1");
        message.Headers.Add("apiversion", "v6");
        var signature = MD5.HashData([.. Encoding.UTF8.GetBytes(game.Servers.SecretKey + nonce), .. body]);
        message.Headers.Add("signature", Convert.ToHexStringLower(signature));
        return message;
    }

    /// <summary>Adds the body to a message. If it goes to the game's own servers, also adds the proof of who the player is.</summary>
    HttpRequestMessage Sign(HttpRequestMessage message, string nonce, string? contentType, byte[] body)
    {
        if (contentType is not null) message.Content = new ByteArrayContent(body) { Headers = { { "Content-Type", contentType } } };
        if (!game.Servers.IsOwnAddress(message.RequestUri!)) return message;
        message.Headers.Add(RequestProof.NonceHeader, nonce);
        game.PlayerIdentity.Sign(message, nonce, body);
        return message;
    }

    static bool TryGetData(byte[] body, out JsonElement data)
    {
        data = default;
        try
        {
            var reply = JsonElement.Parse(body);
            return reply.ValueKind == JsonValueKind.Object
                && reply.TryGetProperty("data", out data)
                && data.ValueKind == JsonValueKind.Object
                && data.EnumerateObject().Any()
                && !reply.EnumerateObject().Any(static member => member.Name.Contains("errors", StringComparison.Ordinal));
        }
        catch (JsonException)
        {
            return false;
        }
    }

    /// <summary>The machine's own proxy. It isn't used for servers on this machine.</summary>
    sealed class RemoteProxy : IWebProxy
    {
        public ICredentials? Credentials
        {
            get => HttpClient.DefaultProxy.Credentials;
            set => HttpClient.DefaultProxy.Credentials = value;
        }

        public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);

        public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
    }
}
