namespace Rimvale.Engine;

/// <summary>What has a place of its own in the order in which the world is drawn.</summary>
public abstract class Sorted : Component
{
    /// <summary>The name of its sorting layer, one of <see cref="HostOptions.SortingLayers"/>.</summary>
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

    /// <summary>The order in its sorting layer. What has the higher one lies above.</summary>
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
/// Keeps everything on its object and below together: to the rest of the world it has one place in the order, and inside
/// things are sorted among themselves.
/// </summary>
public sealed class SortingGroup : Sorted;
