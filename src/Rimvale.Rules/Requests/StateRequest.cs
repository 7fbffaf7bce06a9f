using System.Reflection;

namespace Rimvale.Rules;

/// <summary>A signed query to the server that keeps the players' states: a <see cref="StateUpdate"/> or a <see cref="StateQuestion{TAnswer}"/>.</summary>
public abstract record StateRequest : ServerRequest;

/// <summary>Asks for something that is no part of the player's session. It doesn't arrive when there is no connection.</summary>
public abstract record StateQuestion<TAnswer> : StateRequest where TAnswer : class;

/// <summary>Tells the name under which a <see cref="StateRequest"/> travels.</summary>
[AttributeUsage(AttributeTargets.Class)]
public class StateRequestAttribute(string name) : Attribute
{
    public string Name { get; } = name;

    /// <summary>The name by which reports of its failure and analytics know it.</summary>
    public string Kind { get; protected init; } = name;

    public static StateRequestAttribute Of(Type request) =>
        request.GetCustomAttribute<StateRequestAttribute>()
        ?? throw new ArgumentException($"{request.Name} doesn't tell under which name it travels.");
}

/// <summary>Tells the name of a <see cref="StateQuestion{TAnswer}"/>.</summary>
public sealed class QuestionAttribute(string name) : StateRequestAttribute(name);
