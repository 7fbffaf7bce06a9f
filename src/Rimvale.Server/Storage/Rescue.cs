using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>What became of data that were damaged or gone.</summary>
/// <param name="Aside">Where the damaged file is now, if there was one.</param>
/// <param name="CopyTime">When the copy was made from which players had to be taken; nothing when none had to.</param>
public sealed record RescuedData(string? Aside, DateTimeOffset? CopyTime);

/// <summary>
/// Lets a server whose data are damaged or gone go on with all that can still be read of them, and with the <see cref="SpareCopy"/> for the rest. The
/// damaged file is kept.
/// </summary>
static class Rescue
{
    // As SQLite counts its errors. The first is what it says of a document that is none.
    const int Malformed = 1;
    const int Damaged = 11;
    const int NoDatabase = 26;

    /// <summary>
    /// Lets nobody come back who had gone, and gives those whose account is lost their secret again, which also stands beside the player: whoever named them
    /// first would get their game. A player whose account and player are both lost can log in again, but an account without its player would keep them out.
    /// </summary>
    const string MatchAccounts = """
        DELETE FROM players WHERE id IN (SELECT id FROM accounts WHERE forgotten > 0);
        DELETE FROM accounts WHERE forgotten = 0 AND id NOT IN (SELECT id FROM players);
        INSERT OR IGNORE INTO accounts (id, secret, login)
            SELECT id, iif(length(secret) = 64, secret, hex(randomblob(32))), hex(randomblob(32)) FROM players WHERE secret <> '';
        """;

    /// <summary>Lets each team look whether all its members could be saved.</summary>
    internal const string WakeTeams = "UPDATE gatherings SET state = json_set(state, '$.due', 0) WHERE kind = 'team'";

    /// <returns>Nothing when all is well.</returns>
    public static RescuedData? Mend(string path, Action<string> log)
    {
        var copy = SpareCopy.PathOf(path);
        if (!File.Exists(path) && !File.Exists(copy) || FindFault(path) is not { } fault) return null;

        // Everything stays where it is until this is whole: the disk may be full.
        var fresh = $"{path}.rescued";
        DataFile.Delete(fresh);
        DataFile.Create(fresh);
        int saved, copied;
        using (var file = new DataFile(fresh))
        {
            copied = Fill(file, path, copy);
            saved = file.Read("SELECT count(*) FROM players", static row => row.GetInt32(0))[0];
            file.Execute("PRAGMA wal_checkpoint(TRUNCATE)");
        }
        var aside = Replace(path, fresh);

        DateTimeOffset? copyTime = copied > 0 ? File.GetLastWriteTimeUtc(copy) : null;
        log($"{path} was damaged or gone{(aside is null ? "" : $", and is kept as {aside}")}: {fault}");
        log($"{saved} players could be saved{(copied > 0 ? $", {copied} of them as they were at {copyTime:u}" : "")}.");
        return new(aside, copyTime);
    }

    /// <summary>Why nobody can work with a file; nothing when they can.</summary>
    public static string? FindFault(string path)
    {
        if (!File.Exists(path)) return "It was gone.";
        if (new FileInfo(path).Length == 0) return "It was empty.";
        try
        {
            using var file = new DataFile(path);
            if (file.Read("PRAGMA quick_check(1)", static row => row.GetString(0)) is not ["ok"]) return "Some of its pages are wrong.";
            // SQLite doesn't look into all that the pages hold.
            return Table.ReadAll(file)
                .Find(table => table.HasDocuments
                    && file.Read($"SELECT 1 FROM {table.Name} WHERE NOT json_valid(state) LIMIT 1", static _ => true) is not []) is { } bad
                ? $"Some of its {bad.Name} are wrong."
                : null;
        }
        catch (SqliteException error) when (error.SqliteErrorCode is Malformed or Damaged or NoDatabase)
        {
            return error.Message;
        }
    }

    /// <summary>Puts a file in the place of the damaged one, and answers where that is now.</summary>
    static string? Replace(string path, string fresh)
    {
        var number = 1;
        while (File.Exists($"{path}.{number}.aside") || File.Exists($"{path}.{number}.aside-wal")) number++;
        var aside = $"{path}.{number}.aside";
        // What was written last may still stand in the log of changes. It must not be taken for the new file's.
        foreach (var part in (string[])["-wal", "-shm"])
            if (File.Exists(path + part))
                RetryingFile.Move(path + part, aside + part);
        RetryingFile.Replace(fresh, path, backup: aside);
        return File.Exists(aside) ? aside : null;
    }

