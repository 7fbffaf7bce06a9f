using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>The game: makes its scenes and templates known to a host, and opens the first one.</summary>
public static class RimvaleGame
{
    /// <summary>The world units that a screen is wide.</summary>
    public const float ScreenWidth = 22.4f;

    /// <summary>What the game needs its host to be like.</summary>
    public static HostOptions Adapt(HostOptions options) => options with
    {
        SortingLayers = [RimvaleGameConstants.defaultSortingLayer, RimvaleGameConstants.tutorialSortingLayer, "DeflationOverlay"],
        UnitsPerPoint = ScreenWidth / View.Size.X,
    };

    public static void Open(Host host)
    {
        GameScene.Register(host);
        host.Scenes.Load(GameScene.Name);
    }
}
