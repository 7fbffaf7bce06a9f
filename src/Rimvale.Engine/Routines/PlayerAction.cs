namespace Rimvale.Engine;

/// <summary>
/// What is done for the player, such as at a press of a button, and all that comes of it. It lasts until nothing is left that it opened
/// or asked for. Routines carry it on: what one does later belongs to the errand in which it was started.
/// </summary>
public sealed class PlayerAction : IPending
{
    readonly List<IPending> _awaited = [];
    bool _isOver;

    /// <summary>What the player pressed to begin it.</summary>
    public SceneObject? From { get; init; }

    public bool IsDone
    {
        get
        {
            _awaited.RemoveAll(static work => work.IsDone);
            return _awaited.Count == 0;
        }
    }

    /// <summary>Lets the errand last until this is done too.</summary>
    public void Await(IPending work)
    {
        if (!_isOver) _awaited.Add(work);
    }

    /// <summary>To be called when nobody waits for the errand any more, or its routines would hold on to all that it opened.</summary>
    public void End()
    {
        _isOver = true;
        _awaited.Clear();
    }
}
