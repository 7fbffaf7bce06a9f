using System.Globalization;
using System.Numerics;
using System.Text.Json;

namespace Rimvale.Rules;

/// <summary>
/// An object in the configuration file: an entity, or a row of one of its tables. All values are written as text. The methods that read
/// them differ in what they accept:
/// <list type="bullet">
/// <item><c>Required</c>: the key must exist, and its value must be valid.</item>
/// <item><c>Optional</c>: the key may be missing. Otherwise its value must be valid.</item>
/// <item><c>Defaulted</c>: a missing, empty or non-text value gives the default. Any other text must be valid.</item>
/// <item><c>Lenient</c>: the key must exist. An invalid value gives the default.</item>
/// </list>
/// </summary>
readonly struct ConfigEntry
{
    readonly JsonElement _json;
    readonly string _group;
    readonly string _entity;
    readonly string _place;

    internal ConfigEntry(JsonElement json, string group, string entity = "", string place = "") =>
        (_json, _group, _entity, _place) = (json, group, entity, place);

    /// <summary>Parses the text of a file, and returns its root object.</summary>
    internal static ConfigEntry Parse(string text, string fileName)
    {
        try
        {
            var root = new ConfigEntry(JsonElement.Parse(text), fileName);
            return root.IsObject ? root : throw root.Error("must be an object");
        }
        catch (JsonException problem)
        {
            throw new ConfigurationException(fileName, "", "", "isn't valid JSON. " + problem.Message, problem);
        }
    }

    /// <summary>
    /// Returns the same entry with a group and an entity name for error messages. In these messages, the paths of keys then start at this
    /// entry.
    /// </summary>
    internal ConfigEntry Named(string group, string entity) => new(_json, group, entity);

    public bool IsObject => _json.ValueKind == JsonValueKind.Object;

    public bool Has(string key) => _json.TryGetProperty(key, out _);

    /// <summary>Whether the key exists with a value other than null.</summary>
    public bool HasValue(string key) => Has(key) && !IsNull(key);

    /// <summary>Whether the value of the key is null. The key must exist.</summary>
    public bool IsNull(string key) => Present(key).ValueKind == JsonValueKind.Null;

    public string Required(string key) => Plain(Present(key)) ?? throw Error(key, "must be a text or a number");

    public T Required<T>(string key) where T : struct, INumber<T> => Number<T>(key, Required(key));

    public string? Optional(string key) => Has(key) ? Required(key) : null;

    public string Optional(string key, string fallback) => Optional(key) ?? fallback;

    public T Optional<T>(string key, T fallback) where T : struct, INumber<T> => Has(key) ? Required<T>(key) : fallback;

    /// <summary>Like Optional, but null also counts as missing.</summary>
    public T NullOptional<T>(string key, T fallback) where T : struct, INumber<T> => HasValue(key) ? Required<T>(key) : fallback;

    public string Defaulted(string key, string fallback) =>
        _json.TryGetProperty(key, out var value) && value.ValueKind == JsonValueKind.String && value.GetString() is { Length: > 0 } text
            ? text
            : fallback;

    public T Defaulted<T>(string key, T fallback) where T : struct, INumber<T> =>
        Defaulted(key, "") is { Length: > 0 } text ? Number<T>(key, text) : fallback;

    /// <summary>Returns whether a switch is on. Any text except "0" means on. Without a text, the default applies.</summary>
    public bool Defaulted(string key, bool fallback) => Defaulted(key, fallback ? "1" : "0") != "0";

    public T Lenient<T>(string key, T fallback) where T : struct, INumber<T> => NumberOr(Text(key), fallback);

    /// <summary>Returns the text of the key, which must exist, or null if the value isn't text.</summary>
    public string? Text(string key) => Present(key) is { ValueKind: JsonValueKind.String } value ? value.GetString() : null;

    /// <summary>Returns the entries of a list that is separated by commas. Null or an empty text is an empty list.</summary>
    public List<string> List(string key) => Present(key) switch
    {
        { ValueKind: JsonValueKind.Null } => [],
        { ValueKind: JsonValueKind.String } value => value.GetString() is { Length: > 0 } text ? [.. text.Split(',')] : [],
        _ => throw Error(key, "must be a text"),
    };

    /// <summary>Whether the value of the key is a list. The key must exist.</summary>
    public bool HasList(string key) => Present(key).ValueKind == JsonValueKind.Array;

    /// <summary>Returns the rows of a table. The key must exist, and its value must be a list of objects.</summary>
    public IEnumerable<ConfigEntry> Rows(string key) => Member(key).Rows();

    /// <summary>Like <see cref="Rows(string)"/>, but returns no rows if the value isn't a list.</summary>
    public IEnumerable<ConfigEntry> RowsIfAny(string key) => HasList(key) ? Rows(key) : [];

    /// <summary>Like <see cref="Rows(string)"/>, but the rows needn't be objects.</summary>
    public IEnumerable<ConfigEntry> LooseRows(string key) => Member(key).Elements();

    /// <summary>Like <see cref="RowsIfAny"/>, but the rows needn't be objects.</summary>
    public IEnumerable<ConfigEntry> LooseRowsIfAny(string key) => HasList(key) ? LooseRows(key) : [];

    /// <summary>Returns a list of tables, each of which is a list of rows.</summary>
    public IEnumerable<IEnumerable<ConfigEntry>> Tables(string key) => LooseRows(key).Select(static table => table.Rows());

    /// <summary>Returns the texts in a list. Numbers count as texts.</summary>
    public IEnumerable<string> Texts(string key) =>
        LooseRows(key).Select(static element => Plain(element._json) ?? throw element.Error("must be a text"));

    /// <summary>
    /// Returns all keys with their values as text, in the order of the file. Values that are neither text nor numbers become "".
    /// </summary>
    public IEnumerable<(string Key, string Value)> Members()
    {
        foreach (var member in _json.EnumerateObject())
            yield return (member.Name, Plain(member.Value) ?? "");
    }

    /// <summary>
    /// Returns the entries of a required list that is separated by commas. The list must have at least <c>count</c> entries.
    /// </summary>
    public string[] Entries(string key, int count) =>
        Required(key).Split(',') is var entries && entries.Length >= count ? entries : throw Error(key, $"must have {count} entries");

    /// <summary>Converts a part of the key's value to a number. Throws if the text isn't a valid number.</summary>
    public T Number<T>(string key, string text) where T : struct, INumber<T> =>
        TryNumber<T>(text, out var number)
            ? number
            : throw Error(key, $"\"{text}\" isn't a valid {(IsWhole<T>() ? "whole number" : "number")}");

    /// <summary>Converts a list that is separated by commas to numbers. Throws if any entry isn't a valid number.</summary>
    public T[] Numbers<T>(string key, string text) where T : struct, INumber<T>
    {
        var entry = this;
        return [.. text.Split(',').Select(piece => entry.Number<T>(key, piece))];
    }

    /// <summary>Returns the item of a qualified code: "o22" for "oc6-o22". Throws if the code has no category.</summary>
    public string ItemPart(string key, string code) =>
        code.Split('-') is [_, var item, ..] ? item : throw Error(key, $"\"{code}\" isn't a code of the form category-item");

    /// <summary>
    /// Runs a conversion of the key's value. If the conversion throws a <see cref="FormatException"/>, adds the location of the key to the
    /// error.
    /// </summary>
    public T Converted<T>(string key, Func<T> convert)
    {
        try
        {
            return convert();
        }
        catch (FormatException problem)
        {
            throw Error(key, problem.Message, problem);
        }
    }

    public ConfigurationException Error(string key, string problem, Exception? cause = null) =>
        new(_group, _entity, PlaceOf(key), problem, cause);

    /// <summary>Returns the number in a text, or the default if there is none.</summary>
    internal static T NumberOr<T>(string? text, T fallback) where T : struct, INumber<T> =>
        TryNumber<T>(text, out var number) ? number : fallback;

    /// <summary>Parses a number in the same way on all devices, whatever their language is.</summary>
    internal static bool TryNumber<T>(string? text, out T number) where T : struct, INumber<T> =>
        T.TryParse(text, IsWhole<T>() ? NumberStyles.Integer : NumberStyles.Float, CultureInfo.InvariantCulture, out number)
        && T.IsFinite(number);

    static bool IsWhole<T>() => typeof(T) != typeof(float) && typeof(T) != typeof(double);

    JsonElement Present(string key) => _json.TryGetProperty(key, out var value) ? value : throw Error(key, "is missing");

    static string? Plain(JsonElement value) => value.ValueKind switch
    {
        JsonValueKind.String => value.GetString(),
        JsonValueKind.Number => value.GetRawText(),
        _ => null,
    };

    string PlaceOf(string key) => _place == "" ? key : $"{_place}.{key}";

    /// <summary>Returns the object under a key.</summary>
    public ConfigEntry Object(string key) => Member(key) is { IsObject: true } member ? member : throw Error(key, "must be an object");

    ConfigEntry Member(string key) => new(Present(key), _group, _entity, PlaceOf(key));

    IEnumerable<ConfigEntry> Rows() => Elements().Select(static row => row.IsObject ? row : throw row.Error("must be an object"));

    IEnumerable<ConfigEntry> Elements()
    {
        var (group, entity, place) = (_group, _entity, _place);
        return _json.ValueKind == JsonValueKind.Array
            ? _json.EnumerateArray().Select((element, index) => new ConfigEntry(element, group, entity, $"{place}[{index}]"))
            : throw Error("must be a list");
    }

    ConfigurationException Error(string problem) => new(_group, _entity, _place, problem);
}
