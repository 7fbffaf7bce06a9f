using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>Lets a server whose data are damaged begin anew, with all that can still be read of them. The damaged file is kept.</summary>
static class Rescue
{
    // As SQLite counts its errors.
    const int Damaged = 11;
    const int NoDatabase = 26;

    /// <summary>A player whose account is lost can log in again, but an account without its player would keep them out.</summary>
    const string DropStrays = "DELETE FROM accounts WHERE id NOT IN (SELECT id FROM players)";

    /// <summary>Lets each team look whether all its members could be saved.</summary>
    internal const string WakeTeams = "UPDATE gatherings SET state = json_set(state, '$.due', 0) WHERE kind = 'team'";

    /// <summary>All tables with what is written into them, and the order in which their rows lie in the file.</summary>
    const string Tables = """
        SELECT one.name, group_concat(cell.name, ', '), iif(one.wr, max(iif(cell.pk = 1, cell.name, '')), 'rowid')
        FROM pragma_table_list AS one JOIN pragma_table_info(one.name) AS cell WHERE one.schema = 'main' AND one.name NOT LIKE 'sqlite_%' GROUP BY one.name
        """;

    /// <returns>Where the damaged file is now; nothing when all is well.</returns>
    public static string? SetAsideIfDamaged(string path, Action<string> log)
    {
        if (FindFault(path) is not { } fault) return null;
        var number = 1;
        while (File.Exists($"{path}.{number}.aside")) number++;
        var aside = $"{path}.{number}.aside";
        // What was written last may still stand in the log of changes.
        foreach (var part in (string[])["", "-wal", "-shm"])
            if (File.Exists(path + part))
                File.Move(path + part, aside + part);

        using var fresh = new DataFile(path);
        Schema.Update(fresh);
        fresh.Execute("BEGIN IMMEDIATE");
        var saved = Save(aside, fresh);
        fresh.Execute(DropStrays);
        fresh.Execute(WakeTeams);
        fresh.Execute("COMMIT");
        log($"{path} was damaged and is kept as {aside}. {saved} players could be saved. {fault}");
        return aside;
    }

    static string? FindFault(string path)
    {
        if (!File.Exists(path)) return null;
        if (new FileInfo(path).Length == 0 && new FileInfo($"{path}-wal") is not { Exists: true, Length: > 0 }) return "It was empty.";
        try
        {
            using var file = new DataFile(path);
            return file.Read("PRAGMA quick_check(1)", static row => row.GetString(0)) is ["ok"] ? null : "Some of its pages are wrong.";
        }
        catch (SqliteException error) when (error.SqliteErrorCode is Damaged or NoDatabase)
        {
            return error.Message;
        }
    }

    /// <summary>Takes over what can be read, from both ends up to the damage. Answers how many players that are.</summary>
    static int Save(string from, DataFile to)
    {
        foreach (var (table, columns, order) in to.Read(Tables, static row => (row.GetString(0), row.GetString(1), row.GetString(2))))
        {
            var values = string.Join(", ", columns.Split(", ").Select(static (_, i) => $"${i}"));
            foreach (var direction in (string[])["ASC", "DESC"])
            {
                try
                {
                    using var damaged = new DataFile(from);
                    damaged.Read($"SELECT {columns} FROM {table} NOT INDEXED ORDER BY {order} {direction}", row =>
                    {
                        var cells = new object[row.FieldCount];
                        row.GetValues(cells);
                        return to.Execute($"INSERT OR IGNORE INTO {table} ({columns}) VALUES ({values})", cells);
                    });
                    break;
                }
                catch (SqliteException)
                {
                    // Here is the damage. The other end may be whole.
                }
            }
        }
        return to.Read("SELECT count(*) FROM players", static row => row.GetInt32(0))[0];
    }
}
