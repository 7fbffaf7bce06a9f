using System.Collections.Concurrent;
using System.Diagnostics;
using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>
/// The access to the data. All changes are made one after the other on a thread of their own, and their results are returned only when they
/// are on the disk. Writing to the disk takes far longer than the changes themselves, so waiting changes are written together.
/// </summary>
sealed class Database : IDisposable
{
    /// <summary>The maximum number of changes that are written together. With more, the first one would have to wait too long.</summary>
    const int LargestGroup = 64;

    /// <summary>
    /// The write-ahead log is emptied once it is longer than this, in pages. That blocks all changes for a moment, so it is done rarely.
    /// </summary>
    const int LongestLog = 10_000;

    /// <summary>
    /// The error code for a read-only disk on Linux and macOS. No server can be using the data there, so waiting for one is no use.
    /// </summary>
    const int ReadOnlyDisk = 30;

    static readonly TimeSpan Pause = TimeSpan.FromSeconds(10);

    /// <summary>How long to wait until another server releases the data. A server that is stopping takes less.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    readonly FaultLog _faults;
    readonly FileStream _claim;
    readonly DataFile _file;
    readonly Players _players;
    readonly BlockingCollection<Job> _waiting = [];
    readonly Thread _thread;
    readonly Thread _tidying;
    readonly ManualResetEventSlim _end = new();
    volatile bool _isLogLong;

    /// <exception cref="DataInUseException">Another server is using the data.</exception>
    public Database(string path, Action<string>? log = null, FaultLog? faults = null)
    {
        log ??= static _ => { };
        _faults = faults ?? new(log, TimeProvider.System);
        // Two servers wouldn't notice each other's changes, such as new accounts.
        _claim = Lock($"{path}.in-use");
        try
        {
            DataFile.Protect(path, log);
            if (DataFile.DropForeignLog(path))
                log($"{path} was replaced by another file. Changes to the old file were left in {path}-wal, and were deleted.");
            Rescued = Rescue.Mend(path, log);
            _file = new(path);
            Schema.Update(_file);
            ServerIdentity.Create(_file);
            LastChange = ServerClock.ReadLastChange(_file);
            Public = new(_file);
            Secrets = new(_file);
            _players = new(_file, Public);
            ForPlayers = new(path, 4, Public);
            ForStrangers = new(path, 1, Public);
        }
        catch
        {
            _file?.Dispose();
            _claim.Dispose();
            throw;
        }
        _thread = new(Work) { IsBackground = true, Name = "Game server's writer" };
        _thread.Start();
        _tidying = new(() => Tidy(path)) { IsBackground = true, Name = "Game server's tidying" };
        _tidying.Start();
    }

    /// <summary>How the data were recovered if they were damaged or missing, otherwise null.</summary>
    public RescuedData? Rescued { get; }

    /// <summary>When the data were last changed before this server started.</summary>
    public DateTimeOffset LastChange { get; }

    public PublicPlayers Public { get; }

    public Secrets Secrets { get; }

    /// <summary>Runs the read-only requests of players.</summary>
    public ReadConnectionPool ForPlayers { get; }

    /// <summary>
    /// Runs read-only requests that don't prove who sent them. They have a connection of their own, so that players never wait for them.
    /// </summary>
    public ReadConnectionPool ForStrangers { get; }

    /// <summary>Runs some work that changes the data. If it throws, its changes are undone.</summary>
    public Task<T> Change<T>(Func<Players, T> work)
    {
        var job = new Job<T>(work);
        _waiting.Add(job);
        return job.Answer;
    }

    /// <summary>Finishes all work that was requested, then closes the data.</summary>
    public void Dispose()
    {
        ForPlayers.Dispose();
        ForStrangers.Dispose();
        _waiting.CompleteAdding();
        _thread.Join();
        _end.Set();
        _tidying.Join();
        _end.Dispose();
        _waiting.Dispose();
        try
        {
            _file.EndWalMode();
        }
        catch (SqliteException)
        {
            // The disk is full, or a reader is still open. The data are complete all the same.
        }
        _file.Dispose();
        _claim.Dispose();
    }

