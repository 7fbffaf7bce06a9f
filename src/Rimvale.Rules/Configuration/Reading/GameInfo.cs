namespace Rimvale.Rules;

/// <summary>The configuration file: groups of entities by category code, beside a few members of the root.</summary>
sealed class GameInfo
{
    public const string FileName = "GameInfo.json";

    readonly Dictionary<string, ConfigEntry> _groups = [];

    public GameInfo(string text)
    {
        Root = ConfigEntry.Parse(text, FileName);
        foreach (var group in Root.Rows("entityGroups"))
        {
            // Of two groups with one code, the first counts.
            var code = group.Defaulted("code", "");
            _groups.TryAdd(code, group.Named(code, ""));
        }
    }

    public ConfigEntry Root { get; }

    /// <summary>Every entity of a group in file order, whatever its status.</summary>
    public IEnumerable<ConfigEntry> Entities(string category) => _groups.TryGetValue(category, out var group)
        ? group.Rows("entities").Select((entity, index) => entity.Named(category, entity.Defaulted("code", $"#{index + 1}")))
        : throw new ConfigurationException(category, "", "", "is missing");

    /// <summary>The entities that are switched on, in file order.</summary>
    public IEnumerable<ConfigEntry> Active(string category) => Entities(category).Where(entity => entity.Defaulted("status", 0) == 1);

    /// <summary>One record for each active entity.</summary>
    public List<T> Read<T>(string category, Func<ConfigEntry, T> read) => [.. Active(category).Select(read)];

    /// <summary>One record for each row that the active entities hold under the key.</summary>
    public List<T> ReadRows<T>(string category, string key, Func<ConfigEntry, T> read) =>
        [.. Active(category).SelectMany(entity => entity.Rows(key)).Select(read)];

    /// <summary>As <see cref="ReadRows"/>, where an entity may also hold null instead of a table.</summary>
    public List<T> ReadRowsIfAny<T>(string category, string key, Func<ConfigEntry, T> read) =>
        [.. Active(category).SelectMany(entity => entity.RowsIfAny(key)).Select(read)];

    /// <summary>
    /// A group as a table by code, whatever the status; a later entity replaces an earlier one. Nothing when the group is missing.
    /// </summary>
    public Dictionary<string, ConfigEntry>? ByCode(string category)
    {
        if (!_groups.ContainsKey(category))
            return null;
        Dictionary<string, ConfigEntry> table = [];
        foreach (var entity in Entities(category).Where(entity => entity.Has("code")))
            table[entity.Required("code")] = entity;
        return table;
    }
}
