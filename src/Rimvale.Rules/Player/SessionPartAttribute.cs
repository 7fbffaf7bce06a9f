using System.Reflection;

namespace Rimvale.Rules;

/// <summary>
/// Marks a record as a part of the player's session, and names the query that reads it. The query asks for all properties of the record,
/// and of the records in it.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class SessionPartAttribute(string query) : Attribute
{
    public string Query => query;

    public static SessionPartAttribute Of(Type part) =>
        part.GetCustomAttribute<SessionPartAttribute>()
        ?? throw new ArgumentException($"{part.Name} has no SessionPartAttribute.");

    /// <summary>Returns the query for the whole part, such as "getDecksInfo{deck{deck,deck_id}}".</summary>
    public static string GetQuestion(Type part, Version? server = null) => $"{Of(part).Query}{{{RecordQuestion.For(part, server)}}}";
}
