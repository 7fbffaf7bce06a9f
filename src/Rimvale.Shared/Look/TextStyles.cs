namespace Rimvale.Shared;

/// <summary>The sizes and kinds of type. There are no others.</summary>
public static class TextStyles
{
    /// <summary>Letters like those on a jersey.</summary>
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

    /// <summary>On buttons, ribbons and chips.</summary>
    public static TextStyle Button { get; } = Heading with { Size = 36 };

    /// <summary>Running text on paper.</summary>
    public static TextStyle Text { get; } = TextStyle.Plain with { Size = 28, Fill = Palette.Ink };

    /// <summary>Running text on dark.</summary>
    public static TextStyle TextOnDark { get; } = Text with { Fill = Palette.Paper };

    public static TextStyle Small { get; } = Text with { Size = 22 };

    public static TextStyle SmallOnDark { get; } = Small with { Fill = Color.FromHex("#C9BDF0") };
}
