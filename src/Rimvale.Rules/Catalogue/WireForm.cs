/*
 * Turns configuration values into the text that games download, and finds which properties and
 * constant keys of a type belong there. MembersOf and ConstantsOf read attributes by reflection
 * and keep the result for each type, so later calls skip that work. Text picks the form by the
 * value's runtime type and calls itself for the items of a list.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;

namespace Rimvale.Rules.Catalogue;

/// <summary>The text form of all values in the configuration that games download.</summary>
static class WireForm
{
    static readonly ConcurrentDictionary<Type, (PropertyInfo Property, WireAttribute Wire)[]> Members = new();

    static readonly ConcurrentDictionary<Type, (string Key, string Text)[]> Constants = new();

    /// <summary>Returns the keys that have the same text in every entry of this type, with their texts.</summary>
    public static (string Key, string Text)[] ConstantsOf(Type type) => Constants.GetOrAdd(type, static type =>
        [.. from always in type.GetCustomAttributes<AlwaysAttribute>() from key in always.Keys select (key, always.Text)]);

    /// <summary>
    /// A property with several Wire attributes gives one pair for each, and a property without any
    /// is left out. The pairs keep the order of InOrder.
    /// </summary>
    public static (PropertyInfo Property, WireAttribute Wire)[] MembersOf(Type type) => Members.GetOrAdd(type, static type =>
        [.. from property in InOrder(type) from wire in property.GetCustomAttributes<WireAttribute>() select (property, wire)]);

    /// <summary>Returns the properties in the order of the source code, those of the base record first.</summary>
    public static IEnumerable<PropertyInfo> InOrder(Type type) =>
        from property in type.GetProperties()
        where property.GetIndexParameters().Length == 0
        orderby Depth(property.DeclaringType), property.MetadataToken
        select property;

    /// <summary>
    /// Counts the type and its base types: object is 1, a record directly below it 2, a record
    /// derived from that 3. Sorting by this puts inherited properties first.
    /// </summary>
    static int Depth(Type? type) => type is null ? 0 : 1 + Depth(type.BaseType);

    /// <summary>
    /// The order of the cases matters. A string is also a sequence of characters, so it must come
    /// before IEnumerable, and enums, dates and durations must come before IFormattable to get
    /// their own forms. Only links to coded entries depend on bare, which is passed on to list
    /// items.
    /// </summary>
    public static string Text(object value, bool bare) => value switch
    {
        string text => text,
        bool on => on ? "1" : "0",
        Enum member => member.ToString("d"),
        TimeSpan time => Number((decimal)time.TotalSeconds),
        DateTimeOffset time => time.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture),
        DateOnly day => string.Create(CultureInfo.InvariantCulture, $"{day.Day},{day.Month},{day.Year}"),
        decimal number => Number(number),
        Ref mention => mention.Linked switch
        {
            Coded entry => bare ? entry.Code : entry.QualifiedCode,
            _ => mention.Id,
        },
        IEnumerable list => string.Join(',', from object item in list select Text(item, bare)),
        IFormattable number => number.ToString(null, CultureInfo.InvariantCulture),
        _ => value.ToString() ?? "",
    };

    /// <summary>
    /// Rounds to six decimal places and drops trailing zeros, so 1.50 becomes "1.5".
    /// </summary>
    public static string Number(decimal number) => number.ToString("0.######", CultureInfo.InvariantCulture);
}
