namespace Rimvale.Engine;

/// <summary>
/// Keeps everything on its object and below together: to the rest of the world it has one place in the order, and inside
/// things are sorted among themselves.
/// </summary>
public sealed class SortingGroup : Component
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
