using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

/// <summary>A client that communicates with the server in the same way as the game.</summary>
sealed class TestClient(string address, string signingKey) : IDisposable
{
    /// <summary>The parts of a player's session.</summary>
    public static IReadOnlyList<Type> SessionParts { get; } =
        [.. typeof(SessionPartAttribute).Assembly.GetTypes()
            .Where(static type => type.IsDefined(typeof(SessionPartAttribute), inherit: false))];

    /// <summary>The game's query for the whole session.</summary>
    public static string SessionQuery { get; } =
        $"{{{string.Concat(SessionParts.Select(static part => SessionPartAttribute.GetQuestion(part)))}}}";

    readonly HttpClient _http = new() { BaseAddress = new(address) };

    /// <summary>The players' secrets, by their ids. All clients of a TestServer share them.</summary>
    public ConcurrentDictionary<string, string> Secrets { get; init; } = [];

    /// <summary>The game's clock. Its time is part of each nonce.</summary>
    public DateTimeOffset Clock { get; set; } = DateTimeOffset.FromUnixTimeSeconds(1700000000);

    public async Task<JsonNode> Start(string username = "", string gameVersion = "1.0")
    {
        using var form = new FormUrlEncodedContent(new Dictionary<string, string>
        {
            ["gameVersion"] = gameVersion, ["username"] = username, ["platform"] = "android", ["buildtype"] = "production",
        });
        using var reply = await Post("/users/gameStart.json", form);
        return await Read(reply);
    }

    public Task<HttpResponseMessage> Post(string path, HttpContent content) => _http.PostAsync(path, content);

    /// <summary>Sends a GET request, and returns the JSON object in its response.</summary>
    /// <param name="call">The part of the path after the game code, with the query.</param>
    /// <param name="asker">The player who sends it, or null for a request without a proof.</param>
    public async Task<JsonNode> Call(string call, string? asker = null, string? nonce = null)
    {
        using var reply = await Get(call, asker, nonce);
        return await Read(reply);
    }

    public Task<HttpResponseMessage> Get(string call, string? asker = null, string? nonce = null) =>
        GetAbsolute($"/api/v2/production/rimvale/{call}", asker, nonce);

    /// <param name="path">The whole path on the server.</param>
    public async Task<HttpResponseMessage> GetAbsolute(string path, string? asker = null, string? nonce = null)
    {
        using var message = new HttpRequestMessage(HttpMethod.Get, new Uri(_http.BaseAddress!, path));
        Prove(message, asker, nonce ?? NewNonce(), []);
        return await _http.SendAsync(message);
    }

    public Task<string> GetText(string address) => _http.GetStringAsync(new Uri(address, UriKind.Relative));

    /// <summary>Adds a player, and returns the player's id.</summary>
    public async Task<string> AddPlayer(string? nonce = null)
    {
        const string Login =
            "users/login.json?username=&deviceId=d&facebookId=&installAppVersion=1.0&useridfa=&deviceType=PC&osVersion=Linux&platform=Android";
        var details = (await Call(Login, nonce: nonce))["userDet"]!;
        Secrets[(string)details["username"]!] = (string)details["secret"]!;
        return (string)details["username"]!;
    }

    /// <param name="call">A path that begins with "/", or only its part after the game code.</param>
    public async Task<HttpResponseMessage> PostForm(string call, string asker, params (string Key, string Value)[] values)
    {
        using var form = new FormUrlEncodedContent(values.Select(static value => KeyValuePair.Create(value.Key, value.Value)));
        using var message = new HttpRequestMessage(HttpMethod.Post,
            new Uri(_http.BaseAddress!, call.StartsWith('/') ? call : $"/api/v2/production/rimvale/{call}")) { Content = form };
        Prove(message, asker, NewNonce(), await form.ReadAsByteArrayAsync());
        return await _http.SendAsync(message);
    }

    /// <summary>Sends a form to the social network.</summary>
    public async Task<JsonNode> AskNetwork(string call, string asker, params (string Key, string Value)[] values)
    {
        using var reply = await PostForm($"social/{call}.json", asker, values);
        return await Read(reply);
    }

