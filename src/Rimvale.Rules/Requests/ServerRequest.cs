using System.Collections.Concurrent;
using System.Reflection;

namespace Rimvale.Rules;

/// <summary>
/// What a game asks of the server, written once for both. The parameters of the record's constructor are what travels, under their own names, as
/// <see cref="RequestValue"/> writes them. What is null stays at home.
/// </summary>
public abstract record ServerRequest
{
    static readonly ConcurrentDictionary<Type, Func<ServerRequest, IEnumerable<(KeyValuePair<string, object> Value, Version? Since)>>>
        Readers = [];

    /// <summary>The values by name, in order.</summary>
    /// <param name="server">The server's version. Values that it doesn't know yet are left out.</param>
    public IEnumerable<KeyValuePair<string, object>> GetValues(Version? server = null) =>
        from pair in Readers.GetOrAdd(GetType(), MakeReader)(this)
        where server is null || pair.Since is null || pair.Since <= server
        select pair.Value;

    /// <summary>The record that answers a request of this type.</summary>
    public static Type GetAnswerType(Type request) =>
        request.BaseType is { IsGenericType: true } known ? known.GetGenericArguments()[0] : GetAnswerType(request.BaseType!);

    /// <summary>What makes a request of this type out of its values.</summary>
    public static ConstructorInfo GetConstructor(Type request) => request.GetConstructors()[0];

    static Func<ServerRequest, IEnumerable<(KeyValuePair<string, object>, Version?)>> MakeReader(Type type)
    {
        (PropertyInfo Property, Version? Since)[] values =
        [
            .. GetConstructor(type).GetParameters()
                .Select(parameter => (type.GetProperty(parameter.Name!)!, parameter.GetCustomAttribute<SinceAttribute>()?.Version)),
        ];
        return request =>
            from known in values
            let value = known.Property.GetValue(request)
            where value is not null
            select (KeyValuePair.Create(known.Property.Name, value), known.Since);
    }
}

/// <summary>
/// Marks what a request, an answer or a part of the session got later, with the first version that knows it. Games leave it out when they
/// play on an older server, which would refuse the whole query.
/// </summary>
[AttributeUsage(AttributeTargets.Parameter | AttributeTargets.Property)]
public sealed class SinceAttribute(string version) : Attribute
{
    public Version Version { get; } = Version.Parse(version);
}
