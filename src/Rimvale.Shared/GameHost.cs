namespace Rimvale.Shared;

/// <summary>The host options that the game needs.</summary>
public static class GameHost
{
    /// <summary>The width of the game's view in world units.</summary>
    public const float ScreenWidth = 22.4f;

    /// <summary>A sorting layer in front of the default one. Tutorials use it for what they point at.</summary>
    public const string TutorialLayer = "TutorialLayer";

    public static HostOptions Adapt(HostOptions options) => options with
    {
        SortingLayers = [HostOptions.DefaultSortingLayer, TutorialLayer, "DeflationOverlay"],
        UnitsPerPoint = ScreenWidth / View.Size.X,
        FocusRing = Kit.FocusRing,
    };
}
