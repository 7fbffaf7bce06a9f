namespace Rimvale.Engine;

/// <summary>What was copied last. In a window it is the system's clipboard.</summary>
public class Clipboard
{
    public virtual string Text { get; set; } = "";
}
