using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Marks the object that everything hangs below that a match makes, so that all of it goes with the scene.</summary>
public sealed class GameSceneHierarchy : Component
{
    public SceneObject GetRoot() => Object;
}

public static class GamePlayUtils
{
    /// <summary>Moves everything visible here and below forward or backward in the drawing order.</summary>
    public static void ShiftSortingOrder(SceneObject root, int shift)
    {
        foreach (var component in root.Components)
            if (component is Visual visual)
                visual.SortingOrder += shift;
        foreach (var child in root.Children) ShiftSortingOrder(child, shift);
    }
}
