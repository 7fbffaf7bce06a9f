using System.Globalization;
using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Server;

/// <summary>
/// All gatherings, for the thread that has the file. They are kept together with the players: a request changes those that it has found as it likes, and all
/// of it is written, or nothing.
/// </summary>
sealed class Gatherings(DataFile file, PublicTeams publicTeams)
{
    static readonly GatheringFormat Format = new(new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping });

    static readonly Dictionary<Type, string> Kinds = typeof(Gathering).GetCustomAttributes<JsonDerivedTypeAttribute>()
        .ToDictionary(static kind => kind.DerivedType, static kind => (string)kind.TypeDiscriminator!);

    /// <summary>Those that the request at work has found, and how they were written.</summary>
    readonly Dictionary<(string Kind, string Key), (Gathering Gathering, string State)> _found = [];

    public static IEnumerable<T> ReadAll<T>(DataFile file) where T : Gathering =>
        file.Read("SELECT state FROM gatherings WHERE kind = $0", static row => (T)Parse(row.GetString(0)), Kinds[typeof(T)]);

    public T? Find<T>(string key) where T : Gathering => (T?)Find(Kinds[typeof(T)], key);

    public Gathering? Find(string kind, string key)
    {
        if (_found.TryGetValue((kind, key), out var known)) return known.Gathering;
        if (file.Read("SELECT state FROM gatherings WHERE kind = $0 AND key = $1", static row => row.GetString(0), kind, key) is not [var state]) return null;
        var gathering = Parse(state);
        _found.Add((kind, key), (gathering, state));
        return gathering;
    }

    /// <summary>The last one in the order of the keys, of those whose key begins so.</summary>
    public T? FindLast<T>(string start) where T : Gathering =>
        file.Read(
            "SELECT key FROM gatherings WHERE kind = $0 AND key >= $1 AND substr(key, 1, length($1)) = $1 ORDER BY key DESC LIMIT 1",
            static row => row.GetString(0), Kinds[typeof(T)], start) is [var key] ? Find<T>(key) : null;

    /// <summary>The last one of a row that fill one after the other, or the next one when that is full.</summary>
    /// <param name="start">What their keys begin with. Their number follows.</param>
    /// <param name="make">Makes one for its key.</param>
    public T FindOpen<T>(string start, Predicate<T> isFull, Func<string, T> make) where T : Gathering
    {
        var last = FindLast<T>(start);
        if (last is not null && !isFull(last)) return last;
        var number = last is null ? 1 : int.Parse(last.key.AsSpan(start.Length), CultureInfo.InvariantCulture) + 1;
        var next = make(string.Create(CultureInfo.InvariantCulture, $"{start}{number:D6}"));
        Add(next);
        return next;
    }

    /// <summary>Those to which something happens by now, the longest due first.</summary>
    public List<(string Kind, string Key)> FindDue(DateTimeOffset now) =>
        file.Read("SELECT kind, key FROM gatherings WHERE due <= $0 ORDER BY due, key", static row => (row.GetString(0), row.GetString(1)), now.ToUnixTimeSeconds());

    public void Add(Gathering gathering)
    {
        var (kind, state) = (Kinds[gathering.GetType()], Write(gathering));
        file.Execute("INSERT INTO gatherings (kind, key, state) VALUES ($0, $1, $2)", kind, gathering.key, state);
        _found.Add((kind, gathering.key), (gathering, state));
        Show(gathering);
    }

    public void Remove(Gathering gathering)
    {
        var kind = Kinds[gathering.GetType()];
        file.Execute("DELETE FROM gatherings WHERE kind = $0 AND key = $1", kind, gathering.key);
        _found.Remove((kind, gathering.key));
        if (gathering is Team) file.WhenKept.Add(() => publicTeams.Remove(gathering.key));
    }

    /// <summary>Writes what has changed.</summary>
    public void Save()
    {
        foreach (var ((kind, key), (gathering, before)) in _found)
        {
            var state = Write(gathering);
            if (state == before) continue;
            file.Execute("UPDATE gatherings SET state = $2 WHERE kind = $0 AND key = $1", kind, key, state);
            Show(gathering);
        }
        _found.Clear();
    }

    /// <summary>Drops what has changed since the last time it was written.</summary>
    public void Forget() => _found.Clear();

    void Show(Gathering gathering)
    {
        if (gathering is Team team) file.WhenKept.Add(() => publicTeams.Show(team));
    }

    static Gathering Parse(string state) => JsonSerializer.Deserialize(state, Format.Gathering)!;

    static string Write(Gathering gathering) => JsonSerializer.Serialize(gathering, Format.Gathering);
}
