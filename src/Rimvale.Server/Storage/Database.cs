using System.Collections.Concurrent;
using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>
/// Does all work on the data, one request after the other on a thread of its own, so that none meets another halfway. An answer leaves only
/// when what it tells is on the disk. Getting it there takes far longer than the work itself, so all requests that wait go together.
/// </summary>
sealed class Database : IDisposable
{
    /// <summary>So many go together at most, lest the first waits for long.</summary>
    const int LargestGroup = 256;

    readonly DataFile _file;
    readonly BlockingCollection<Job> _waiting = [];
    readonly Thread _thread;

    public Database(string path)
    {
        _file = new(path);
        try
        {
            Schema.Update(_file);
            Nonces.Prepare(_file);
        }
        catch
        {
            _file.Dispose();
            throw;
        }
        Players = new(_file);
        _thread = new(Work) { IsBackground = true, Name = "Game server's data" };
        _thread.Start();
    }

    /// <summary>The players, only for the work that is done here.</summary>
    public Players Players { get; }

    /// <summary>Does some work. When it throws, nothing of it is kept.</summary>
    public Task<T> Run<T>(Func<DataFile, T> work)
    {
        var job = new Job<T>(work);
        _waiting.Add(job);
        return job.Answer;
    }

    /// <summary>Ends once everything is done that was asked for.</summary>
    public void Dispose()
    {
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
            }
            catch (SqliteException error)
            {
                // The disk is full or lost: nothing of the group was kept.
                Abandon();
                foreach (var job in group) job.Fail(error);
            }
            foreach (var job in group) job.Finish();
        }
    }

    void Do(Job job)
    {
        _file.Execute("SAVEPOINT job");
        try
        {
            job.Run(_file);
        }
        catch (Exception error)
        {
            // This fails when the error ended the whole transaction, and with it the group.
            _file.Execute("ROLLBACK TO job");
            job.Fail(error);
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

    abstract class Job
    {
        public abstract void Run(DataFile file);

        public abstract void Fail(Exception error);

        /// <summary>Lets the answer go.</summary>
        public abstract void Finish();
    }

    sealed class Job<T>(Func<DataFile, T> work) : Job
    {
        readonly TaskCompletionSource<T> _answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
        T _result = default!;
        Exception? _error;

        public Task<T> Answer => _answer.Task;

        public override void Run(DataFile file) => _result = work(file);

        public override void Fail(Exception error) => _error = error;

        public override void Finish()
        {
            if (_error is null) _answer.SetResult(_result);
            else _answer.SetException(_error);
        }
    }
}
