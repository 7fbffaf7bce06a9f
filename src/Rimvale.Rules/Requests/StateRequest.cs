using System.Reflection;

namespace Rimvale.Rules;

/// <summary>
/// A signed query to the server that stores the players' states: a <see cref="StateUpdate"/> or a <see cref="StateQuestion{TAnswer}"/>.
/// </summary>
public abstract record StateRequest : ServerRequest;

/// <summary>A query for something that isn't part of the player's session. It fails if there is no connection.</summary>
public abstract record StateQuestion<TAnswer> : StateRequest where TAnswer : class;

/// <summary>The name under which a <see cref="StateRequest"/> is sent.</summary>
[AttributeUsage(AttributeTargets.Class)]
public class StateRequestAttribute(string name) : Attribute
{
    public string Name { get; } = name;

    /// <summary>The request's name in error reports and analytics.</summary>
    public string Kind { get; protected init; } = name;

    public static StateRequestAttribute Of(Type request) =>
        request.GetCustomAttribute<StateRequestAttribute>()
        ?? throw new ArgumentException($"{request.Name} has neither an UpdateAttribute nor a QuestionAttribute.");
}

/// <summary>The name under which a <see cref="StateQuestion{TAnswer}"/> is sent.</summary>
public sealed class QuestionAttribute(string name) : StateRequestAttribute(name);
