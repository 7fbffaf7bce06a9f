using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

// Requests whose parameters and responses are records, shared by the game and the server.
partial class RVWebRequestHandler
{
    /// <summary>
    /// Options for responses that may contain numbers and booleans as strings, and other values where a string is expected.
    /// </summary>
    internal static readonly JsonSerializerOptions AnswerFormat = new()
    {
        Converters = { new AnyText(), new AnyFlag() },
        NumberHandling = JsonNumberHandling.AllowReadingFromString,
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
    };

    static readonly JsonDocumentOptions Strict = new() { AllowDuplicateProperties = false };

    /// <summary>Sends a request to the server. The button that the player pressed stays locked until the response arrives.</summary>
    /// <param name="answered">Called once with the response, or with null if there was none or the server refused.</param>
    /// <param name="asker">
    /// The component that needs the response. If it is destroyed, the callback isn't called. Without one, the request lasts as long as the
    /// game.
    /// </param>
    public void SendRequest<TAnswer>(RestRequest<TAnswer> request, Action<TAnswer?> answered, Component? asker = null) where TAnswer : class
    {
        var steps = (asker ?? game).Run(Request(request, (answer, _) => answered(answer)));
        game.Host.CurrentAction?.Await(steps);
    }

    /// <summary>Returns the steps of a request. Unlike SendRequest, this also tells the callback why a request failed.</summary>
    /// <param name="nonce">A nonce from <see cref="GetNonce"/>, for a request that may be sent again.</param>
    public IEnumerator<Wait> Request<TAnswer>(RestRequest<TAnswer> request, Action<TAnswer?, WebRequestInfo> answered, string? nonce = null)
        where TAnswer : class
    {
        var call = RestAttribute.Of(request.GetType());
        var url = RestAttribute.GetAddress(call.Path, game.runTimeInfoHandler.gameCode);
        var values = request.GetValues().Select(static pair => KeyValuePair.Create(pair.Key, RequestValue.Write(pair.Value)));
        return call is PostAttribute
            ? Request(WEB_REQUEST_TYPE.POST, url, call.Name, Hear, form: values, nonce: nonce)
            : Request(WEB_REQUEST_TYPE.GET, AddQuery(url, values.Select(static pair => (pair.Key, pair.Value))),
                call.Name, Hear, nonce: nonce);

        void Hear(WebRequestInfo reply)
        {
            var (answer, refusal) = reply.isSuccess ? Read<TAnswer>(call.Name, reply.callBackData) : default;
            answered(answer, refusal is null ? reply : reply with { Refusal = refusal });
        }
    }

    static (TAnswer? Answer, string? Refusal) Read<TAnswer>(string name, byte[] body) where TAnswer : class
    {
        try
        {
            using var answer = JsonDocument.Parse(body, Strict);
            if (typeof(TAnswer).IsAssignableTo(typeof(RestAnswer))
                && answer.Deserialize<Refusal>(AnswerFormat) is { status: not RestAnswer.Success } refusal)
                return (null, refusal.errorDescription);
            return (answer.Deserialize<TAnswer>(AnswerFormat), null);
        }
        catch (JsonException error)
        {
            Log.Warning($"The response to \"{name}\" can't be read: {error.Message}");
            return default;
        }
    }

    sealed record Refusal(string status = "", string errorDescription = "");

    sealed class AnyText : JsonConverter<string>
    {
        public override string? Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
        {
            if (reader.TokenType == JsonTokenType.String) return reader.GetString();
            using var value = JsonDocument.ParseValue(ref reader);
            return value.RootElement.GetRawText();
        }

        public override string ReadAsPropertyName(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
            reader.GetString()!;

        public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) => writer.WriteStringValue(value);
    }

    sealed class AnyFlag : JsonConverter<bool>
    {
        public override bool Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) => reader.TokenType switch
        {
            JsonTokenType.True => true,
            JsonTokenType.False => false,
            JsonTokenType.Number => reader.GetDouble() != 0,
            JsonTokenType.String =>
                RequestValue.Read(reader.GetString()!, typeof(bool)) as bool? ?? throw new JsonException("The value isn't a boolean."),
            _ => throw new JsonException("The value isn't a boolean."),
        };

        public override void Write(Utf8JsonWriter writer, bool value, JsonSerializerOptions options) => writer.WriteBooleanValue(value);
    }
}
