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
    public static readonly TimeSpan Year = TimeSpan.FromDays(365.2425);

    public static Table<T> At<T>(Table<T> entries, DateTimeOffset now) where T : Entry, ISeasonal
    {
        var moved = new Table<T>();
        foreach (var entry in entries) moved.Add((T)Move(entry, now));
        return moved;
    }

    /// <summary>The news until today, those of a season with its last day.</summary>
    public static Table<News> At(Table<News> news, DateTimeOffset now)
    {
        var known = new Table<News>();
        foreach (var note in news)
            if (Times(note.Midnight, note.Repeats).TakeWhile(time => time <= now).ToList() is [.., var last])
                known.Add(note with { Date = DateOnly.FromDateTime(last.UtcDateTime) });
        return known;
    }

    /// <summary>When the first of these entries has to be moved.</summary>
    public static DateTimeOffset GetNextChange(IEnumerable<ISeasonal> entries) =>
        entries.Where(static entry => entry.Repeats is not null).Select(static entry => entry.Over ?? DateTimeOffset.MaxValue)
            .Append(DateTimeOffset.MaxValue).Min();

    /// <summary>When the next of the news comes.</summary>
    public static DateTimeOffset GetNext(IEnumerable<News> news, DateTimeOffset now) =>
        news.Select(note => Times(note.Midnight, note.Repeats).FirstOrDefault(time => time > now, DateTimeOffset.MaxValue))
            .Append(DateTimeOffset.MaxValue).Min();

    static Entry Move<T>(T entry, DateTimeOffset now) where T : Entry, ISeasonal =>
        entry is { Repeats: { } repeats, Over: { } over } && over <= now
            ? entry.Later(Times(over, repeats).First(time => time > now) - over)
            : entry;

    /// <summary>A time, and all at which it comes again. What comes once a year keeps its day.</summary>
    static IEnumerable<DateTimeOffset> Times(DateTimeOffset first, TimeSpan? repeats)
    {
        yield return first;
        if (repeats is not { } pause) yield break;
        var years = pause / Year;
        for (var times = 1; ; times++)
            yield return double.IsInteger(years) ? first.AddYears((int)years * times) : first + pause * times;
    }
}
