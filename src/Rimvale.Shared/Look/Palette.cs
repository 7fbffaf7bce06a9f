namespace Rimvale.Shared;

/// <summary>The colours that everything is drawn in.</summary>
public static class Palette
{
    /// <summary>Outlines, text on light, shadows.</summary>
    public static Color Ink { get; } = Color.FromHex("#14213D");

    /// <summary>The upper end of menu backgrounds.</summary>
    public static Color Night { get; } = Color.FromHex("#24215E");

    /// <summary>The lower end of menu backgrounds, and panels behind panels.</summary>
    public static Color Dusk { get; } = Color.FromHex("#4B2E83");

    /// <summary>Panel faces, and text on dark.</summary>
    public static Color Paper { get; } = Color.FromHex("#FFF8EC");

    /// <summary>The main action on a screen.</summary>
    public static Color Orange { get; } = Color.FromHex("#FF7A1A");

    /// <summary>Coins, wins, the player's own side.</summary>
    public static Color Gold { get; } = Color.FromHex("#FFC93C");

    /// <summary>Confirm, claim, unlocked.</summary>
    public static Color Leaf { get; } = Color.FromHex("#3DCB6C");

    /// <summary>Information and what is of second rank.</summary>
    public static Color Sky { get; } = Color.FromHex("#3AB4F2");

    /// <summary>Attacks, warnings, notices.</summary>
    public static Color Berry { get; } = Color.FromHex("#EF476F");

    /// <summary>Gems and boosts.</summary>
    public static Color Grape { get; } = Color.FromHex("#9B5DE5");

    /// <summary>What is disabled, and the opponent's side.</summary>
    public static Color Mist { get; } = Color.FromHex("#A9B7D0");

    /// <summary>Letters of what is disabled.</summary>
    public static Color PaleMist { get; } = Color.FromHex("#E6ECF5");

    /// <summary>Outlines of what is disabled, and hints on paper.</summary>
    public static Color DeepMist { get; } = Color.FromHex("#72829F");

    /// <summary>Texts on paper about what is gained.</summary>
    public static Color DeepLeaf { get; } = Color.FromHex("#10692F");

    /// <summary>Texts on paper about what is lost.</summary>
    public static Color DeepBerry { get; } = Color.FromHex("#A81E43");

    /// <summary>Texts on paper that are of second rank.</summary>
    public static Color DeepGrape { get; } = Color.FromHex("#6B5B8C");
}
