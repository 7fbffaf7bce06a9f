namespace Rimvale.Rules.Catalogue;

/// <summary>An entry that is on for a while and may come again.</summary>
interface ISeasonal
{
    /// <summary>When nothing of it is left, so that the next time can be announced.</summary>
    DateTimeOffset? Over { get; }

    /// <summary>The time from one begin to the next, or nothing if it is on only once.</summary>
    TimeSpan? Repeats { get; }

    /// <summary>The same, so much later.</summary>
    Entry Later(TimeSpan delay);
}

/// <summary>Moves what comes again to the time in which it is on, or to the next one.</summary>
static class Seasons
{
    public static Table<T> At<T>(Table<T> entries, DateTimeOffset now) where T : Entry, ISeasonal
    {
        var moved = new Table<T>();
        foreach (var entry in entries) moved.Add((T)Move(entry, now));
        return moved;
    }

    /// <summary>When the first of these entries has to be moved.</summary>
    public static DateTimeOffset GetNextChange(IEnumerable<ISeasonal> entries) =>
        entries.Where(static entry => entry.Repeats is not null).Select(static entry => entry.Over ?? DateTimeOffset.MaxValue).Append(DateTimeOffset.MaxValue).Min();

    static Entry Move<T>(T entry, DateTimeOffset now) where T : Entry, ISeasonal
    {
        if (entry is not { Repeats: { } repeats, Over: { } over } || now < over) return entry;
        var times = Math.Floor((now - over) / repeats) + 1;
        // A year isn't made of whole days, but what begins at midnight does so every time.
        return entry.Later(TimeSpan.FromDays(Math.Round(times * repeats.TotalDays)));
    }
}
