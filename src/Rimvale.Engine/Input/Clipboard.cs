namespace Rimvale.Engine;

/// <summary>A text clipboard that only the game uses. In a window, the system's clipboard replaces it.</summary>
public class Clipboard
{
    public virtual string Text { get; set; } = "";
}
