using System.Collections.Concurrent;

namespace Rimvale.Server;

/// <summary>Threads that answer what changes nothing. They wait neither for the disk nor for those who write.</summary>
sealed class Readers : IDisposable
{
    readonly BlockingCollection<Job> _waiting = [];
    readonly Thread[] _threads;

    public Readers(string path, int count, PublicPlayers publicPlayers)
    {
        _threads = new Thread[count];
        for (var i = 0; i < count; i++)
        {
            var file = new DataFile(path, isReadOnly: true);
            _threads[i] = new(() => Work(file, publicPlayers)) { IsBackground = true, Name = "Game server's reader" };
            _threads[i].Start();
        }
    }

    public Task<T> Run<T>(Func<Players, T> work)
    {
        var job = new Job<T>(work);
        _waiting.Add(job);
        return job.Answer;
    }

    public void Dispose()
    {
        _waiting.CompleteAdding();
        foreach (var thread in _threads) thread.Join();
        _waiting.Dispose();
    }

    void Work(DataFile file, PublicPlayers publicPlayers)
    {
        using (file)
        {
            var players = new Players(file, publicPlayers);
            foreach (var job in _waiting.GetConsumingEnumerable())
            {
                try
                {
                    job.Run(players);
                    // Nothing has changed, or this fails.
                    players.Save();
                }
                catch (Exception error)
                {
                    job.Fail(error);
                }
                players.Forget();
                job.Finish();
            }
        }
    }
}
