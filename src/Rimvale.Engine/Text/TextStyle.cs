namespace Rimvale.Engine;

public enum FontWeight { Regular, SemiBold, Bold }

/// <summary>How letters look. Lengths are in points, of which a screen is 1920 wide.</summary>
public readonly record struct TextStyle()
{
    public float Size { get; init; } = 28;

    public FontWeight Weight { get; init; } = FontWeight.SemiBold;

    /// <summary>The letters' own colour, seen through the label's.</summary>
    public Color Fill { get; init; } = Color.White;

    public Color Outline { get; init; } = Color.Black;

    /// <summary>How far the outline stands out around the letters; 0 for none.</summary>
    public float OutlineWidth { get; init; }

    /// <summary>How far the outline reaches down below the letters, as their shadow.</summary>
    public float ShadowDrop { get; init; }

    /// <summary>Degrees by which the letters lean to the right.</summary>
    public float Slant { get; init; }

    public bool UpperCase { get; init; }

    /// <summary>Whether all digits are equally wide, so that a running number doesn't tremble.</summary>
    public bool TabularDigits { get; init; }

    /// <summary>From one line to the next, in sizes.</summary>
    public float LineSpacing { get; init; } = 1.3f;

    /// <summary>Running text.</summary>
    public static TextStyle Plain => new();
}
