namespace Rimvale.Engine;

/// <summary>A finger on the screen, as it is in this frame. The mouse with its button held is finger 0.</summary>
public readonly record struct Finger(int Id, FingerPhase Phase, Vector2 Position);

public enum FingerPhase
{
    /// <summary>It came down in this frame.</summary>
    Start,
    Move,
    Rest,

    /// <summary>It was lifted in this frame, and is gone in the next.</summary>
    End,

    /// <summary>Something came between, such as another program: what the finger began is not to be finished.</summary>
    Cancel,
}
