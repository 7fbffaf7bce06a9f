namespace Rimvale.Shared;

/// <summary>What the game needs its host to be like.</summary>
public static class GameHost
{
    /// <summary>The world units that a screen is wide.</summary>
    public const float ScreenWidth = 22.4f;

    /// <summary>What lies on it is seen above all else of the world, such as what a lesson points at.</summary>
    public const string TutorialLayer = "TutorialLayer";

    public static HostOptions Adapt(HostOptions options) => options with
    {
        SortingLayers = [HostOptions.DefaultSortingLayer, TutorialLayer, "DeflationOverlay"],
        UnitsPerPoint = ScreenWidth / View.Size.X,
        FocusRing = Kit.FocusRing,
    };
}
