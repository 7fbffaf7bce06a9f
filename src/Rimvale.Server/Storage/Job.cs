namespace Rimvale.Server;

/// <summary>Some work on the players' data, which somebody waits for.</summary>
abstract class Job
{
    public abstract void Run(Players players);

    public abstract void Fail(Exception error);

    /// <summary>Lets the answer go.</summary>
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
