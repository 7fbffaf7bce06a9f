namespace Rimvale.Shared;

/// <summary>The text styles of the game.</summary>
public static class TextStyles
{
    /// <summary>Bold, slanted capitals, like those on a jersey.</summary>
    public static TextStyle Heading { get; } = new()
    {
        Size = 56,
        Weight = FontWeight.Bold,
        Fill = Palette.Paper,
        Outline = Palette.Ink,
        OutlineWidth = 6,
        ShadowDrop = 4,
        Slant = 8,
        UpperCase = true,
    };

    public static TextStyle Score { get; } = Heading with { Size = 96, OutlineWidth = 8, TabularDigits = true };

    /// <summary>For buttons, ribbons and chips.</summary>
    public static TextStyle Button { get; } = Heading with { Size = 36 };

    /// <summary>For normal text on light panels.</summary>
    public static TextStyle Text { get; } = TextStyle.Plain with { Size = 28, Fill = Palette.Ink };

    /// <summary>For normal text on dark backgrounds.</summary>
    public static TextStyle TextOnDark { get; } = Text with { Fill = Palette.Paper };

    public static TextStyle Small { get; } = Text with { Size = 22 };

    public static TextStyle SmallOnDark { get; } = Small with { Fill = Color.FromHex("#C9BDF0") };
}
