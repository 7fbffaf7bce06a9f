using System.Collections.Concurrent;
using System.Reflection;

namespace Rimvale.Rules;

/// <summary>
/// What a game asks of the server, written once for both. The parameters of the record's constructor are what travels, under their own names, as
/// <see cref="RequestValue"/> writes them. What is null stays at home.
/// </summary>
public abstract record ServerRequest
{
    static readonly ConcurrentDictionary<Type, Func<ServerRequest, IEnumerable<KeyValuePair<string, object>>>> Readers = [];

    /// <summary>The values by name, in order.</summary>
    public IEnumerable<KeyValuePair<string, object>> GetValues() => Readers.GetOrAdd(GetType(), MakeReader)(this);

    /// <summary>The record that answers a request of this type.</summary>
    public static Type GetAnswerType(Type request) => request.BaseType is { IsGenericType: true } known ? known.GetGenericArguments()[0] : GetAnswerType(request.BaseType!);

    /// <summary>What makes a request of this type out of its values.</summary>
    public static ConstructorInfo GetConstructor(Type request) => request.GetConstructors()[0];

    static Func<ServerRequest, IEnumerable<KeyValuePair<string, object>>> MakeReader(Type type)
    {
        PropertyInfo[] properties = [.. GetConstructor(type).GetParameters().Select(parameter => type.GetProperty(parameter.Name!)!)];
        return request =>
            from property in properties
            let value = property.GetValue(request)
            where value is not null
            select KeyValuePair.Create(property.Name, value);
    }
}
