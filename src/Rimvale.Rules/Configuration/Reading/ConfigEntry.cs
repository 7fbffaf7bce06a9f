using System.Globalization;
using System.Numerics;
using System.Text.Json;

namespace Rimvale.Rules;

/// <summary>
/// One object of the configuration file: an entity, or a row of one of its tables. Every value is written as text, and each
/// reader says how strict it is about it:
/// <list type="bullet">
/// <item><c>Required</c>: the key must be there and convert.</item>
/// <item><c>Optional</c>: as required, but the key may be left out.</item>
/// <item><c>Defaulted</c>: left out, empty or no text gives the default; any other text must convert.</item>
/// <item><c>Lenient</c>: the key must be there; whatever does not convert gives the default.</item>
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

    /// <summary>The root object of a file.</summary>
    internal static ConfigEntry Parse(string text, string fileName)
    {
        try
        {
            var root = new ConfigEntry(JsonElement.Parse(text), fileName);
            return root.IsObject ? root : throw root.Error("must be an object");
        }
        catch (JsonException problem)
        {
            throw new ConfigurationException(fileName, "", "", "is no valid JSON. " + problem.Message, problem);
        }
    }

    /// <summary>The entry under a name of its own, from which the places inside it are counted.</summary>
    internal ConfigEntry Named(string group, string entity) => new(_json, group, entity);

    public bool IsObject => _json.ValueKind == JsonValueKind.Object;

    public bool Has(string key) => _json.TryGetProperty(key, out _);

    /// <summary>Whether the key is there with a value other than null.</summary>
    public bool HasValue(string key) => Has(key) && !IsNull(key);

    /// <summary>Whether the key, which must be there, holds null.</summary>
    public bool IsNull(string key) => Present(key).ValueKind == JsonValueKind.Null;

    public string Required(string key) => Plain(Present(key)) ?? throw Error(key, "must be a text or a number");

    public T Required<T>(string key) where T : struct, INumber<T> => Number<T>(key, Required(key));

    public string? Optional(string key) => Has(key) ? Required(key) : null;

    public string Optional(string key, string fallback) => Optional(key) ?? fallback;

    public T Optional<T>(string key, T fallback) where T : struct, INumber<T> => Has(key) ? Required<T>(key) : fallback;

    /// <summary>As optional, and null counts as left out.</summary>
    public T NullOptional<T>(string key, T fallback) where T : struct, INumber<T> => HasValue(key) ? Required<T>(key) : fallback;

    public string Defaulted(string key, string fallback) =>
        _json.TryGetProperty(key, out var value) && value.ValueKind == JsonValueKind.String && value.GetString() is { Length: > 0 } text
            ? text
            : fallback;

    public T Defaulted<T>(string key, T fallback) where T : struct, INumber<T> =>
        Defaulted(key, "") is { Length: > 0 } text ? Number<T>(key, text) : fallback;

    /// <summary>A switch is off for "0" alone.</summary>
    public bool Defaulted(string key, bool fallback) => Defaulted(key, fallback ? "1" : "0") != "0";

    public T Lenient<T>(string key, T fallback) where T : struct, INumber<T> => NumberOr(Text(key), fallback);

    /// <summary>The key must be there; anything but a text reads as none.</summary>
    public string? Text(string key) => Present(key) is { ValueKind: JsonValueKind.String } value ? value.GetString() : null;

    /// <summary>A comma list; null or an empty text gives an empty list.</summary>
    public List<string> List(string key) => Present(key) switch
    {
        { ValueKind: JsonValueKind.Null } => [],
        { ValueKind: JsonValueKind.String } value => value.GetString() is { Length: > 0 } text ? [.. text.Split(',')] : [],
        _ => throw Error(key, "must be a text"),
    };

    /// <summary>Whether the key, which must be there, holds a list.</summary>
    public bool HasList(string key) => Present(key).ValueKind == JsonValueKind.Array;

    /// <summary>The rows of a table; the key must be there and hold a list of objects.</summary>
    public IEnumerable<ConfigEntry> Rows(string key) => Member(key).Rows();

    /// <summary>As <see cref="Rows(string)"/>, but null, or anything else that is no list, stands for no rows.</summary>
    public IEnumerable<ConfigEntry> RowsIfAny(string key) => HasList(key) ? Rows(key) : [];

    /// <summary>As <see cref="Rows(string)"/>, but a row may be no object.</summary>
    public IEnumerable<ConfigEntry> LooseRows(string key) => Member(key).Elements();

    /// <summary>As <see cref="RowsIfAny"/>, and a row may be no object.</summary>
    public IEnumerable<ConfigEntry> LooseRowsIfAny(string key) => HasList(key) ? LooseRows(key) : [];

    /// <summary>A list of tables, each a list of rows itself.</summary>
    public IEnumerable<IEnumerable<ConfigEntry>> Tables(string key) => LooseRows(key).Select(static table => table.Rows());

    /// <summary>A list of plain texts.</summary>
    public IEnumerable<string> Texts(string key) =>
        LooseRows(key).Select(static element => Plain(element._json) ?? throw element.Error("must be a text"));

    /// <summary>The members in file order, each value as text: "" where it is neither text nor number.</summary>
    public IEnumerable<(string Key, string Value)> Members()
    {
        foreach (var member in _json.EnumerateObject())
            yield return (member.Name, Plain(member.Value) ?? "");
    }

    /// <summary>A required comma list that has at least so many entries.</summary>
    public string[] Entries(string key, int count) =>
        Required(key).Split(',') is var entries && entries.Length >= count ? entries : throw Error(key, $"must have {count} entries");

    /// <summary>Converts a part of the key's value strictly.</summary>
    public T Number<T>(string key, string text) where T : struct, INumber<T> =>
        TryNumber<T>(text, out var number)
            ? number
            : throw Error(key, $"\"{text}\" is no {(IsWhole<T>() ? "whole number" : "number")} that fits");

    /// <summary>Converts a comma list strictly.</summary>
    public T[] Numbers<T>(string key, string text) where T : struct, INumber<T>
    {
        var entry = this;
        return [.. text.Split(',').Select(piece => entry.Number<T>(key, piece))];
    }

    /// <summary>The item part of a qualified code, which must have one: "oc6-o22" gives "o22".</summary>
    public string ItemPart(string key, string code) =>
        code.Split('-') is [_, var item, ..] ? item : throw Error(key, $"\"{code}\" is no code of the form category-item");

    /// <summary>Runs a conversion that has rules of its own, and names the key when it fails.</summary>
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

    /// <summary>The number that a text holds, or the default.</summary>
    internal static T NumberOr<T>(string? text, T fallback) where T : struct, INumber<T> =>
        TryNumber<T>(text, out var number) ? number : fallback;

    /// <summary>Numbers are written alike whatever the language of the device.</summary>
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

    /// <summary>An object inside this one.</summary>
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
