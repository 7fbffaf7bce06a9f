using System.Globalization;
using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Server;

/// <summary>
/// The shared records in the database, for use on one thread. A request changes the records that it gets here directly. The changes are
/// saved together with those to the players, or not at all.
/// </summary>
sealed class SharedRecords(DataFile file, PublicTeams publicTeams)
{
    static readonly SharedRecordFormat Format = new(new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping });

    static readonly Dictionary<Type, string> Kinds = typeof(SharedRecord).GetCustomAttributes<JsonDerivedTypeAttribute>()
        .ToDictionary(static kind => kind.DerivedType, static kind => (string)kind.TypeDiscriminator!);

    /// <summary>The records that the current request has loaded, each with its stored document.</summary>
    readonly Dictionary<(string Kind, string Key), (SharedRecord Record, string State)> _found = [];

    public static IEnumerable<T> ReadAll<T>(DataFile file) where T : SharedRecord =>
        file.Read("SELECT state FROM gatherings WHERE kind = $0", static row => (T)Parse(row.GetString(0)), Kinds[typeof(T)]);

    public T? Find<T>(string key) where T : SharedRecord => (T?)Find(Kinds[typeof(T)], key);

    public SharedRecord? Find(string kind, string key)
    {
        if (_found.TryGetValue((kind, key), out var known)) return known.Record;
        if (file.Read("SELECT state FROM gatherings WHERE kind = $0 AND key = $1", static row => row.GetString(0),
            kind, key) is not [var state])
            return null;
        var record = Parse(state);
        _found.Add((kind, key), (record, state));
        return record;
    }

    /// <summary>Returns the record whose key comes last in alphabetical order, of all keys that begin with the given text.</summary>
    public T? FindLast<T>(string start) where T : SharedRecord =>
        file.Read(
            "SELECT key FROM gatherings WHERE kind = $0 AND key >= $1 AND substr(key, 1, length($1)) = $1 ORDER BY key DESC LIMIT 1",
            static row => row.GetString(0), Kinds[typeof(T)], start) is [var key] ? Find<T>(key) : null;

    /// <summary>
    /// Returns the last record of a numbered series. If that is full, or there is none yet, adds the next one and returns it.
    /// </summary>
    /// <param name="start">The text with which the keys of the series begin. The number follows it.</param>
    /// <param name="make">Creates the record for a key.</param>
    public T FindOrAddOpen<T>(string start, Predicate<T> isFull, Func<string, T> make) where T : SharedRecord
    {
        var last = FindLast<T>(start);
        if (last is not null && !isFull(last)) return last;
        var number = last is null ? 1 : int.Parse(last.key.AsSpan(start.Length), CultureInfo.InvariantCulture) + 1;
        var next = make(string.Create(CultureInfo.InvariantCulture, $"{start}{number:D6}"));
        Add(next);
        return next;
    }

    /// <summary>Returns the records with due changes, the longest due first.</summary>
    public List<(string Kind, string Key)> FindDue(DateTimeOffset now) =>
        file.Read("SELECT kind, key FROM gatherings WHERE due <= $0 ORDER BY due, key", static row => (row.GetString(0), row.GetString(1)),
            now.ToUnixTimeSeconds());

    public void Add(SharedRecord record)
    {
        var (kind, state) = (Kinds[record.GetType()], Write(record));
        file.Execute("INSERT INTO gatherings (kind, key, state) VALUES ($0, $1, $2)", kind, record.key, state);
        _found.Add((kind, record.key), (record, state));
        Show(record);
    }

    public void Remove(SharedRecord record)
    {
        var kind = Kinds[record.GetType()];
        file.Execute("DELETE FROM gatherings WHERE kind = $0 AND key = $1", kind, record.key);
        _found.Remove((kind, record.key));
        if (record is Team) file.AfterCommit.Add(() => publicTeams.Remove(record.key));
    }

    /// <summary>Writes all changes to the records.</summary>
    public void Save()
    {
        foreach (var ((kind, key), (record, before)) in _found)
        {
            var state = Write(record);
            if (state == before) continue;
            file.Execute("UPDATE gatherings SET state = $2 WHERE kind = $0 AND key = $1", kind, key, state);
            Show(record);
        }
        _found.Clear();
    }

    /// <summary>Discards all changes since the last time they were saved.</summary>
    public void DiscardChanges() => _found.Clear();

    void Show(SharedRecord record)
    {
        if (record is Team team) file.AfterCommit.Add(() => publicTeams.AddOrUpdate(team));
    }

    static SharedRecord Parse(string state) => JsonSerializer.Deserialize(state, Format.SharedRecord)!;

    static string Write(SharedRecord record) => JsonSerializer.Serialize(record, Format.SharedRecord);
}
