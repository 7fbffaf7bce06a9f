using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Shared;

/// <summary>
/// A file with the texts of one language. Files that ship with the game map keys to texts in "Texts". Downloaded files have two lists in
/// the same order instead: "Keys" and "Values".
/// </summary>
public sealed record LanguageData
{
    public string Language { get; set; } = "";

    public Dictionary<string, string> Texts { get; set; } = [];

    [JsonPropertyName("Keys")]
    public List<string> KeyList { get; set; } = [];

    [JsonPropertyName("Values")]
    public List<string> ValueList { get; set; } = [];

    /// <summary>Parses a language file.</summary>
    /// <exception cref="JsonException">The file is damaged or has no texts.</exception>
    public static LanguageData Read(ReadOnlySpan<byte> file)
    {
        var data = JsonSerializer.Deserialize(file, LanguageFormat.Default.LanguageData)
            ?? throw new JsonException("The file contains no language.");
        if (data.Texts.Values.Concat(data.KeyList).Concat(data.ValueList).Contains(null!)) throw new JsonException("A text is missing.");
        return data.ToTexts().Count > 0 ? data : throw new JsonException("The file contains no texts.");
    }

    /// <summary>Returns all texts by key. If a key occurs more than once in the lists, its first text counts.</summary>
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