    /// <summary>Creates and locks a file, until the returned stream is disposed or the program ends, even if it crashes.</summary>
    /// <exception cref="DataInUseException">Another server has locked the file, and doesn't release it soon.</exception>
    internal static FileStream Lock(string path)
    {
        for (var start = Stopwatch.GetTimestamp(); ; Thread.Sleep(50))
        {
            try
            {
                return new(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException error) when (error.HResult is not ReadOnlyDisk && File.Exists(path))
            {
                if (Stopwatch.GetElapsedTime(start) > Patience)
                    throw new DataInUseException("Another server or an older game is using these data. Close it first.", error);
            }
        }
    }

    void Work()
    {
        foreach (var first in _waiting.GetConsumingEnumerable())
        {
            List<Job> group = [first];
            while (group.Count < LargestGroup && _waiting.TryTake(out var next)) group.Add(next);
            try
            {
                _file.Execute("BEGIN IMMEDIATE");
                foreach (var job in group) Do(job);
                _file.Execute("COMMIT");
            }
            catch (Exception error)
            {
                // Most likely the disk is full or unavailable. None of the group's changes was saved, so all its jobs must fail.
                Abandon();
                _file.AfterCommit.Clear();
                foreach (var job in group) job.Fail(error);
            }
            foreach (var action in _file.AfterCommit) Try(action);
            _file.AfterCommit.Clear();
            foreach (var job in group) job.Finish();
            if (_isLogLong) Try(EmptyLog);
        }
    }

    /// <summary>Runs an action whose result no request needs. An error is only logged, so that the thread goes on.</summary>
    void Try(Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            _faults.Tell(nameof(Database), error);
        }
    }

    /// <summary>
    /// Regularly moves changes from the write-ahead log into the data file, and renews the spare copy. Other threads can write meanwhile;
    /// their changes stay in the log until the next time.
    /// </summary>
    void Tidy(string path)
    {
        using var file = new DataFile(path);
        var copy = new SpareCopy(path);
        while (!_end.Wait(Pause)) Try(() =>
        {
            try
            {
                _isLogLong = file.Read("PRAGMA wal_checkpoint(PASSIVE)", static row => row.GetInt32(1))[0] > LongestLog;
            }
            catch (SqliteException)
            {
                // The disk is full. The changes stay in the log, where SQLite finds them as well.
            }
            // While the copy is made, the log can't be emptied. So a long log has to be emptied first.
            if (!_isLogLong) copy.Renew(file);
        });
        Try(() => copy.Renew(file, isLast: true));
    }

    /// <summary>
    /// Moves the rest of the changes from the log into the data file, so that the log starts from its beginning again. With constant
    /// changes, it would otherwise grow without end.
    /// </summary>
    void EmptyLog()
    {
        try
        {
            _isLogLong = _file.Read("PRAGMA wal_checkpoint(TRUNCATE)", static row => row.GetInt32(0))[0] != 0;
        }
        catch (SqliteException)
        {
            // The disk is full. Tidy sets this to true again if the log is still too long.
            _isLogLong = false;
        }
    }

    void Do(Job job)
    {
        _file.SetSavepoint();
        try
        {
            job.Run(_players);
            _players.Save();
        }
        catch (Exception error)
        {
            job.Fail(error);
            try
            {
                _players.RollBack();
            }
            catch (SqliteException) when (error is SqliteException)
            {
                // SQLite has undone the whole transaction, so all jobs of the group must fail.
                throw error;
            }
        }
        _file.ReleaseSavepoint();
    }

    void Abandon()
    {
        try
        {
            _file.Execute("ROLLBACK");
        }
        catch (SqliteException)
        {
            // SQLite has already undone the transaction because of the error.
        }
    }
}

/// <summary>The error that another process is using the data.</summary>
public sealed class DataInUseException(string message, Exception inner) : IOException(message, inner);
