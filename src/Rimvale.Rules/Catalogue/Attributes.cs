namespace Rimvale.Rules.Catalogue;

/// <summary>
/// The key under which the archive carries a value. A list under a key with "{0}" is spread over numbered keys. A value that is
/// missing is left out, or written as <see cref="IfNone"/> where the game insists on the key.
/// </summary>
[AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
public sealed class WireAttribute(string key) : Attribute
{
    public string Key => key;
    public string? IfNone { get; init; }

    /// <summary>Whether a mention of another entry is written without its category.</summary>
    public bool Bare { get; init; }
}

/// <summary>
/// The archive's group that carries a file's entries, each as an entity of its own or, with <see cref="Rows"/>, all as rows of one.
/// </summary>
[AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
public sealed class GroupAttribute(string code) : Attribute
{
    public string Code => code;
    public string? Rows { get; init; }
}

/// <summary>Keys that the archive needs with every entry, and that always hold the same.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class AlwaysAttribute(string text, params string[] keys) : Attribute
{
    public string Text => text;
    public IReadOnlyList<string> Keys => keys;
}
