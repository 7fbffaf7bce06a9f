namespace Rimvale.Engine;

public enum FontWeight { Regular, SemiBold, Bold }

/// <summary>The look of a text. Lengths are in points; the game's view is 1920 points wide.</summary>
public readonly record struct TextStyle()
{
    public float Size { get; init; } = 28;

    public FontWeight Weight { get; init; } = FontWeight.SemiBold;

    /// <summary>The colour of the letters. It is multiplied by the label's colour.</summary>
    public Color Fill { get; init; } = Color.White;

    public Color Outline { get; init; } = Color.Black;

    /// <summary>The width of the outline around the letters, or 0 for none.</summary>
    public float OutlineWidth { get; init; }

    /// <summary>How far the outline extends below the letters as a shadow, or 0 for none.</summary>
    public float ShadowDrop { get; init; }

    /// <summary>Degrees by which the letters lean to the right.</summary>
    public float Slant { get; init; }

    public bool UpperCase { get; init; }

    /// <summary>Whether all digits have the same width, so that a number doesn't jitter while it changes.</summary>
    public bool TabularDigits { get; init; }

    /// <summary>The distance from one line to the next, as a multiple of the font size.</summary>
    public float LineSpacing { get; init; } = 1.3f;

    /// <summary>The style for ordinary text.</summary>
    public static TextStyle Plain => new();
}
