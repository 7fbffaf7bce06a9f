namespace Rimvale.Server;

/// <summary>Some work on the players' data. Its caller waits for the result.</summary>
abstract class Job
{
    public abstract void Run(Players players);

    public abstract void Fail(Exception error);

    /// <summary>Gives the result or the error to the caller.</summary>
    public abstract void Finish();
}

sealed class Job<T>(Func<Players, T> work) : Job
{
    readonly TaskCompletionSource<T> _answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
    T _result = default!;
    Exception? _error;

    public Task<T> Answer => _answer.Task;

    public override void Run(Players players) => _result = work(players);

    public override void Fail(Exception error) => _error = error;

    public override void Finish()
    {
        if (_error is null) _answer.SetResult(_result);
        else _answer.SetException(_error);
    }
}
