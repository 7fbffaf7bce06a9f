using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Reflection;
using System.Security.Cryptography;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Rimvale.Rules;

namespace Rimvale.Server;

/// <summary>
/// Marks a method that handles a signed query. The method returns a part of the player's session, or takes a <see cref="StateRequest"/> and
/// returns its response. The query's name comes from the type of that part or request.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class GameStateQueryAttribute : RequestAttribute
{
    public static string NameFor(Operation operation) =>
        operation.RecordType is { } request ? StateRequestAttribute.Of(request).Name : SessionPartAttribute.Of(operation.ReturnType).Query;
}

/// <summary>The signed queries that read and change the players' progress.</summary>
/// <param name="signingKeys">The keys with which games can sign their queries.</param>
sealed class GameStateApi(IReadOnlyList<string> signingKeys)
{
    public const string Path = "/graphql";

    const string NewerGame =
        "A game asked for something that this server doesn't know. It is probably newer than the server, which then needs an update.";

    const string Validation = nameof(UpdateResult.validationResult);

    /// <summary>By default, each quote in a text is written as \u0022. Texts that contain JSON would become twice as long.</summary>
    static readonly JsonWriterOptions Format = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    readonly Dictionary<string, Operation> _operations = Operation.FindAll<GameStateQueryAttribute>(static (_, operation) =>
        GameStateQueryAttribute.NameFor(operation));

    /// <summary>Parses a request, and checks with its signature that it comes from a game and wasn't changed on the way.</summary>
    public ParsedRequest Read(ReceivedRequest sent, Caller caller)
    {
        var signature = Encoding.ASCII.GetBytes(GetHeader("signature"));
        if (!signingKeys.Any(key => CryptographicOperations.FixedTimeEquals(Sign(key, caller.Nonce, sent.Body), signature)))
        {
            throw new RequestException(QueryData.WrongSignature, StatusCodes.Status401Unauthorized)
            {
                Notice = "A game was refused because it has another signing key. Start it with the server's key in RIMVALE_SIGNING_KEY.",
            };
        }

        var username = GetHeader("username");
        var queries = Query.ReadAll(ReadText(sent.Body));
        foreach (var query in queries)
        {
            if (!_operations.TryGetValue(query.Name, out var operation)) throw Refuse($"There is no query \"{query.Name}\".");
            if (operation.FindUnknown(query.Arguments.Keys) is { } unknown)
                throw Refuse($"The query \"{query.Name}\" has no argument \"{unknown}\".");
            operation.Admit(caller);
        }
        var changes = queries.Any(query => _operations[query.Name].Changes);
        // The response to an update is stored for retries, so it must be short.
        if (changes && queries.Count > 1) throw new RequestException("An update can't be combined with other queries.");
        return new(changes, AllowsAnonymous: false, context => Do(context, caller, username, queries));

        string GetHeader(string name) =>
            sent.Http.Headers[name] is [{ } value] ? value : throw new RequestException($"The header \"{name}\" is missing.");
    }

    static RequestException Refuse(string unknown) => new(unknown) { Notice = NewerGame };

    [SuppressMessage("Security", "CA5351", Justification = "The game signs this way.")]
    static byte[] Sign(string signingKey, string nonce, byte[] body) =>
        Encoding.ASCII.GetBytes(Convert.ToHexStringLower(MD5.HashData([.. Encoding.UTF8.GetBytes(signingKey + nonce), .. body])));

    static string ReadText(byte[] body)
    {
        try
        {
            return JsonElement.Parse(body).GetProperty("query").GetString() ?? throw new JsonException();
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException or KeyNotFoundException)
        {
            throw new RequestException("The body must be a JSON object with the text \"query\".");
        }
    }

    Answer Do(RequestContext context, Caller caller, string username, IReadOnlyList<Query> queries)
    {
        using var buffer = new MemoryStream();
        using (var json = new Utf8JsonWriter(buffer, Format))
        {
            json.WriteStartObject();
            json.WriteStartObject("data");
            foreach (var query in queries)
            {
                var result = Do(context, caller, username, query);
                json.WritePropertyName(query.Name);
                Write(json, result, result.GetType(),
                    result is UpdateResult { validationResult: false } ? PartsOfRefusal(query) : query.Parts);
            }
            json.WriteEndObject();
            json.WriteEndObject();
        }
        return Answer.Json(buffer.ToArray());
    }

    /// <summary>
    /// Returns the parts that the response to a refused update contains. These are the requested parts that every
    /// <see cref="UpdateResult"/> has, and always the part that says that the update was refused.
    /// </summary>
    static IReadOnlyList<Part> PartsOfRefusal(Query query) =>
        [.. query.Parts.Where(static part => part.Name != Validation && typeof(UpdateResult).GetProperty(part.Name) is not null),
            new(Validation, [])];

    object Do(RequestContext context, Caller caller, string username, Query query)
    {
        var result = _operations[query.Name].Run(context, caller, username, query.Arguments);
        if (result is UpdateResult update)
        {
            var player = context.Players.GetByCurrentOrLostId(username, caller);
            if (update.validationResult)
            {
                player.version++;
                Quests.UpdateProgress(context, player);
                Endings.EndReports(context, caller, player);
            }
            update.version = player.version;
            if (update.validationResult) context.Players.Save();
            else context.Players.RollBack();
        }
        return result;
    }

    /// <summary>Writes a value, or only the given parts of it. For a list, these are the parts of each item.</summary>
    static void Write(Utf8JsonWriter json, object? value, Type type, IReadOnlyList<Part> parts)
    {
        if (parts is [])
        {
            JsonSerializer.Serialize(json, value, type);
        }
        else if (value is IList list)
        {
            var members = FindMembers(type.GetGenericArguments()[0], parts);
            json.WriteStartArray();
            foreach (var item in list) WriteObject(json, item, members);
            json.WriteEndArray();
        }
        else
        {
            WriteObject(json, value, FindMembers(type, parts));
        }
    }

    static void WriteObject(Utf8JsonWriter json, object? value, (Part Part, PropertyInfo Property)[] members)
    {
        json.WriteStartObject();
        foreach (var (part, property) in members)
        {
            json.WritePropertyName(part.Name);
            Write(json, property.GetValue(value), property.PropertyType, part.Parts);
        }
        json.WriteEndObject();
    }

    static (Part, PropertyInfo)[] FindMembers(Type type, IReadOnlyList<Part> parts) =>
    [
        .. parts.Select(part => (part, (type.Namespace == nameof(System) ? null : type.GetProperty(part.Name))
            ?? throw Refuse($"There is no part \"{part.Name}\" here."))),
    ];
}
