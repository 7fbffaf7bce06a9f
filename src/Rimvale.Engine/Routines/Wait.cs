namespace Rimvale.Engine;

/// <summary>Work that takes several frames and that a routine can wait for.</summary>
public interface IPending
{
    bool IsDone { get; }
}

/// <summary>The condition that a routine waits for before its next step.</summary>
public readonly struct Wait
{
    internal enum Kind : byte { NextFrame, FrameEnd, Seconds, RealSeconds, Pending, Condition }

    Wait(Kind kind, float seconds = 0, object? subject = null)
    {
        What = kind;
        Length = seconds;
        Subject = subject;
    }

    internal Kind What { get; }

    internal float Length { get; }

    internal object? Subject { get; }

    public static Wait NextFrame => default;

    /// <summary>Waits for the end of the frame, when the layouts have set all sizes but nothing has been drawn yet.</summary>
    public static Wait FrameEnd => new(Kind.FrameEnd);

    /// <summary>Waits for some seconds of game time, which pass more slowly in slow motion and not at all during a freeze.</summary>
    public static Wait Seconds(float seconds) => new(Kind.Seconds, seconds);

    public static Wait RealSeconds(float seconds) => new(Kind.RealSeconds, seconds);

    /// <summary>Waits for another routine, a tween or a scene load, for instance.</summary>
    public static Wait For(IPending work) => new(Kind.Pending, subject: work);

    public static Wait For(Task task) => new(Kind.Pending, subject: task);

    public static Wait Until(Func<bool> condition) => new(Kind.Condition, subject: condition);
}
