using System.Collections.Concurrent;
using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>
/// Does all work on the data. What changes them is done one after the other on a thread of its own, so that none meets another halfway, and
/// an answer leaves only when what it tells is on the disk. Getting it there takes far longer than the work itself, so all that wait go
/// together.
/// </summary>
sealed class Database : IDisposable
{
    /// <summary>So many go together at most, lest the first waits for long.</summary>
    const int LargestGroup = 64;

    static readonly TimeSpan Pause = TimeSpan.FromSeconds(10);

    readonly DataFile _file;
    readonly Players _players;
    readonly BlockingCollection<Job> _waiting = [];
    readonly Thread _thread;
    readonly Thread _tidying;
    readonly ManualResetEventSlim _end = new();

    public Database(string path)
    {
        _file = new(path);
        try
        {
            Schema.Update(_file);
            Public = new(_file);
            Secrets = new(_file);
            _players = new(_file, Public);
            ForPlayers = new(path, 4, Public);
            ForStrangers = new(path, 1, Public);
        }
        catch
        {
            _file.Dispose();
            throw;
        }
        _thread = new(Work) { IsBackground = true, Name = "Game server's writer" };
        _thread.Start();
        _tidying = new(() => Tidy(path)) { IsBackground = true, Name = "Game server's tidying" };
        _tidying.Start();
    }

    public PublicPlayers Public { get; }

    public Secrets Secrets { get; }

    /// <summary>Answer what players ask.</summary>
    public Readers ForPlayers { get; }

    /// <summary>Answer those who don't prove who they are, so that however many they are, no player waits for them.</summary>
    public Readers ForStrangers { get; }

    /// <summary>Does some work that changes the data. When it throws, nothing of it is kept.</summary>
    public Task<T> Change<T>(Func<Players, T> work)
    {
        var job = new Job<T>(work);
        _waiting.Add(job);
        return job.Answer;
    }

    /// <summary>Ends once everything is done that was asked for.</summary>
    public void Dispose()
    {
        _end.Set();
        _tidying.Join();
        _end.Dispose();
        ForPlayers.Dispose();
        ForStrangers.Dispose();
        _waiting.CompleteAdding();
        _thread.Join();
        _waiting.Dispose();
        _file.Dispose();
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
                foreach (var action in _file.WhenKept) action();
            }
            catch (SqliteException error)
            {
                // The disk is full or lost: nothing of the group was kept.
                Abandon();
                foreach (var job in group) job.Fail(error);
            }
            _file.WhenKept.Clear();
            foreach (var job in group) job.Finish();
        }
    }

    /// <summary>Moves what was written from the log of changes to its place in the file, while others go on writing.</summary>
    void Tidy(string path)
    {
        using var file = new DataFile(path);
        while (!_end.Wait(Pause))
        {
            try
            {
                file.Read("PRAGMA wal_checkpoint(PASSIVE)", static _ => true);
            }
            catch (SqliteException)
            {
                // The disk is full. Everything stays in the log, where it is found as well.
            }
        }
    }

    void Do(Job job)
    {
        var before = _file.WhenKept.Count;
        _file.Execute("SAVEPOINT job");
        try
        {
            job.Run(_players);
            _players.Save();
        }
        catch (Exception error)
        {
            _players.Forget();
            _file.WhenKept.RemoveRange(before, _file.WhenKept.Count - before);
            job.Fail(error);
            try
            {
                _file.Execute("ROLLBACK TO job");
            }
            catch (SqliteException) when (error is SqliteException)
            {
                // The error has ended the whole transaction, and with it the group.
                throw error;
            }
        }
        _file.Execute("RELEASE job");
    }

    void Abandon()
    {
        try
        {
            _file.Execute("ROLLBACK");
        }
        catch (SqliteException)
        {
            // The error has ended the transaction already.
        }
    }
}
