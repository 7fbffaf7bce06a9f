using System.Text.Json;

namespace Rimvale.Server;

/// <summary>Some parts of answers are JSON within a text.</summary>
static class JsonText
{
    public static string Write(object value) => JsonSerializer.Serialize(value);
}
