namespace Rimvale.Engine;

/// <summary>A coroutine that belongs to an object. Each step runs until it yields what it waits for.</summary>
public sealed class Routine : IPending
{
    readonly SceneObject _owner;
    readonly IEnumerator<Wait> _steps;
    readonly int _ownerTimesSwitchedOff;
    readonly PlayerAction? _playerAction;
    Wait _wait;
    double _until;
    bool _isStepping;

    internal Routine(SceneObject owner, IEnumerator<Wait> steps)
    {
        _owner = owner;
        _steps = steps;
        _ownerTimesSwitchedOff = owner.TimesSwitchedOff;
        _playerAction = owner.Host.CurrentAction;
    }

    public bool IsDone { get; private set; }

    /// <summary>Ends the routine at its last yield. The code after that doesn't run, except for finally blocks.</summary>
    public void Stop()
    {
        if (IsDone) return;
        IsDone = true;
        // A routine that stops itself is still running a step. Clean up when that step has returned.
        if (!_isStepping) Clean();
    }

    internal void Step()
    {
        _isStepping = true;
        var host = _owner.Host;
        var before = host.CurrentAction;
        host.CurrentAction = _playerAction;
        try
        {
            if (!_steps.MoveNext())
            {
                IsDone = true;
            }
            else
            {
                _wait = _steps.Current;
                _until = _wait.What switch
                {
                    Wait.Kind.Seconds => _owner.Host.Clock.Now + _wait.Length,
                    Wait.Kind.RealSeconds => _owner.Host.Clock.RealNow + _wait.Length,
                    _ => 0,
                };
            }
        }
        catch (Exception error)
        {
            IsDone = true;
            host.Report(error, _owner);
        }
        finally
        {
            host.CurrentAction = before;
        }
        _isStepping = false;
        if (IsDone) Clean();
    }

    internal void Resume(bool atFrameEnd)
    {
        if (IsDone) return;
        if (_owner.TimesSwitchedOff != _ownerTimesSwitchedOff) Stop();
        else if (atFrameEnd == (_wait.What == Wait.Kind.FrameEnd) && IsOver()) Step();
    }

    bool IsOver() => _wait.What switch
    {
        Wait.Kind.Seconds => _owner.Host.Clock.Now >= _until,
        Wait.Kind.RealSeconds => _owner.Host.Clock.RealNow >= _until,
        Wait.Kind.Pending => _wait.Subject is Task task ? task.IsCompleted : ((IPending)_wait.Subject!).IsDone,
        Wait.Kind.Condition => Ask((Func<bool>)_wait.Subject!),
        _ => true,
    };

    bool Ask(Func<bool> condition)
    {
        try
        {
            return condition();
        }
        catch (Exception error)
        {
            Stop();
            _owner.Host.Report(error, _owner);
            return false;
        }
    }

    /// <summary>Runs the finally blocks around the last yield.</summary>
    void Clean()
    {
        try { _steps.Dispose(); }
        catch (Exception error) { _owner.Host.Report(error, _owner); }
    }
}

/// <summary>All running routines, resumed in the order in which they completed their first step.</summary>
public sealed class Routines
{
    readonly List<Routine> _running = [];

    /// <summary>Starts a routine and runs its first step before this returns.</summary>
    public Routine Start(SceneObject owner, IEnumerator<Wait> steps)
    {
        var routine = new Routine(owner, steps);
        if (!owner.IsActiveInHierarchy)
        {
            Log.Warning($"A routine was started on \"{owner}\", which is switched off.");
            routine.Stop();
            return routine;
        }
        routine.Step();
        if (!routine.IsDone) _running.Add(routine);
        return routine;
    }

    internal void Resume(bool atFrameEnd)
    {
        // Leave out routines that are started during this loop: their first step has run already.
        var count = _running.Count;
        for (var i = 0; i < count; i++) _running[i].Resume(atFrameEnd);
        _running.RemoveAll(static routine => routine.IsDone);
    }
}
