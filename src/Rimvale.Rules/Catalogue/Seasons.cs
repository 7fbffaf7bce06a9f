namespace Rimvale.Rules.Catalogue;

/// <summary>An entry that is available for a limited time, and that may return.</summary>
interface ISeasonal
{
    /// <summary>When the entry has completely ended, so that its next run can be announced. Null if it doesn't end.</summary>
    DateTimeOffset? Over { get; }

    /// <summary>The time from one start to the next, or null if the entry doesn't return.</summary>
    TimeSpan? Repeats { get; }

    /// <summary>Returns the same entry with all of its times delayed.</summary>
    /// <param name="delay">Returns the later time for a time of this entry.</param>
    Entry Later(Func<DateTimeOffset, DateTimeOffset> delay);
}

/// <summary>Methods that move recurring entries to their next run, once the run before it has completely ended.</summary>
static class Seasons
{
    public static readonly TimeSpan Year = TimeSpan.FromDays(365.2425);

    public static Table<T> At<T>(Table<T> entries, DateTimeOffset now) where T : Entry, ISeasonal
    {
        var moved = new Table<T>();
        foreach (var entry in entries) moved.Add((T)Move(entry, now));
        return moved;
    }

    /// <summary>Returns the news that has appeared by now. Recurring news gets the date on which it last appeared.</summary>
    public static Table<News> At(Table<News> news, DateTimeOffset now)
    {
        var known = new Table<News>();
        foreach (var note in news)
            if (Times(note.Midnight, note.Repeats).TakeWhile(time => time <= now).ToList() is [.., var last])
                known.Add(note with { Date = DateOnly.FromDateTime(last.UtcDateTime) });
        return known;
    }

    /// <summary>Returns when the first of these entries ends and must be moved to its next run.</summary>
    public static DateTimeOffset GetNextChange(IEnumerable<ISeasonal> entries) =>
        entries.Where(static entry => entry.Repeats is not null).Select(static entry => entry.Over ?? DateTimeOffset.MaxValue)
            .Append(DateTimeOffset.MaxValue).Min();

    /// <summary>Returns when the next piece of news appears.</summary>
    public static DateTimeOffset GetNext(IEnumerable<News> news, DateTimeOffset now) =>
        news.Select(note => Times(note.Midnight, note.Repeats).FirstOrDefault(time => time > now, DateTimeOffset.MaxValue))
            .Append(DateTimeOffset.MaxValue).Min();

    static Entry Move<T>(T entry, DateTimeOffset now) where T : Entry, ISeasonal
    {
        Entry moved = entry;
        if (entry.Repeats is { } repeats)
            for (var runs = 1; moved is ISeasonal { Over: { } over } && over <= now; runs++)
                moved = entry.Later(time => Delay(time, repeats, runs));
        return moved;
    }

    /// <summary>Returns a time in the first run, followed by the same time in each later run.</summary>
    static IEnumerable<DateTimeOffset> Times(DateTimeOffset first, TimeSpan? repeats)
    {
        yield return first;
        if (repeats is not { } pause) yield break;
        for (var runs = 1; ; runs++) yield return Delay(first, pause, runs);
    }

    /// <summary>
    /// Returns the time in a later run that corresponds to a time in the first one. If the period is a whole number of years, the date
    /// stays the same.
    /// </summary>
    /// <param name="runs">The number of runs between the two times.</param>
    static DateTimeOffset Delay(DateTimeOffset first, TimeSpan repeats, int runs)
    {
        var years = repeats / Year;
        return double.IsInteger(years) ? first.AddYears((int)years * runs) : first + repeats * runs;
    }
}
