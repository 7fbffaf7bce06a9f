using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Server;

/// <summary>The response to a request.</summary>
sealed record Answer(byte[] Body, string ContentType)
{
    static readonly JsonSerializerOptions Format = new()
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    public static Answer Json(object value) => Json(JsonSerializer.SerializeToUtf8Bytes(value, Format));

    public static Answer Json(byte[] body) => new(body, "application/json");

    /// <summary>Writes a value as JSON text. Some responses contain such texts within their JSON.</summary>
    public static string JsonText(object value) => JsonSerializer.Serialize(value, Format);
}
