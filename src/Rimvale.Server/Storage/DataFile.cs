using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>The file that keeps everything. Each thread that works with it has its own; one of them may write.</summary>
sealed class DataFile : IDisposable
{
    /// <summary>All rights of users other than the file's owner.</summary>
    const UnixFileMode Others = UnixFileMode.GroupRead | UnixFileMode.GroupWrite | UnixFileMode.GroupExecute
        | UnixFileMode.OtherRead | UnixFileMode.OtherWrite | UnixFileMode.OtherExecute;

    /// <summary>The byte in the file's header that says how it is read: 1 without a log of changes (-wal), 2 with one.</summary>
    const int FormByte = 19;

    const byte FormWithoutLog = 1;

    readonly SqliteConnection _connection;
    readonly Dictionary<string, SqliteCommand> _commands = [];

    public DataFile(string path, bool isReadOnly = false)
    {
        // SQLite would let every user of the machine read a new file. It gives -wal and -shm the same rights as the file.
        if (!File.Exists(path)) Create(path);
        _connection = new(Locate(path));
        try
        {
            _connection.Open();
            // Committed changes must survive a power cut. EXTRA includes the switch to WAL: if SQLite's journal of it came back, the file
            // would seem to have no log, and DropForeignLog would delete the one that it has.
            Execute("PRAGMA synchronous = EXTRA");
            Execute("PRAGMA journal_mode = WAL");
            // Whoever commits would have to wait for it.
            Execute("PRAGMA wal_autocheckpoint = 0");
            if (isReadOnly) Execute("PRAGMA query_only = ON");
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// <summary>What is to happen once the changes so far are on the disk. It never does when they are undone.</summary>
    public List<Action> AfterCommit { get; } = [];

    /// <summary>Runs a statement, whose values are called $0, $1 and so on, and answers how many rows it changed.</summary>
    public int Execute(string sql, params ReadOnlySpan<object> values) => Prepare(sql, values).ExecuteNonQuery();

    public List<T> Read<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object> values)
    {
        using var rows = Prepare(sql, values).ExecuteReader();
        var results = new List<T>();
        while (rows.Read()) results.Add(read(rows));
        return results;
    }

    /// <summary>Writes all that is kept by now into another file. Others go on reading and writing.</summary>
    public void CopyTo(string path)
    {
        using var copy = new SqliteConnection(Locate(path));
        copy.Open();
        _connection.BackupDatabase(copy);
    }

    /// <summary>
    /// Notes in the file that no log of changes belongs to it, which <see cref="DropForeignLog"/> relies on. Nobody else may have the file
    /// open.
    /// </summary>
    public void Seal()
    {
        // Another connection would make this wait as long as the timeout.
        using var command = new SqliteCommand("PRAGMA journal_mode = DELETE", _connection) { CommandTimeout = 1 };
        command.ExecuteNonQuery();
    }

    /// <summary>Creates an empty file that only the server's user can read.</summary>
    public static void Create(string path)
    {
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        new FileStream(path, options).Dispose();
    }

    /// <summary>Lets only the server's user read existing data, with the key and everything else that was made beside them.</summary>
    public static void Protect(string path, Action<string> log)
    {
        if (OperatingSystem.IsWindows()) return;
        var full = Path.GetFullPath(path);
        foreach (var file in Directory.EnumerateFiles(Path.GetDirectoryName(full)!))
        {
            if (file != full && file != ServerOptions.KeyFileOf(full) && !file.StartsWith($"{full}-", StringComparison.Ordinal)
                && !file.StartsWith($"{full}.", StringComparison.Ordinal)) continue;
            try
            {
                var mode = File.GetUnixFileMode(file);
                if ((mode & Others) != 0) File.SetUnixFileMode(file, mode & ~Others);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                // Some file systems have no such rights, and the file may belong to another user.
                log($"Other users of this machine may be able to read {file}: {error.Message}");
            }
        }
    }

    /// <summary>
    /// Deletes a log of changes that belongs to another file. It is left behind when a backup is copied over the data of a server that was
    /// killed, and SQLite would mix both.
    /// </summary>
    /// <returns>Whether there was one.</returns>
    public static bool DropForeignLog(string path)
    {
        if (!File.Exists(path) || !File.Exists($"{path}-wal")) return false;
        using (var file = File.OpenRead(path))
        {
            // SQLite changes this byte on the disk before it begins a log, and removes the log before it changes the byte back.
            file.Position = FormByte;
            if (file.ReadByte() != FormWithoutLog) return false;
        }
        RetryingFile.Delete($"{path}-wal");
        RetryingFile.Delete($"{path}-shm");
        return true;
    }

    /// <summary>Deletes a file that nobody has open, with what a crash has left beside it.</summary>
    public static void Delete(string path)
    {
        foreach (var part in (string[])["", "-wal", "-shm", "-journal"]) RetryingFile.Delete(path + part);
    }

    public void Dispose()
    {
        foreach (var command in _commands.Values) command.Dispose();
        _connection.Dispose();
    }

    static string Locate(string path) => new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString();

    SqliteCommand Prepare(string sql, ReadOnlySpan<object> values)
    {
        if (!_commands.TryGetValue(sql, out var command))
        {
            command = _connection.CreateCommand();
            command.CommandText = sql;
            _commands.Add(sql, command);
        }
        command.Parameters.Clear();
        for (var i = 0; i < values.Length; i++) command.Parameters.AddWithValue($"${i}", values[i]);
        return command;
    }
}
