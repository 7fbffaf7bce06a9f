using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>The result of recovering data that were damaged or missing.</summary>
/// <param name="Aside">The path to which the damaged file was moved, or null if the file was missing.</param>
/// <param name="CopyTime">When the spare copy was made, if players had to be restored from it. Otherwise null.</param>
public sealed record RescuedData(string? Aside, DateTimeOffset? CopyTime);

/// <summary>
/// The recovery of data that are damaged or missing. All that can still be read is used, and the rest comes from the
/// <see cref="SpareCopy"/>. The damaged file is kept.
/// </summary>
static class Rescue
{
    // SQLite's error codes. Malformed is the code for a document that isn't valid JSON.
    const int Malformed = 1;
    const int Damaged = 11;
    const int NoDatabase = 26;

    /// <summary>
    /// Makes the players and their accounts match again. Players whose account was deleted must not come back. Other accounts without a
    /// player are removed: a game that repeats its first login would get an error each time. A lost account gets its secret from the copy
    /// that is stored with the player; otherwise anybody could take over the player by logging in first.
    /// </summary>
    const string MatchAccounts = """
        DELETE FROM players WHERE id IN (SELECT id FROM accounts WHERE is_deleted);
        DELETE FROM accounts WHERE NOT is_deleted AND id NOT IN (SELECT id FROM players);
        INSERT OR IGNORE INTO accounts (id, secret, login)
            SELECT id, iif(length(secret) = 64, secret, hex(randomblob(32))), hex(randomblob(32)) FROM players WHERE secret <> '';
        """;

    /// <summary>Marks all teams as due, so that each removes the members who couldn't be recovered.</summary>
    internal const string WakeTeams = "UPDATE gatherings SET state = json_set(state, '$.due', 0) WHERE kind = 'team'";

    /// <returns>Null if nothing had to be recovered.</returns>
    public static RescuedData? Mend(string path, Action<string> log)
    {
        var copy = SpareCopy.PathOf(path);
        if (!File.Exists(path) && !File.Exists(copy) || FindFault(path) is not { } fault) return null;

        // Complete the new file before moving the damaged one, because the disk may be full.
        var fresh = $"{path}.rescued";
        var copyTime = File.GetLastWriteTimeUtc(copy);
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

        log($"{path} couldn't be used. {fault}{(aside is null ? "" : $" The old file is kept as {aside}.")}");
        log($"{saved} players were recovered{(copied > 0 ? $", {copied} of them as they were at {copyTime:u}" : "")}.");
        return new(aside, copied > 0 ? copyTime : null);
    }

    /// <summary>Returns why a data file can't be used, or null if it is sound.</summary>
    public static string? FindFault(string path)
    {
        if (!File.Exists(path)) return "It is missing.";
        if (new FileInfo(path).Length == 0) return "It is empty.";
        try
        {
            using var file = new DataFile(path);
            if (file.Read("PRAGMA quick_check(1)", static row => row.GetString(0)) is not ["ok"]) return "Some of its pages are damaged.";
            // SQLite doesn't check the JSON documents in the pages.
            return Table.ReadAll(file)
                .Find(table => table.HasDocuments
                    && file.Read($"SELECT 1 FROM {table.Name} WHERE NOT json_valid(state) LIMIT 1", static _ => true) is not []) is { } bad
                ? $"The table \"{bad.Name}\" contains invalid JSON."
                : null;
        }
        catch (SqliteException error) when (error.SqliteErrorCode is Malformed or Damaged or NoDatabase)
        {
            return error.Message;
        }
    }

    /// <summary>Puts a new file in the place of the damaged one. Returns where the damaged one is now, or null if there was none.</summary>
    static string? Replace(string path, string fresh)
    {
        var number = 1;
        while (File.Exists($"{path}.{number}.aside") || File.Exists($"{path}.{number}.aside-wal")) number++;
        var aside = $"{path}.{number}.aside";
        // Keep the damaged file's log, because it may contain the last changes. SQLite must not take it for the log of the new file.
        foreach (var part in (string[])["-wal", "-shm"])
            if (File.Exists(path + part))
                RetryingFile.Move(path + part, aside + part);
        RetryingFile.Replace(fresh, path, backup: aside);
        return File.Exists(aside) ? aside : null;
    }

    /// <summary>
    /// Copies all that can be read from the damaged file, and the rest from the spare copy. Returns how many players came from the copy.
    /// </summary>
    static int Fill(DataFile to, string path, string copyPath)
    {
        using var damaged = Open(path);
        using var copy = Open(copyPath);
        // Begin with the same version of the tables as in the files, which may come from an older server. The copy may be older still, if
        // the data were damaged soon after an update.
        int? version = (damaged ?? copy)?.Read("PRAGMA user_version", static row => row.GetInt32(0))[0];
        Schema.Update(to, version);
        if (copy is not null) Schema.Update(copy, version);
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
                    // If the damaged file can be read here and doesn't have the row, the row was deleted after the copy was made.
                    if (damaged is not null && (newer = table.Find(damaged, row)) is null) return;
                }
                catch (SqliteException)
                {
                    // The row is in the damaged part of the file.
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
            // Without the list of its tables, nothing in the file can be found.
            return Table.ReadAll(file) is [] ? throw new InvalidDataException() : file;
        }
        catch (Exception error) when (error is SqliteException or InvalidDataException)
        {
            file?.Dispose();
            return null;
        }
    }

    /// <param name="Columns">All columns that are stored, not computed.</param>
    /// <param name="Key">The columns by which the rows are sorted in the file.</param>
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

        /// <summary>Whether the table stores a JSON document in each row.</summary>
        public bool HasDocuments => Columns.Contains("state");

        /// <summary>Reads the rows from the beginning up to the damage, if there is any, and then from the end back to it.</summary>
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
                    // The next row is damaged. The rows at the other end of the table may still be readable.
                }
            }
        }

        /// <summary>Returns the row with the same key as another row, or null.</summary>
        public object[]? Find(DataFile file, object[] other) =>
            file.Read(
                $"SELECT {_columns} FROM {Name} WHERE {string.Join(" AND ", Key.Select(static (key, i) => $"{key} = ${i}"))}", GetCells,
                [.. Key.Select(key => other[Columns.IndexOf(key)])]) is [var row] ? row : null;

        /// <summary>
        /// Adds a row, unless there already is one with its key or its document is damaged. Returns whether it was added.
        /// </summary>
        public bool Add(DataFile file, object[] row) => file.Execute(_insert, row) > 0;

        static object[] GetCells(SqliteDataReader row)
        {
            var cells = new object[row.FieldCount];
            row.GetValues(cells);
            return cells;
        }
    }
}
