using System.Globalization;
using System.Reflection;

namespace Rimvale.Server;

/// <summary>Marks a method that does requests of some kind.</summary>
[AttributeUsage(AttributeTargets.Method)]
abstract class RequestAttribute : Attribute
{
    /// <summary>Who may send it.</summary>
    public Access Access { get; init; }

    /// <summary>Whether it changes something.</summary>
    public bool Changes { get; init; }
}

/// <summary>
/// A method that does a request. What it needs stands among its parameters: the <see cref="World"/>, the <see cref="Caller"/>, the
/// <see cref="Player"/> whom the request is about or the <see cref="PublicPlayer"/> whom all may see, and the request's values, either under
/// their own names or together as a <see cref="StateUpdate"/>. A value with a default may be left out.
/// </summary>
sealed class Operation(MethodInfo method, RequestAttribute request)
{
    static readonly Type[] Given = [typeof(World), typeof(Caller), typeof(Player), typeof(PublicPlayer)];

    readonly ParameterInfo[] _parameters = method.GetParameters();

    /// <summary>The type of the request, if the method takes it as a record.</summary>
    public Type? RecordType => Array.Find(_parameters, IsRequest)?.ParameterType;

    public Type ReturnType => method.ReturnType;

    /// <summary>Whether it changes something. All updates do.</summary>
    public bool Changes => request.Changes || method.ReturnType.IsAssignableTo(typeof(UpdateResult));

    /// <summary>Whether everybody may send it, known or not.</summary>
    public bool IsOpen => request.Access == Access.All;

    /// <summary>All methods that carry an attribute, by the name that it gives them.</summary>
    public static Dictionary<string, Operation> FindAll<T>(Func<T, Operation, string> getName) where T : RequestAttribute => typeof(Operation).Assembly.GetTypes()
        .SelectMany(static type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
        .Select(static method => (Method: method, Attribute: method.GetCustomAttribute<T>()))
        .Where(static pair => pair.Attribute is not null)
        .Select(static pair => (Operation: new Operation(pair.Method, pair.Attribute!), pair.Attribute))
        .ToDictionary(pair => getName(pair.Attribute!, pair.Operation), static pair => pair.Operation);

    /// <summary>The first value that the method has no use for.</summary>
    public string? FindUnknown(IEnumerable<string> names) =>
        names.FirstOrDefault(name => !_parameters.SelectMany(GetValues).Any(value => value.Name == name));

    /// <exception cref="RequestException">The sender must prove who they are.</exception>
    public void Admit(Caller caller)
    {
        if (!IsOpen && caller.Id is null)
            throw new RequestException("The request doesn't prove who sent it.", StatusCodes.Status401Unauthorized);
    }

    /// <param name="username">The player whom the request is about.</param>
    /// <exception cref="RequestException">Who sent it may not, a value is missing or of the wrong kind, or the method refuses the request.</exception>
    public object Run(World world, Caller caller, string username, IReadOnlyDictionary<string, object> values)
    {
        Admit(caller);
        var owner = request.Access == Access.Owner ? world.Players.GetNamed(username, caller) : null;
        if (owner is not null && owner.id != caller.Id) throw new RequestException("This is another player's affair.", StatusCodes.Status403Forbidden);

        var arguments = Array.ConvertAll(_parameters, parameter =>
            parameter.ParameterType == typeof(World) ? world
            : parameter.ParameterType == typeof(Caller) ? caller
            : parameter.ParameterType == typeof(Player) ? owner ?? world.Players.Get(username)
            : parameter.ParameterType == typeof(PublicPlayer) ? world.Players.Public.Get(owner?.id ?? username)
            : IsRequest(parameter) ? StateUpdate.GetConstructor(parameter.ParameterType).Invoke([.. GetValues(parameter).Select(Read)])
            : Read(parameter));
        return method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null)!;

        object? Read(ParameterInfo parameter) =>
            values.TryGetValue(parameter.Name!, out var value) ? Convert(parameter, value)
            : parameter.HasDefaultValue ? parameter.DefaultValue
            : throw new RequestException($"\"{parameter.Name}\" is missing.");
    }

    static bool IsRequest(ParameterInfo parameter) => parameter.ParameterType.IsSubclassOf(typeof(StateUpdate));

    /// <summary>The values of the request that the parameter stands for.</summary>
    static ParameterInfo[] GetValues(ParameterInfo parameter) =>
        Given.Contains(parameter.ParameterType) ? []
        : IsRequest(parameter) ? StateUpdate.GetConstructor(parameter.ParameterType).GetParameters()
        : [parameter];

    static object Convert(ParameterInfo parameter, object value)
    {
        var type = Nullable.GetUnderlyingType(parameter.ParameterType) ?? parameter.ParameterType;
        if (type == value.GetType()) return value;
        // Large and broken numbers travel as text, and so does everything in an address.
        var canBe = value is string || (value is long && type != typeof(string) && type != typeof(bool));
        try
        {
            if (canBe) return System.Convert.ChangeType(value, type, CultureInfo.InvariantCulture);
        }
        catch (Exception error) when (error is FormatException or OverflowException or InvalidCastException)
        {
            // Told below.
        }
        throw new RequestException($"\"{parameter.Name}\" can't be {value}.");
    }
}
