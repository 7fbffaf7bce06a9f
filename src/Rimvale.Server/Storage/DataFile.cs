using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>
/// A connection to the database file. Each thread needs its own, and only one of them may change the data.
/// </summary>
sealed class DataFile : IDisposable
{
    /// <summary>All permissions of users other than the file's owner.</summary>
    const UnixFileMode Others = UnixFileMode.GroupRead | UnixFileMode.GroupWrite | UnixFileMode.GroupExecute
        | UnixFileMode.OtherRead | UnixFileMode.OtherWrite | UnixFileMode.OtherExecute;

    /// <summary>
    /// The position of a byte in the file's header: it is 1 if the file has no write-ahead log (-wal), and 2 if it has one.
    /// </summary>
    const int FormByte = 19;

    const byte FormWithoutLog = 1;

    readonly SqliteConnection _connection;
    readonly Dictionary<string, SqliteCommand> _commands = [];

    /// <summary>The number of actions in <see cref="AfterCommit"/> when the savepoint was set.</summary>
    int _actionsAtSavepoint;

    public DataFile(string path, bool isReadOnly = false)
    {
        // SQLite would create a file that every user of the machine can read. The -wal and -shm files get the same permissions as this one.
        if (!File.Exists(path)) Create(path);
        _connection = new(Locate(path));
        try
        {
            _connection.Open();
            // Committed changes must survive a power cut. EXTRA also protects the switch to WAL mode: if a power cut undid the switch, the
            // file would seem to have no log, and DropForeignLog would delete its log.
            Execute("PRAGMA synchronous = EXTRA");
            Execute("PRAGMA journal_mode = WAL");
            // Otherwise, some requests would have to wait for a checkpoint when they commit. Database.Tidy makes checkpoints instead.
            Execute("PRAGMA wal_autocheckpoint = 0");
            if (isReadOnly) Execute("PRAGMA query_only = ON");
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    /// <summary>
    /// Actions to run once the current changes are on the disk. They are dropped if the changes are undone. Everything that a request
    /// changes outside the database, such as caches or the matchmaker, belongs here.
    /// </summary>
    public List<Action> AfterCommit { get; } = [];

    /// <summary>
    /// Sets a savepoint in the open transaction. <see cref="RollBackToSavepoint"/> undoes everything after it, and keeps what is before it.
    /// </summary>
    public void SetSavepoint()
    {
        _actionsAtSavepoint = AfterCommit.Count;
        Execute("SAVEPOINT request");
    }

    /// <summary>Undoes all changes since the savepoint, and drops the actions that were added since. The savepoint stays set.</summary>
    public void RollBackToSavepoint()
    {
        AfterCommit.RemoveRange(_actionsAtSavepoint, AfterCommit.Count - _actionsAtSavepoint);
        Execute("ROLLBACK TO request");
    }

    public void ReleaseSavepoint() => Execute("RELEASE request");

    /// <summary>Runs a statement with the parameters $0, $1 and so on, and returns the number of rows that it changed.</summary>
    public int Execute(string sql, params ReadOnlySpan<object> values) => Prepare(sql, values).ExecuteNonQuery();

    public List<T> Read<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object> values)
    {
        using var rows = Prepare(sql, values).ExecuteReader();
        var results = new List<T>();
        while (rows.Read()) results.Add(read(rows));
        return results;
    }

    /// <summary>Copies all current data into another file. Other connections can read and write meanwhile.</summary>
    public void CopyTo(string path)
    {
        using var copy = new SqliteConnection(Locate(path));
        copy.Open();
        _connection.BackupDatabase(copy);
    }

    /// <summary>
    /// Ends WAL mode and removes the log. The file's header then says that there is no log, which <see cref="DropForeignLog"/> relies on.
    /// No other connection may be open.
    /// </summary>
    public void EndWalMode()
    {
        // With another connection open, this waits until the timeout, so keep it short.
        using var command = new SqliteCommand("PRAGMA journal_mode = DELETE", _connection) { CommandTimeout = 1 };
        command.ExecuteNonQuery();
    }

    /// <summary>Creates an empty file. On Linux and macOS, only the server's user can read it.</summary>
    public static void Create(string path)
    {
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        new FileStream(path, options).Dispose();
    }

    /// <summary>
    /// Removes other users' access to an existing data file and to the files that belong to it, such as the key, the log and the spare
    /// copy.
    /// </summary>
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
                // Some file systems have no permissions, and the file may belong to another user.
                log($"Other users of this machine may be able to read {file}: {error.Message}");
            }
        }
    }

    /// <summary>
    /// Deletes a write-ahead log that belongs to another data file. It is left over when somebody copies a backup over the data of a server
    /// that was killed, and SQLite would mix the two.
    /// </summary>
    /// <returns>Whether there was such a log.</returns>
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

    /// <summary>Deletes a data file that isn't open, and the files that a crash may have left beside it.</summary>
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
