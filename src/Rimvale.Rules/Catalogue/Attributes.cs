namespace Rimvale.Rules.Catalogue;

/// <summary>
/// The key of a value in the configuration that games download. If the key contains "{0}", the entries of a list get numbered keys. A null
/// value is left out, or written as <see cref="IfNone"/> if the game requires the key.
/// </summary>
[AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
public sealed class WireAttribute(string key) : Attribute
{
    public string Key => key;
    public string? IfNone { get; init; }

    /// <summary>Whether a reference to another entry is written without its category: "o22" instead of "oc6-o22".</summary>
    public bool Bare { get; init; }
}

/// <summary>
/// The group that contains the entries of a catalogue file in the configuration that games download. Each entry becomes an entity of its
/// own. With <see cref="Rows"/>, all entries become rows of one entity.
/// </summary>
[AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
public sealed class GroupAttribute(string code) : Attribute
{
    public string Code => code;
    public string? Rows { get; init; }
}

/// <summary>Keys that every entry of a type has in the configuration that games download, always with the same text.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class AlwaysAttribute(string text, params string[] keys) : Attribute
{
    public string Text => text;
    public IReadOnlyList<string> Keys => keys;
}
