using System.Collections.ObjectModel;

namespace Rimvale.Rules.Catalogue;

/// <summary>A thing that a catalogue file lists: an entry under its own key, or a row inside one.</summary>
public abstract record Entry
{
    /// <summary>The key under which the file lists the entry; other entries name it by this.</summary>
    public string Id { get; internal set; } = "";

    /// <summary>Place in the list, from 1.</summary>
    public int Position { get; internal set; } = 1;

    /// <summary>
    /// Says what the entry's values must be to each other. Asked only when all of them, and what they mention, could be read.
    /// </summary>
    internal virtual void Check(Expect expect)
    {
    }
}

/// <summary>Notes the problem under the key unless all is right.</summary>
delegate void Expect(bool right, string key, string problem);

/// <summary>An entry that players' states and the game's requests know by a code, which must never change.</summary>
public abstract record Coded : Entry
{
    [Wire("code")] public required string Code { get; init; }

    internal string GroupCode { get; set; } = "";

    /// <summary>Category and code as everything outside the entry's own group names it: "oc6-o22".</summary>
    public string QualifiedCode => $"{GroupCode}-{Code}";
}

/// <summary>What a player can own, win or pay with.</summary>
public abstract record Item : Coded
{
    public abstract string Name { get; init; }
}

/// <summary>Entries in file order, found by key.</summary>
public sealed class Table<T> : KeyedCollection<string, T> where T : Entry
{
    protected override string GetKeyForItem(T item) => item.Id;
}

/// <summary>A mention of another entry by its key.</summary>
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
