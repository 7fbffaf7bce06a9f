using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>The file that keeps everything. Each thread that works with it has its own; one of them may write.</summary>
sealed class DataFile : IDisposable
{
    readonly SqliteConnection _connection;
    readonly Dictionary<string, SqliteCommand> _commands = [];

    public DataFile(string path, bool isReadOnly = false)
    {
        _connection = new(Locate(path));
        try
        {
            _connection.Open();
            // What is committed is on the disk, not only on its way there.
            Execute("PRAGMA journal_mode = WAL");
            Execute("PRAGMA synchronous = FULL");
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
    public List<Action> WhenKept { get; } = [];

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

    /// <summary>Makes an empty file that only those can read who can read another one: it will hold the same secrets.</summary>
    public static void Create(string path, string like)
    {
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = File.Exists(like) ? File.GetUnixFileMode(like) : UnixFileMode.UserRead | UnixFileMode.UserWrite;
        new FileStream(path, options).Dispose();
    }

    /// <summary>Deletes a file that nobody has open, with what a crash has left beside it.</summary>
    public static void Delete(string path)
    {
        foreach (var part in (string[])["", "-wal", "-shm"]) File.Delete(path + part);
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
