using System.Collections;
using System.Globalization;
using System.Text;

namespace Rimvale.Rules;

/// <summary>
/// How the values of requests travel: each is a text, whatever kind of request it belongs to. There are texts, numbers, booleans and enums, and lists of
/// these, whose entries are joined by ",".
/// </summary>
public static class RequestValue
{
    const char Separator = ',';

    /// <summary>Stands before a sign that belongs to an entry.</summary>
    const char Escape = '\\';

    static readonly Type[] Single = [typeof(string), typeof(bool), typeof(int), typeof(long), typeof(float), typeof(double)];

    /// <summary>Whether a value of this type can be written and read again.</summary>
    public static bool Travels(Type type) => IsSingle(Nullable.GetUnderlyingType(type) ?? type) || FindEntry(type) is { } entry && IsSingle(entry);

    public static string Write(object value) => value switch
    {
        string text => text,
        bool flag => flag ? "1" : "0",
        Enum number => number.ToString("D"),
        IList list => WriteList(list),
        _ => Convert.ToString(value, CultureInfo.InvariantCulture)!,
    };

    /// <returns>Nothing when the text tells of no such value.</returns>
    public static object? Read(string text, Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string)) return text;
        if (type == typeof(bool)) return text is "1" ? true : text is "0" ? false : bool.TryParse(text, out var flag) ? flag : null;
        if (type.IsEnum) return Enum.TryParse(type, text, out var known) && Enum.IsDefined(type, known) ? known : null;
        if (FindEntry(type) is { } entry) return ReadList(text, entry);
        try
        {
            return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        }
        catch (Exception error) when (error is FormatException or OverflowException)
        {
            return null;
        }
    }

    static bool IsSingle(Type type) => type.IsEnum || Single.Contains(type);

    /// <summary>What a list holds.</summary>
    static Type? FindEntry(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0] : null;

    static string WriteList(IList list)
    {
        var text = string.Join(Separator, list.Cast<object>().Select(static entry =>
            Write(entry).Replace($"{Escape}", $"{Escape}{Escape}", StringComparison.Ordinal).Replace($"{Separator}", $"{Escape}{Separator}", StringComparison.Ordinal)));
        // An empty text alone isn't an empty list.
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
