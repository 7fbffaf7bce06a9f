using System.Collections.ObjectModel;

namespace Rimvale.Rules.Catalogue;

/// <summary>An entry of a catalogue file, a row inside an entry, or a whole file that has no separate entries.</summary>
public abstract record Entry
{
    /// <summary>The key of the entry in its file, by which other entries refer to it. Empty for rows and whole files.</summary>
    public string Id { get; internal set; } = "";

    /// <summary>The position of the entry in its file, or of the row in its list, from 1.</summary>
    public int Position { get; internal set; } = 1;

    /// <summary>
    /// Checks the entry's values against each other. It is only called if these values, and all entries that they refer to, could be read.
    /// </summary>
    internal virtual void Check(Expect expect)
    {
    }
}

/// <summary>Adds the problem to the catalogue's faults unless the condition is true.</summary>
delegate void Expect(bool right, string key, string problem);

/// <summary>An entry with a code. Players' saved states and the game's requests can contain this code, so it must never change.</summary>
public abstract record Coded : Entry
{
    [Wire("code")] public required string Code { get; init; }

    internal string GroupCode { get; set; } = "";

    /// <summary>
    /// The code with its category, such as "oc6-o22". Other groups refer to the entry by this code, unless the reference is marked as
    /// <see cref="WireAttribute.Bare"/>.
    /// </summary>
    public string QualifiedCode => $"{GroupCode}-{Code}";
}

/// <summary>Something that a player can own, win or pay with.</summary>
public abstract record Item : Coded
{
    public abstract string Name { get; init; }
}

/// <summary>A list of entries in the order of their file. They can also be found by their key.</summary>
public sealed class Table<T> : KeyedCollection<string, T> where T : Entry
{
    protected override string GetKeyForItem(T item) => item.Id;
}

/// <summary>A reference to another entry by its key.</summary>
public sealed class Ref<T>(string id) : Ref where T : Entry
{
    T? _value;

    public override string Id => id;

    public T Value => _value ?? throw new InvalidOperationException($"\"{id}\" is not linked");

    internal override Type Target => typeof(T);

    internal override Entry? Linked
    {
        get => _value;
        set => _value = (T?)value;
    }
}

public abstract class Ref
{
    public abstract string Id { get; }

    internal abstract Type Target { get; }
    internal abstract Entry? Linked { get; set; }

    public override string ToString() => Id;
}