    /// <summary>Takes over what can be read, and the rest from the copy. Answers how many players had to be taken from there.</summary>
    static int Fill(DataFile to, string path, string copyPath)
    {
        using var damaged = Open(path);
        using var copy = Open(copyPath);
        // They may be of an older server.
        Schema.Update(to, (damaged ?? copy)?.Read("PRAGMA user_version", static row => row.GetInt32(0))[0]);
        var copied = 0;
        to.Execute("BEGIN IMMEDIATE");
        foreach (var table in Table.ReadAll(to))
        {
            if (damaged is not null) table.Read(damaged, row => table.Add(to, row));
            if (copy is not null) table.Read(copy, row =>
            {
                if (table.Find(to, row) is not null) return;
                object[]? newer = null;
                try
                {
                    // Who isn't there, though the place is whole, had gone.
                    if (damaged is not null && (newer = table.Find(damaged, row)) is null) return;
                }
                catch (SqliteException)
                {
                    // Here is the damage.
                }
                if ((newer is null || !table.Add(to, newer)) && table.Add(to, row) && table.Name is "players") copied++;
            });
        }
        to.Execute("COMMIT");
        Schema.Update(to);
        to.Execute(MatchAccounts);
        to.Execute(WakeTeams);
        return copied;
    }

    static DataFile? Open(string path)
    {
        if (!File.Exists(path)) return null;
        DataFile? file = null;
        try
        {
            file = new(path);
            // Without its list of tables nothing is found.
            return Table.ReadAll(file) is [] ? throw new InvalidDataException() : file;
        }
        catch (Exception error) when (error is SqliteException or InvalidDataException)
        {
            file?.Dispose();
            return null;
        }
    }

    /// <param name="Columns">All that is written into it.</param>
    /// <param name="Key">The columns by whose order the rows lie in the file.</param>
    sealed record Table(string Name, string[] Columns, string[] Key)
    {
        const string All = """
            SELECT one.name, iif(one.wr, '', 'rowid,') || group_concat(cell.name), iif(one.wr, group_concat(cell.name) FILTER (WHERE cell.pk > 0), 'rowid')
            FROM pragma_table_list AS one JOIN pragma_table_info(one.name) AS cell WHERE one.schema = 'main' AND one.name NOT LIKE 'sqlite_%' GROUP BY one.name
            """;

        readonly string _columns = string.Join(", ", Columns);

        readonly string _insert = $"""
            INSERT OR IGNORE INTO {Name} ({string.Join(", ", Columns)}) SELECT {string.Join(", ", Columns.Select(static (_, i) => $"${i}"))}
            WHERE {(Columns.IndexOf("state") is >= 0 and var state ? $"json_valid(${state})" : "true")}
            """;

        public static List<Table> ReadAll(DataFile file) =>
            file.Read(All, static row => new Table(row.GetString(0), row.GetString(1).Split(','), row.GetString(2).Split(',')));

        /// <summary>Whether each row is mostly one document.</summary>
        public bool HasDocuments => Columns.Contains("state");

        /// <summary>Reads what can be read from both ends up to the damage.</summary>
        public void Read(DataFile file, Action<object[]> take)
        {
            foreach (var direction in (string[])["ASC", "DESC"])
            {
                var isTaken = true;
                try
                {
                    file.Read(
                        $"SELECT {_columns} FROM {Name} NOT INDEXED ORDER BY {string.Join(", ", Key.Select(key => $"{key} {direction}"))}",
                        row =>
                        {
                            var cells = GetCells(row);
                            isTaken = false;
                            take(cells);
                            return isTaken = true;
                        });
                    return;
                }
                catch (SqliteException) when (isTaken)
                {
                    // Here is the damage. The other end may be whole.
                }
            }
        }

        /// <summary>Finds the row with the same key as another.</summary>
        public object[]? Find(DataFile file, object[] other) =>
            file.Read(
                $"SELECT {_columns} FROM {Name} WHERE {string.Join(" AND ", Key.Select(static (key, i) => $"{key} = ${i}"))}", GetCells,
                [.. Key.Select(key => other[Columns.IndexOf(key)])]) is [var row] ? row : null;

        /// <summary>Adds a row, unless it is there or damaged.</summary>
        public bool Add(DataFile file, object[] row) => file.Execute(_insert, row) > 0;

        static object[] GetCells(SqliteDataReader row)
        {
            var cells = new object[row.FieldCount];
            row.GetValues(cells);
            return cells;
        }
    }
}
