namespace Rimvale.Match;

/// <summary>
/// The marker of the root object in the match's scene. Everything that a match creates is added below that object, and so is removed with
/// the scene.
/// </summary>
public sealed class GameSceneHierarchy : Component
{
    public SceneObject GetRoot() => Object;
}

public static class GamePlayUtils
{
    /// <summary>
    /// Moves an object and its children to the tutorial's sorting layer, above the dark layer, or back to the default one.
    /// </summary>
    public static void SetSortingLayer(SceneObject root, bool isTutorial)
    {
        foreach (var component in root.Components)
            if (component is Visual visual)
                visual.SortingLayer = isTutorial ? RimvaleGameConstants.tutorialSortingLayer : RimvaleGameConstants.defaultSortingLayer;
        foreach (var child in root.Children) SetSortingLayer(child, isTutorial);
    }
}