    /// <summary>Signs a player in at the social network, links their game to the account, and returns the account's id.</summary>
    public async Task<string> Link(string player, string name)
    {
        var account = await AskNetwork("signIn", player, ("name", name), ("password", "a password"));
        using var reply = await PostForm("users/login.json", player, ("username", player), ("facebookId", (string)account["id"]!),
            ("token", (string)account["token"]!));
        await Read(reply);
        return (string)account["id"]!;
    }

    /// <summary>Sends a player's call in the same way as the game.</summary>
    /// <exception cref="InvalidOperationException">The server refused the call. The message is its response.</exception>
    public async Task<TAnswer> Send<TAnswer>(string player, RestRequest<TAnswer> request) where TAnswer : class
    {
        var call = RestAttribute.Of(request.GetType());
        var (address, values) = (RestAttribute.GetAddress(call.Path, "rimvale"),
            request.GetValues().Select(static pair => (pair.Key, RequestValue.Write(pair.Value))).ToArray());
        using var reply = call is PostAttribute ? await PostForm(address, player, values)
            : await GetAbsolute(
                $"{address}?{string.Join('&', values.Select(static pair => $"{pair.Key}={Uri.EscapeDataString(pair.Item2)}"))}", player);
        return (await Read(reply)).Deserialize<TAnswer>()!;
    }

    /// <summary>Sends a player's update in the same way as the game.</summary>
    public async Task<TAnswer> Send<TAnswer>(string player, UpdateRequest<TAnswer> request) where TAnswer : UpdateResult =>
        (await Ask(player, new QueryData(request).ConstructQuery())).Deserialize<TAnswer>()!;

    /// <summary>Sends a signed query and returns its result.</summary>
    public async Task<JsonNode> Ask(string player, string query, string? asker = null)
    {
        using var reply = await Send(Sign(player, query, asker));
        var data = (await Read(reply))["data"]!.AsObject();
        return data.Count == 1 ? data.Single().Value! : data;
    }

    public async Task<HttpStatusCode> GetStatus(string player, string query, string? asker = null)
    {
        using var reply = await Send(Sign(player, query, asker));
        return reply.StatusCode;
    }

    [SuppressMessage("Security", "CA5351", Justification = "The server checks signatures of this kind.")]
    public SignedQuery Sign(string player, string query, string? asker = null, DateTimeOffset? time = null)
    {
        var body = JsonSerializer.SerializeToUtf8Bytes(new { query });
        var nonce = NewNonce(time);
        return new(player, asker ?? player, body, nonce,
            Convert.ToHexStringLower(MD5.HashData([.. Encoding.UTF8.GetBytes(signingKey + nonce), .. body])));
    }

    public async Task<HttpResponseMessage> Send(SignedQuery query)
    {
        using var message = new HttpRequestMessage(HttpMethod.Post, new Uri(_http.BaseAddress!, "/graphql"))
        {
            Content = new ByteArrayContent(query.Body) { Headers = { { "Content-Type", "application/json" } } },
            Headers =
            {
                { "username", query.Player }, { "gamecode", "rimvale" }, { "buildtype", "1" }, { "apiversion", "v6" },
                { "signature", query.Signature },
            },
        };
        Prove(message, query.Asker, query.Nonce, query.Body);
        return await _http.SendAsync(message);
    }

    public void Dispose() => _http.Dispose();

    string NewNonce(DateTimeOffset? time = null) => $"{Guid.NewGuid()}{(time ?? Clock).ToUnixTimeSeconds()}";

    void Prove(HttpRequestMessage message, string? asker, string nonce, byte[] body)
    {
        message.Headers.Add("nonce", nonce);
        if (asker is null) return;
        message.Headers.Add("asker", asker);
        message.Headers.Add("proof",
            RequestProof.Make(Secrets.GetValueOrDefault(asker, ""), asker, nonce, message.RequestUri!.PathAndQuery, body));
    }

    static async Task<JsonNode> Read(HttpResponseMessage reply)
    {
        var body = await reply.Content.ReadAsStringAsync();
        return reply.IsSuccessStatusCode ? JsonNode.Parse(body)! : throw new InvalidOperationException(body);
    }
}

sealed record SignedQuery(string Player, string Asker, byte[] Body, string Nonce, string Signature);
