namespace Rimvale.Rules;

/// <summary>
/// The configuration breaks its format. Nothing of it was installed, so a caller may fetch it again and retry.
/// </summary>
public sealed class ConfigurationException(string group, string entity, string key, string problem, Exception? cause = null)
    : Exception(string.Join(' ', new[] { group, entity, key }.Where(part => part != "")) + ": " + problem, cause)
{
    /// <summary>The category code of the group, or the file for what stands in no group.</summary>
    public string Group { get; } = group;

    /// <summary>The item code of the entity, or its place in a list without codes ("#3").</summary>
    public string Entity { get; } = entity;

    /// <summary>The key, led by its row where it stands in a table: "leveldata[2].cards".</summary>
    public string Key { get; } = key;

    public string Problem { get; } = problem;
}
