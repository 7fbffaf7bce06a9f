using System.Collections.Concurrent;
using System.Reflection;

namespace Rimvale.Rules;

/// <summary>
/// An update of a player's state, as a game orders it and the server does it. The parameters of the record's constructor are what travels,
/// under their own names: whole numbers, booleans and texts. What is null stays at home.
/// <code>
/// [Update(SERVER_UPDATE_REQUEST_TYPE.CARD_UPGRADE, "upgradeCardLevel")]
/// public sealed record UpgradeCardRequest(int type, int entity_id) : UpdateRequest;
/// </code>
/// </summary>
public abstract record UpdateRequest : UpdateRequest<UpdateResult>;

/// <summary>An update that is answered with more than that it was done.</summary>
/// <typeparam name="TAnswer">What the server's handler returns and the game's callback gets.</typeparam>
public abstract record UpdateRequest<TAnswer> : StateUpdate where TAnswer : UpdateResult
{
    public override Type GetAnswerType() => typeof(TAnswer);
}

/// <summary>What all updates have in common, whatever their answer is.</summary>
public abstract record StateUpdate
{
    static readonly ConcurrentDictionary<Type, Func<StateUpdate, IEnumerable<KeyValuePair<string, object>>>> Readers = [];

    /// <summary>The values by name, in order.</summary>
    public IEnumerable<KeyValuePair<string, object>> GetValues() => Readers.GetOrAdd(GetType(), MakeReader)(this);

    public abstract Type GetAnswerType();

    /// <summary>What makes a request of this type out of its values.</summary>
    public static ConstructorInfo GetConstructor(Type request) => request.GetConstructors()[0];

    static Func<StateUpdate, IEnumerable<KeyValuePair<string, object>>> MakeReader(Type type)
    {
        PropertyInfo[] properties = [.. GetConstructor(type).GetParameters().Select(parameter => type.GetProperty(parameter.Name!)!)];
        return request =>
            from property in properties
            let value = property.GetValue(request)
            where value is not null
            select KeyValuePair.Create(property.Name, value);
    }
}

/// <summary>Tells the name under which a <see cref="StateUpdate"/> travels.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class UpdateAttribute(string name) : Attribute
{
    /// <param name="type">The kind by which analytics know it. Others go by their names.</param>
    public UpdateAttribute(SERVER_UPDATE_REQUEST_TYPE type, string name) : this(name) => Kind = $"{type}";

    public string Name { get; } = name;

    public string Kind { get; } = name;

    public static UpdateAttribute Of(Type request) =>
        request.GetCustomAttribute<UpdateAttribute>() ?? throw new ArgumentException($"{request.Name} doesn't tell under which name it travels.");
}
