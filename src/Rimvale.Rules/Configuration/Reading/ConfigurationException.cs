namespace Rimvale.Rules;

/// <summary>
/// The exception that is thrown if the configuration has an invalid format. No part of it was applied, so the caller can download it again
/// and retry.
/// </summary>
public sealed class ConfigurationException(string group, string entity, string key, string problem, Exception? cause = null)
    : Exception(string.Join(' ', new[] { group, entity, key }.Where(part => part != "")) + ": " + problem, cause)
{
    /// <summary>
    /// The category code of the group of entities that contains the mistake. If the mistake is outside all groups, the name of the file.
    /// </summary>
    public string Group { get; } = group;

    /// <summary>The code of the entity, or its position in a list without codes ("#3").</summary>
    public string Entity { get; } = entity;

    /// <summary>The key. In a table, the row comes first: "leveldata[2].cards".</summary>
    public string Key { get; } = key;

    public string Problem { get; } = problem;
}
