using System.Reflection;

namespace Rimvale.Server;

/// <summary>Marks a method that does requests of some kind.</summary>
[AttributeUsage(AttributeTargets.Method)]
abstract class RequestAttribute : Attribute
{
    /// <summary>Who may send it.</summary>
    public Access Access { get; init; }
}

/// <summary>
/// A method that does a request. What it needs stands among its parameters: the <see cref="RequestContext"/>, the <see cref="Caller"/>, the
/// <see cref="Player"/> whom the request is about or the <see cref="PublicPlayer"/> whom all may see, and the request's values, either under
/// their own names or together as a <see cref="ServerRequest"/>. A value with a default may be left out.
/// </summary>
sealed class Operation(MethodInfo method, RequestAttribute request)
{
    /// <summary>The value by which calls tell who is meant.</summary>
    public const string PlayerName = "username";

    static readonly Type[] Given = [typeof(RequestContext), typeof(Caller), typeof(Player), typeof(PublicPlayer)];

    readonly ParameterInfo[] _parameters = method.GetParameters();

    /// <summary>The type of the request, if the method takes it as a record.</summary>
    public Type? RecordType => Array.Find(_parameters, IsRequest)?.ParameterType;

    public Type ReturnType => method.ReturnType;

    /// <summary>Whether it changes something. All updates do, and calls that say so.</summary>
    public bool Changes { get; } = method.ReturnType.IsAssignableTo(typeof(UpdateResult))
        || Array.Find(method.GetParameters(),
            IsRequest)?.ParameterType.GetCustomAttribute<RestAttribute>(inherit: false) is { Changes: true };

    /// <summary>Whether everybody may send it, known or not.</summary>
    public bool AllowsAnonymous => request.Access == Access.All;

    /// <summary>All methods that carry an attribute, by the name that it gives them.</summary>
    /// <exception cref="InvalidOperationException">One of them could never be called as it is written, or its answer never be read.</exception>
    public static Dictionary<string, Operation> FindAll<T>(Func<T, Operation, string> getName) where T : RequestAttribute
    {
        var operations = typeof(Operation).Assembly.GetTypes()
            .SelectMany(static type =>
                type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            .Select(static method => (Method: method, Attribute: method.GetCustomAttribute<T>()))
            .Where(static pair => pair.Attribute is not null)
            .Select(static pair => (Operation: new Operation(pair.Method, pair.Attribute!), pair.Attribute))
            .ToDictionary(pair => getName(pair.Attribute!, pair.Operation), static pair => pair.Operation);
        foreach (var operation in operations.Values)
            if (operation.FindFault() is { } fault) throw new InvalidOperationException($"{operation.Name} can't do its request: {fault}.");
        return operations;
    }

    /// <summary>Why it can't work, whatever is sent.</summary>
    public string? FindFault()
    {
        ParameterInfo[] values = [.. _parameters.SelectMany(GetValues)];
        if (Array.Find(values, static value => !RequestValue.Travels(value.ParameterType)) is { } value)
            return $"\"{value.Name}\" doesn't travel, because it is a {value.ParameterType.Name}";
        if (RecordType is not { } record) return null;
        if (Array.Find(record.GetProperties(), property => property.CanWrite && !Has(property.Name)) is { } lost)
            return $"\"{lost.Name}\" doesn't travel, because the constructor of {record.Name} doesn't take it";

        var (answer, isCall) = (ServerRequest.GetAnswerType(record), !record.IsSubclassOf(typeof(StateRequest)));
        // An update may be refused, and a call be answered with what lies ready.
        if (!ReturnType.IsAssignableTo(answer) && ReturnType != (isCall ? typeof(Answer) : typeof(UpdateResult)))
            return $"the answer is to be a {answer.Name}";
        var needsPlayer = request.Access == Access.Owner
            || Array.Exists(_parameters, static parameter => parameter.ParameterType.Name is nameof(Player) or nameof(PublicPlayer));
        return isCall && needsPlayer && !Has(PlayerName) ? $"{record.Name} doesn't tell who is meant, as \"{PlayerName}\"" : null;

        bool Has(string name) => Array.Exists(values, value => value.Name == name);
    }

    /// <summary>The first value that the method has no use for.</summary>
    public string? FindUnknown(IEnumerable<string> names) =>
        names.FirstOrDefault(name => !_parameters.SelectMany(GetValues).Any(value => value.Name == name));

    /// <exception cref="RequestException">The sender must prove who they are.</exception>
    public void Admit(Caller caller)
    {
        if (!AllowsAnonymous && caller.Id is null)
            throw new RequestException("The request doesn't prove who sent it.", StatusCodes.Status401Unauthorized);
    }

    /// <param name="username">The player whom the request is about.</param>
    /// <exception cref="RequestException">Who sent it may not, a value is missing or of the wrong kind, or the method refuses the request.</exception>
    public object Run(RequestContext context, Caller caller, string username, IReadOnlyDictionary<string, object> values)
    {
        Admit(caller);
        var owner = request.Access == Access.Owner ? context.Players.GetByCurrentOrLostId(username, caller) : null;
        if (owner is not null && owner.id != caller.Id)
            throw new RequestException("This is another player's affair.", StatusCodes.Status403Forbidden);

        var arguments = Array.ConvertAll(_parameters, parameter =>
            parameter.ParameterType == typeof(RequestContext) ? context
            : parameter.ParameterType == typeof(Caller) ? caller
            : parameter.ParameterType == typeof(Player) ? owner ?? context.Players.Get(username)
            : parameter.ParameterType == typeof(PublicPlayer) ? context.Players.Public.Get(owner?.id ?? username)
            : IsRequest(parameter) ? ServerRequest.GetConstructor(parameter.ParameterType).Invoke([.. GetValues(parameter).Select(Read)])
            : Read(parameter));
        return method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null)!;

        object? Read(ParameterInfo parameter) =>
            values.TryGetValue(parameter.Name!, out var value) ? Convert(parameter, value)
            : parameter.HasDefaultValue ? parameter.DefaultValue
            : throw new RequestException($"\"{parameter.Name}\" is missing.");
    }

    string Name => $"{method.DeclaringType!.Name}.{method.Name}";

    static bool IsRequest(ParameterInfo parameter) => parameter.ParameterType.IsSubclassOf(typeof(ServerRequest));

    /// <summary>The values of the request that the parameter stands for.</summary>
    static ParameterInfo[] GetValues(ParameterInfo parameter) =>
        Given.Contains(parameter.ParameterType) ? []
        : IsRequest(parameter) ? ServerRequest.GetConstructor(parameter.ParameterType).GetParameters()
        : [parameter];

    static object Convert(ParameterInfo parameter, object value)
    {
        // A text may tell of anything, but a number or a flag that stands without quotes only of another one.
        var type = Nullable.GetUnderlyingType(parameter.ParameterType) ?? parameter.ParameterType;
        var fits = value is string || (type.IsValueType && value is bool == (type == typeof(bool)));
        return (fits ? RequestValue.Read(RequestValue.Write(value), parameter.ParameterType) : null)
            ?? throw new RequestException($"\"{parameter.Name}\" can't be {value}.");
    }
}
