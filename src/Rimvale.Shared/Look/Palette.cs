namespace Rimvale.Shared;

/// <summary>The colours of the game. The pictures in content/art use them too.</summary>
public static class Palette
{
    /// <summary>For outlines, shadows and text on light backgrounds.</summary>
    public static Color Ink { get; } = Color.FromHex("#14213D");

    /// <summary>For the top of menu backgrounds.</summary>
    public static Color Night { get; } = Color.FromHex("#24215E");

    /// <summary>For the bottom of menu backgrounds, and for dark plates on panels.</summary>
    public static Color Dusk { get; } = Color.FromHex("#4B2E83");

    /// <summary>For panels, and for text on dark backgrounds.</summary>
    public static Color Paper { get; } = Color.FromHex("#FFF8EC");

    /// <summary>For the main action on a screen.</summary>
    public static Color Orange { get; } = Color.FromHex("#FF7A1A");

    /// <summary>For coins, wins and the player's side of a match.</summary>
    public static Color Gold { get; } = Color.FromHex("#FFC93C");

    /// <summary>For buttons that confirm or claim, for gains, and for boost cards.</summary>
    public static Color Leaf { get; } = Color.FromHex("#3DCB6C");

    /// <summary>For information and secondary actions.</summary>
    public static Color Sky { get; } = Color.FromHex("#3AB4F2");

    /// <summary>For attacks, warnings and notices.</summary>
    public static Color Berry { get; } = Color.FromHex("#EF476F");

    /// <summary>For gems and epic items.</summary>
    public static Color Grape { get; } = Color.FromHex("#9B5DE5");

    /// <summary>For disabled controls, and for the opponent's side of a match.</summary>
    public static Color Mist { get; } = Color.FromHex("#A9B7D0");

    /// <summary>For the text of disabled controls.</summary>
    public static Color PaleMist { get; } = Color.FromHex("#E6ECF5");

    /// <summary>For the outlines of disabled text, and for hints on light panels.</summary>
    public static Color DeepMist { get; } = Color.FromHex("#72829F");

    /// <summary>For text about gains on light panels.</summary>
    public static Color DeepLeaf { get; } = Color.FromHex("#10692F");

    /// <summary>For text about losses on light panels.</summary>
    public static Color DeepBerry { get; } = Color.FromHex("#A81E43");

    /// <summary>For less important text on light panels.</summary>
    public static Color DeepGrape { get; } = Color.FromHex("#6B5B8C");
}
