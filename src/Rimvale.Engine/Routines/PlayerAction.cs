namespace Rimvale.Engine;

/// <summary>
/// An action that usually begins with the press of a button, and everything that follows from it. It lasts until all that it opened or
/// requested is done. What a routine does later belongs to the action in which the routine was started.
/// </summary>
public sealed class PlayerAction : IPending
{
    readonly List<IPending> _awaited = [];
    bool _isOver;

    /// <summary>The object that the player pressed to start the action, if any.</summary>
    public SceneObject? From { get; init; }

    public bool IsDone
    {
        get
        {
            _awaited.RemoveAll(static work => work.IsDone);
            return _awaited.Count == 0;
        }
    }

    /// <summary>Makes the action last until this work is done too.</summary>
    public void Await(IPending work)
    {
        if (!_isOver) _awaited.Add(work);
    }

    /// <summary>
    /// Call this when nothing waits for the action any more. Otherwise its running routines keep everything that it opened in memory.
    /// </summary>
    public void End()
    {
        _isOver = true;
        _awaited.Clear();
    }
}
