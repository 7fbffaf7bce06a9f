using System.Collections;
using System.Globalization;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Rules;

/// <summary>
/// The text form in which the values of all requests are sent. Values can be texts, numbers, booleans, enums, and records, which are
/// written as JSON in Base64. Lists of these are possible too. Their entries are joined by ",".
/// </summary>
public static class RequestValue
{
    const char Separator = ',';

    /// <summary>Precedes a separator or a backslash that belongs to an entry.</summary>
    const char Escape = '\\';

    static readonly Type[] Single = [typeof(string), typeof(bool), typeof(int), typeof(long), typeof(float), typeof(double)];

    /// <summary>Rejects records with a null value where the record doesn't allow it, or with a null entry in a list.</summary>
    static readonly JsonSerializerOptions RecordFormat = new()
    {
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { RefuseEmptyEntries } },
    };

    /// <summary>Whether a value of this type can be written as text and read again.</summary>
    public static bool CanBeSent(Type type) =>
        IsSingle(Nullable.GetUnderlyingType(type) ?? type) || FindEntry(type) is { } entry && IsSingle(entry);

    public static string Write(object value) => value switch
    {
        string text => text,
        bool flag => flag ? "1" : "0",
        // Convert the enum to a number first. The enum's text for a negative value would depend on the machine's language.
        Enum number => Convert.ToInt64(number, CultureInfo.InvariantCulture).ToString(CultureInfo.InvariantCulture),
        IList list => WriteList(list),
        IConvertible number => number.ToString(CultureInfo.InvariantCulture),
        _ => Convert.ToBase64String(JsonSerializer.SerializeToUtf8Bytes(value, value.GetType())),
    };

    /// <returns>The value, or null if the text doesn't contain a valid one.</returns>
    public static object? Read(string text, Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string)) return text;
        if (type == typeof(bool)) return text is "1" ? true : text is "0" ? false : bool.TryParse(text, out var flag) ? flag : null;
        if (type.IsEnum) return Enum.TryParse(type, text, out var known) && Enum.IsDefined(type, known) ? known : null;
        if (FindEntry(type) is { } entry) return ReadList(text, entry);
        try
        {
            return IsRecord(type)
                ? JsonSerializer.Deserialize(Convert.FromBase64String(text), type, RecordFormat)
                : Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        }
        catch (Exception error) when (error is FormatException or OverflowException or JsonException)
        {
            return null;
        }
    }

    static bool IsSingle(Type type) => type.IsEnum || Single.Contains(type) || IsRecord(type);

    /// <summary>Whether a type is a record. Of the classes that requests contain, only records and strings implement IEquatable.</summary>
    static bool IsRecord(Type type) =>
        type.IsClass && type != typeof(string) && type.IsAssignableTo(typeof(IEquatable<>).MakeGenericType(type));

    static void RefuseEmptyEntries(JsonTypeInfo type)
    {
        if (type.Kind != JsonTypeInfoKind.Enumerable) return;
        type.OnDeserialized = static list =>
        {
            if (((IEnumerable)list).Cast<object?>().Contains(null)) throw new JsonException("An entry is missing.");
        };
    }

    /// <summary>Returns the type of a list's entries, or null if the type isn't a list.</summary>
    static Type? FindEntry(Type type) =>
        type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0] : null;

    static string WriteList(IList list)
    {
        var text = string.Join(Separator, list.Cast<object>().Select(static entry =>
            Write(entry).Replace($"{Escape}", $"{Escape}{Escape}", StringComparison.Ordinal)
                .Replace($"{Separator}", $"{Escape}{Separator}", StringComparison.Ordinal)));
        // A list with one empty text must differ from an empty list.
        return text is "" && list.Count > 0 ? $"{Escape}" : text;
    }

    static IList? ReadList(string text, Type entry)
    {
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(entry))!;
        foreach (var part in Split(text))
        {
            if (Read(part, entry) is not { } value) return null;
            list.Add(value);
        }
        return list;
    }

    static IEnumerable<string> Split(string text)
    {
        if (text is "") yield break;
        var entry = new StringBuilder();
        for (var at = 0; at < text.Length; at++)
        {
            if (text[at] == Separator)
            {
                yield return entry.ToString();
                entry.Clear();
            }
            else if (text[at] != Escape || ++at < text.Length)
            {
                entry.Append(text[at]);
            }
        }
        yield return entry.ToString();
    }
}
