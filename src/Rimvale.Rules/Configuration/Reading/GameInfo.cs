namespace Rimvale.Rules;

/// <summary>The configuration file: groups of entities by their category codes, and a few other members of the root.</summary>
sealed class GameInfo
{
    public const string FileName = "GameInfo.json";

    readonly Dictionary<string, ConfigEntry> _groups = [];

    public GameInfo(string text)
    {
        Root = ConfigEntry.Parse(text, FileName);
        foreach (var group in Root.Rows("entityGroups"))
        {
            // If two groups have the same code, the first one counts.
            var code = group.Defaulted("code", "");
            _groups.TryAdd(code, group.Named(code, ""));
        }
    }

    public ConfigEntry Root { get; }

    /// <summary>Returns all entities of a group in the order of the file, whatever their status is.</summary>
    public IEnumerable<ConfigEntry> Entities(string category) => _groups.TryGetValue(category, out var group)
        ? group.Rows("entities").Select((entity, index) => entity.Named(category, entity.Defaulted("code", $"#{index + 1}")))
        : throw new ConfigurationException(category, "", "", "is missing");

    /// <summary>Returns the active entities of a group in the order of the file.</summary>
    public IEnumerable<ConfigEntry> Active(string category) => Entities(category).Where(entity => entity.Defaulted("status", 0) == 1);

    /// <summary>Reads one record from each active entity of a group.</summary>
    public List<T> Read<T>(string category, Func<ConfigEntry, T> read) => [.. Active(category).Select(read)];

    /// <summary>Reads one record from each row that the group's active entities have under the key.</summary>
    public List<T> ReadRows<T>(string category, string key, Func<ConfigEntry, T> read) =>
        [.. Active(category).SelectMany(entity => entity.Rows(key)).Select(read)];

    /// <summary>Like <see cref="ReadRows"/>, but an entity may also have null instead of a table.</summary>
    public List<T> ReadRowsIfAny<T>(string category, string key, Func<ConfigEntry, T> read) =>
        [.. Active(category).SelectMany(entity => entity.RowsIfAny(key)).Select(read)];

    /// <summary>
    /// Returns the entities of a group by their codes, whatever their status is, or null if the group is missing. If two entities have the
    /// same code, the last one counts.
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
