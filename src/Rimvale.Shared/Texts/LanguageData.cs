using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Shared;

/// <summary>
/// A file with the texts of one language. Those that ship with the game pair each key with its text in "Texts"; those that are downloaded have
/// two lists of the same order, "Keys" and "Values".
/// </summary>
public sealed record LanguageData
{
    public string Language { get; set; } = "";

    public Dictionary<string, string> Texts { get; set; } = [];

    [JsonPropertyName("Keys")]
    public List<string> KeyList { get; set; } = [];

    [JsonPropertyName("Values")]
    public List<string> ValueList { get; set; } = [];

    /// <summary>Reads a file.</summary>
    /// <exception cref="JsonException">It is damaged or has no texts.</exception>
    public static LanguageData Read(ReadOnlySpan<byte> file)
    {
        var data = JsonSerializer.Deserialize(file, LanguageFormat.Default.LanguageData)
            ?? throw new JsonException("There is no language.");
        if (data.Texts.Values.Concat(data.KeyList).Concat(data.ValueList).Contains(null!)) throw new JsonException("A text is missing.");
        return data.ToTexts().Count > 0 ? data : throw new JsonException("There are no texts.");
    }

    /// <summary>All texts by their keys. Where a key stands twice, the first one counts.</summary>
    public Dictionary<string, string> ToTexts()
    {
        var texts = new Dictionary<string, string>(Texts);
        foreach (var (key, text) in KeyList.Zip(ValueList)) texts.TryAdd(key, text);
        return texts;
    }
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true)]
[JsonSerializable(typeof(LanguageData))]
sealed partial class LanguageFormat : JsonSerializerContext;
