using System.Collections;
using System.Reflection;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>
/// The list of a record's properties, with which a query asks the game-state server for the whole record, such as "deck{deck,deck_id}".
/// </summary>
public static class RecordQuestion
{
    /// <summary>Returns the names of a record's properties, including those of nested records.</summary>
    /// <param name="server">The server's version. Properties that it doesn't know yet are left out.</param>
    public static string For(Type record, Version? server = null) => string.Join(',',
        from part in GetParts(record)
        where server is null || !(SinceAttribute.Of(part) > server)
        select FindRecord(part.PropertyType) is { } inner ? $"{part.Name}{{{For(inner, server)}}}" : part.Name);

    /// <summary>
    /// Returns the first property, also of nested records, that <see cref="For"/> leaves out for a server of this version, or null.
    /// </summary>
    public static PropertyInfo? FindUnknown(Type record, Version server) => GetParts(record)
        .Select(part => SinceAttribute.Of(part) > server ? part
            : FindRecord(part.PropertyType) is { } inner ? FindUnknown(inner, server)
            : null)
        .FirstOrDefault(static part => part is not null);

    /// <summary>Returns the properties of a record that are sent.</summary>
    public static IEnumerable<PropertyInfo> GetParts(Type record) =>
        record.GetProperties(BindingFlags.Instance | BindingFlags.Public)
            .Where(static part => part.GetCustomAttribute<JsonIgnoreAttribute>() is null);

    static Type? FindRecord(Type type)
    {
        if (type.IsAssignableTo(typeof(IList)) && type.IsGenericType) type = type.GetGenericArguments()[0];
        return type.IsClass && type != typeof(string) ? type : null;
    }
}
