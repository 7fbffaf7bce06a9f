using System.Collections.Concurrent;
using System.Reflection;

namespace Rimvale.Rules;

/// <summary>
/// A request from a game to its server, defined once for both. The parameters of the record's constructor are sent under their own names,
/// in the form of <see cref="RequestValue"/>. Null values are left out.
/// </summary>
public abstract record ServerRequest
{
    static readonly ConcurrentDictionary<Type, Func<ServerRequest, IEnumerable<(KeyValuePair<string, object> Value, Version? Since)>>>
        Readers = [];

    /// <summary>Returns the values with their names, in the order of the constructor's parameters.</summary>
    /// <param name="server">The server's version. Values that it doesn't know yet are left out.</param>
    public IEnumerable<KeyValuePair<string, object>> GetValues(Version? server = null) =>
        from pair in Readers.GetOrAdd(GetType(), MakeReader)(this)
        where server is null || pair.Since is null || pair.Since <= server
        select pair.Value;

    /// <summary>Returns the type of the response to a type of request.</summary>
    public static Type GetAnswerType(Type request) =>
        request.BaseType is { IsGenericType: true } known ? known.GetGenericArguments()[0] : GetAnswerType(request.BaseType!);

    /// <summary>Returns the constructor that creates a request of this type from its values.</summary>
    public static ConstructorInfo GetConstructor(Type request) => request.GetConstructors()[0];

    static Func<ServerRequest, IEnumerable<(KeyValuePair<string, object>, Version?)>> MakeReader(Type type)
    {
        (PropertyInfo Property, Version? Since)[] values =
        [
            .. from parameter in GetConstructor(type).GetParameters()
               let property = type.GetProperty(parameter.Name!)!
               select (property, SinceAttribute.Of(property)),
        ];
        return request =>
            from known in values
            let value = known.Property.GetValue(request)
            where value is not null
            select (KeyValuePair.Create(known.Property.Name, value), known.Since);
    }
}

/// <summary>
/// Marks a value that was added later to a request, a response or the session, with the first version that knows it. A game leaves the
/// value out when its server is older, because that server would refuse the whole query.
/// </summary>
[AttributeUsage(AttributeTargets.Parameter | AttributeTargets.Property)]
public sealed class SinceAttribute(string version) : Attribute
{
    public Version Version { get; } = Version.Parse(version);

    /// <summary>
    /// Returns the first version that knows a record's property, or null if all do. The attribute can also be on the parameter of the
    /// record's constructor that declares the property.
    /// </summary>
    public static Version? Of(PropertyInfo property) =>
        (property.GetCustomAttribute<SinceAttribute>()
            ?? property.DeclaringType!.GetConstructors().SelectMany(static made => made.GetParameters())
                .FirstOrDefault(parameter => parameter.Name == property.Name)?.GetCustomAttribute<SinceAttribute>())?.Version;
}
