using System.Reflection;

namespace Rimvale.Rules;

/// <summary>
/// Marks a record that is a part of the player's session, and names the query that asks for it. All its properties are asked for, and those
/// of the records in it.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class SessionPartAttribute(string query) : Attribute
{
    public string Query => query;

    public static SessionPartAttribute Of(Type part) =>
        part.GetCustomAttribute<SessionPartAttribute>()
        ?? throw new ArgumentException($"{part.Name} doesn't tell which query asks for it.");

    /// <summary>The question for the whole part: "getDecksInfo{deck{deck,deck_id}}".</summary>
    public static string GetQuestion(Type part, Version? server = null) => $"{Of(part).Query}{{{RecordQuestion.For(part, server)}}}";
}
