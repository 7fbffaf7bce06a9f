using System.Globalization;
using System.Reflection;

namespace Rimvale.Server;

/// <summary>
/// A method that does a request. What it needs stands among its parameters: the <see cref="World"/>, the <see cref="Player"/> whom the
/// request is about, and the request's values, either under their own names or together as an <see cref="UpdateRequest"/>. A value with a
/// default may be left out.
/// </summary>
sealed class Operation(MethodInfo method)
{
    readonly ParameterInfo[] _parameters = method.GetParameters();

    /// <summary>The type of the request, if the method takes it as a record.</summary>
    public Type? Request => Array.Find(_parameters, IsRequest)?.ParameterType;

    /// <summary>All methods that carry an attribute, by the name that it gives them.</summary>
    public static Dictionary<string, Operation> FindAll<T>(Func<T, Operation, string> getName) where T : Attribute => typeof(Operation).Assembly.GetTypes()
        .SelectMany(static type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
        .Select(static method => (Operation: new Operation(method), Attribute: method.GetCustomAttribute<T>()))
        .Where(static pair => pair.Attribute is not null)
        .ToDictionary(pair => getName(pair.Attribute!, pair.Operation), static pair => pair.Operation);

    /// <summary>The first value that the method has no use for.</summary>
    public string? FindUnknown(IEnumerable<string> names) =>
        names.FirstOrDefault(name => !_parameters.SelectMany(GetValues).Any(value => value.Name == name));

    /// <exception cref="RequestException">A value is missing or of the wrong kind, or the method refuses the request.</exception>
    public object Run(World world, Func<Player> getPlayer, IReadOnlyDictionary<string, object> values)
    {
        var arguments = Array.ConvertAll(_parameters, parameter =>
            parameter.ParameterType == typeof(World) ? world
            : parameter.ParameterType == typeof(Player) ? getPlayer()
            : IsRequest(parameter) ? UpdateRequest.GetConstructor(parameter.ParameterType).Invoke([.. GetValues(parameter).Select(Read)])
            : Read(parameter));
        return method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null)!;

        object? Read(ParameterInfo parameter) =>
            values.TryGetValue(parameter.Name!, out var value) ? Convert(parameter, value)
            : parameter.HasDefaultValue ? parameter.DefaultValue
            : throw new RequestException($"\"{parameter.Name}\" is missing.");
    }

    static bool IsRequest(ParameterInfo parameter) => parameter.ParameterType.IsSubclassOf(typeof(UpdateRequest));

    /// <summary>The values of the request that the parameter stands for.</summary>
    static ParameterInfo[] GetValues(ParameterInfo parameter) =>
        parameter.ParameterType == typeof(World) || parameter.ParameterType == typeof(Player) ? []
        : IsRequest(parameter) ? UpdateRequest.GetConstructor(parameter.ParameterType).GetParameters()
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
