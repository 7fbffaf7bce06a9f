namespace Rimvale.Engine;

/// <summary>The state of a finger on the screen in this frame. The mouse counts as finger 0 while its button is held.</summary>
public readonly record struct Finger(int Id, FingerPhase Phase, Vector2 Position);

public enum FingerPhase
{
    /// <summary>The finger touched the screen in this frame.</summary>
    Start,
    Move,
    Rest,

    /// <summary>The finger was lifted in this frame. It is removed in the next one.</summary>
    End,

    /// <summary>The touch was interrupted, for example by another program. Its gesture must be dropped, not completed.</summary>
    Cancel,
}
