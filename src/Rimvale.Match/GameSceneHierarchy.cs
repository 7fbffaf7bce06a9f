namespace Rimvale.Match;

/// <summary>Marks the object that everything hangs below that a match makes, so that all of it goes with the scene.</summary>
public sealed class GameSceneHierarchy : Component
{
    public SceneObject GetRoot() => Object;
}

public static class GamePlayUtils
{
    /// <summary>Lifts everything visible here and below above the curtain of a tutorial, or puts it back.</summary>
    public static void SetSortingLayer(SceneObject root, bool isTutorial)
    {
        foreach (var component in root.Components)
            if (component is Visual visual)
                visual.SortingLayer = isTutorial ? RimvaleGameConstants.tutorialSortingLayer : RimvaleGameConstants.defaultSortingLayer;
        foreach (var child in root.Children) SetSortingLayer(child, isTutorial);
    }
}
