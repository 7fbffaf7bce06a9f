namespace Rimvale.Engine;

/// <summary>A component with a position of its own in the world's drawing order.</summary>
public abstract class Sorted : Component
{
    /// <summary>The name of the sorting layer, one of <see cref="HostOptions.SortingLayers"/>.</summary>
    public string SortingLayer
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            OrderChanged();
        }
    } = HostOptions.DefaultSortingLayer;

    /// <summary>The order within the sorting layer. Higher ones are drawn on top.</summary>
    public int SortingOrder
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            OrderChanged();
        }
    }
}

/// <summary>
/// A group in the drawing order: everything on its object and below it stays together, and nothing else is drawn in between. Inside the
/// group, the objects are sorted among themselves.
/// </summary>
public sealed class SortingGroup : Sorted;
